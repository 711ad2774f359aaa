#include "events/lotto/LottoClaims.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "engine/core/Assured.h"
#include "events/base/GenericMetaGameRewardDialog.h"
#include "model/MetaGameService.h"
#include "model/events/LottoPrizes.h"
#include "net/AuditChange.h"
#include "net/AuditedCurrencies.h"
#include "net/Enact.h"
#include "schema/event_audits.h"
#include "schema/land_progress.h"
#include "ui/RootUI.h"

std::optional<Rewards> LottoClaims::Claim(GlobalContext& context, const MetaGameTemplate& event,
                                          const MetaGameReward& reward) {
    PlayerTO& player = *context.player;
    const GameConfig& config = context.Config();
    const int64_t now = context.serverTime->NowMs();
    const MetaGameProgress& progress = MetaGameService::GetMetaGameProgress(player, event, config, now);
    if (!MetaGameService::IsInProgress(player, config, event, now) || LottoPrizes::IsClaimed(reward, progress) ||
        !LottoPrizes::IsReached(reward, *player.coreInfo)) {
        return {};
    }
    Rewards won{
        .currencies = config.GetRewardKeyCurrencyAmounts(reward.rewardkeys, player.coreInfo->landProgress->landNumber),
        .gachaIds = {reward.chestIds.begin(), reward.chestIds.end()}};

    const auto change = std::make_shared<ClaimLottoMetaRewardsAuditChange>();
    const AuditedCurrencies currencies(player.coreInfo->currencies);
    context.playerCurrencyService->TopUpCurrency(*player.coreInfo, won.currencies);
    won.heldBack = HeldBack(*context.playerCurrencyService, won.currencies);
    change->audit.metaGameId = event.id;
    change->audit.rewardIndexesToClaim.push_back(reward.level);
    for (const protobuf::Str& chest : reward.chestIds) change->audit.chestsGained.push_back(chest);
    Enact(context, change, currencies);
    context.analyticsHelper->LogClaimMetaGameReward(event.id, reward.level, 0, won.currencies);
    return won;
}

static bool IsPlayerBusy(const GlobalContext& context, const std::string& boardId) {
    return !context.rootUI->IsMainDialogTop() && !context.rootUI->IsTopDialog(boardId);
}
Routine LottoClaims::ShowReward(Ref<GlobalContext> context, std::string boardId, int32_t present, Rewards rewards) {
    static std::weak_ptr<bool> latest;  // one after the other, also when several goods brought them
    while (!latest.expired() || IsPlayerBusy(*context, boardId)) co_await NextFrame{};
    const auto isShown = std::make_shared<bool>(true);
    latest = isShown;
    Answer<bool> opened;
    context->rootUI->Open<GenericMetaGameRewardDialog>(present, AssuredAnswer(opened));
    co_await opened;
    co_await UntilRewardsSeen(context, std::move(rewards));
}
