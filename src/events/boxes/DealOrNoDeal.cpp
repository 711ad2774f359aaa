#include "events/boxes/DealOrNoDeal.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "events/boxes/DealOrNoDealMetaGameDialog.h"
#include "net/AuditChange.h"
#include "schema/event_audits.h"
#include "ui/RootUI.h"

META_GAME_UI(DealOrNoDeal)

bool DealOrNoDeal::StartGame(GlobalContext& context) const {
    return PayForGame<StartDealOrNoDealAuditChange>(context);
}
void DealOrNoDeal::TakeBox(GlobalContext& context, int32_t box, int32_t level, const CurrencyList& offer) const {
    MetaGameProgress& progress = ProgressOf(context, event);
    const bool isKept = DealProgress::KeptBox(progress) == 0;
    DealProgress::Take(progress, box, level, offer);
    const CurrencyList prize = rules.PrizeOf(level, context.Config(), *context.player->coreInfo);
    const MetaGameReward* reward = event.rewards.Find(level);
    const bool isKnown = !isKept && !prize.empty();
    context.analyticsHelper->LogDealOrNoDealSelectedBox(
        box, isKnown ? int64_t{prize[0].amount} : -1, progress.lastClaimedLevel, isKnown ? reward->rewardkeys[0] : "");
    context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, event.associatedTournamentCurrency, 1);
}
void DealOrNoDeal::NoteLook(GlobalContext& context, const DealProgress::Look& look, bool byVideo) const {
    MetaGameProgress& progress = ProgressOf(context, event);
    DealProgress::NoteLook(progress, look);
    if (byVideo) DealProgress::NoteWatchedAd(progress);
}
void DealOrNoDeal::EndGame(GlobalContext& context, const CurrencyList& winnings) const {
    context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, winnings);
    context.analyticsHelper->LogClaimMetaGameReward(event.id, -1, RoundsPlayed(context), winnings);
    DealProgress::End(ProgressOf(context, event));
}

void DealOrNoDeal::ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const {
    if (opening.openingOnLaunch || IsOver(context, event)) return ShowMetaGamePopup(context, opening);
    context.rootUI->Open<DealOrNoDealMetaGameDialog>(event, opening.onClosed);
}
