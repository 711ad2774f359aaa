#include "events/pass/TravelPass.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "events/base/EventRun.h"
#include "events/pass/TravelPassDialog.h"
#include "net/AuditChange.h"
#include "net/AuditedCurrencies.h"
#include "net/Enact.h"
#include "schema/event_audits.h"
#include "ui/RootUI.h"

META_GAME_UI(TravelPass)

std::optional<EventPrizes> TravelPass::Claim(GlobalContext& context, int32_t rewardKey) const {
    PlayerTO& player = *context.player;
    const MetaGameProgress& progress = ProgressOf(context, event);
    const TravelPassRules rules(event);
    if (!rules.CanBeClaimed(rewardKey, *player.coreInfo, progress)) return {};
    const EventPrizes reward = rules.RewardOf(rewardKey, context.Config(), *player.coreInfo);

    const auto change = std::make_shared<ClaimTravelPassMetaRewardsAuditChange>();
    const AuditedCurrencies currencies(player.coreInfo->currencies);
    context.playerCurrencyService->TopUpCurrency(*player.coreInfo, reward.currencies);
    change->audit.metaId = event.id;
    change->audit.rewardIndexesToClaim.push_back(rewardKey);
    for (const protobuf::Str& chest : reward.chestIds) change->audit.chestsGained.push_back(chest);
    Enact(context, change, currencies);
    context.analyticsHelper->LogClaimMetaGameReward(event.id, rewardKey, 0, reward.currencies);
    for (const protobuf::Str& chest : reward.chestIds) context.analyticsHelper->LogGainChest("TravelPass", chest, 1);
    return reward;
}

// By itself it opens only for who has something to claim.
void TravelPass::ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const {
    const bool isWanted = !opening.openingOnLaunch || TravelPassRules(event).GetNumberOfClaimableRewards(
                                                          *context.player->coreInfo, ProgressOf(context, event)) > 0;
    if (!isWanted || !context.rootUI || IsOver(context, event)) return opening.onClosed();
    context.rootUI->OpenFrom<TravelPassDialog>("UI/MetaGame/" + event.dialogPrefabName, event, opening.onClosed);
}
