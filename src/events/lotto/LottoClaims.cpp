#include "events/lotto/LottoClaims.h"

#include <algorithm>

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "engine/core/Assured.h"
#include "engine/core/Contains.h"
#include "events/base/GenericMetaGameRewardDialog.h"
#include "model/AuditedCurrencies.h"
#include "model/Enact.h"
#include "model/MetaGameService.h"
#include "net/AuditChange.h"
#include "schema/event_audits.h"
#include "schema/land_progress.h"
#include "ui/RootUI.h"

bool LottoClaims::IsClaimed(const MetaGameReward& reward, const MetaGameProgress& progress) {
    return Contains(progress.roundsProgress, reward.level);
}
bool LottoClaims::IsReached(const MetaGameReward& reward, const PlayerCoreTO& core) {
    return PlayerCurrencyService().HasEnoughCurrency(core, reward.cost);
}

std::optional<Rewards> LottoClaims::Claim(GlobalContext& context, const MetaGameTemplate& event,
                                          const MetaGameReward& reward) {
    PlayerTO& player = *context.player;
    const GameConfig& config = context.Config();
    const int64_t now = context.serverTime->NowMs();
    const MetaGameProgress& progress = MetaGameService::GetMetaGameProgress(player, event, config, now);
    if (!MetaGameService::IsInProgress(player, config, event, now) || IsClaimed(reward, progress) ||
        !IsReached(reward, *player.coreInfo)) {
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

EventPrizes LottoClaims::TakeReached(const MetaGame::Levels& rewards, MetaGameProgress& progress,
                                     const PlayerCoreTO& core, const GameConfig& config) {
    EventPrizes prizes;
    for (const MetaGameReward& reward : rewards) {
        if (IsClaimed(reward, progress) || !IsReached(reward, core)) continue;
        progress.roundsProgress.push_back(reward.level);
        prizes.Add(EventPrizes::Of(reward, config, core.landProgress->landNumber));
    }
    return prizes;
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
