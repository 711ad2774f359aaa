#include "events/pick/PickOrBank.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "events/base/EventRun.h"
#include "events/pick/PickOrBankMetaGameDialog.h"
#include "model/PlayerService.h"
#include "net/AuditChange.h"
#include "net/AuditedCurrencies.h"
#include "net/Enact.h"
#include "schema/event_audits.h"
#include "ui/RootUI.h"

META_GAME_UI(PickOrBank)

void PickOrBank::TakeRound(GlobalContext& context, const PickWeight& pick, bool withSpecialToken) const {
    MetaGameProgress& progress = ProgressOf(context, event);
    const int32_t picks = static_cast<int32_t>(event.pickWeights.size());
    const int32_t behind = withSpecialToken ? picks * (std::max(event.specialTokenMultiplier, 1) - 1) : 0;
    progress.roundsProgress.push_back(pick.id + behind);
    progress.lastClaimedLevel = pick.isLosingPick ? -1 : static_cast<int32_t>(progress.roundsProgress.size());
    if (pick.isLosingPick) return;
    context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, event.associatedTournamentCurrency, 1);
}

// ---- A game

bool PickOrBank::StartGame(GlobalContext& context) const {
    return PayForGame<StartPickMetaAuditChange>(context);
}

bool PickOrBank::ContinueGame(GlobalContext& context, bool byWatchingAd) const {
    return rules.IsLost(ProgressOf(context, event)) &&
           PayToContinue<ContinuePickMetaAuditChange>(context, byWatchingAd);
}
LostGame PickOrBank::Lost(GlobalContext& context) const {
    const MetaGameProgress& progress = ProgressOf(context, event);
    const PlayerTO& player = *context.player;
    const int32_t factor = std::max(event.goldenRoundsFactor, 1);
    const int32_t toGolden = factor - 1 - static_cast<int32_t>(progress.roundsProgress.size()) % factor;
    return {.message = context.localisation->GetTranslation("PickOrBankLoseDialog_AdditionalTitleText"),
            .winnings = {GetAccumulatedRewards(context)},
            .priceToContinue = rules.PriceToContinue(progress),
            .isVideoOffered =
                !RoundGame::HasContinuedByAd(progress) && !PlayerService::IsPayUser(player, context.Config(), true),
            .hint = FormatText(context.localisation->GetQuantityDependentTranslation(
                                   "PickOrBankLeaveConfirmationPopup_RemainingRoundsFormat", toGolden),
                               {toGolden}),
            .priceOfNewGame = rules.PriceOfGame(*player.coreInfo),
            .goOn = [&context, game = event.Clone()](bool byVideo) {
                return PickOrBank(*game).ContinueGame(context, byVideo);
            }};
}

// The server hears of it as of a game that has brought nothing.
void PickOrBank::GiveUp(GlobalContext& context) const {
    EndGame(context, {});
}

CurrencyList PickOrBank::GetAccumulatedRewards(GlobalContext& context) const {
    return rules.GetAccumulatedRewards(ProgressOf(context, event), context.Config(),
                                       MetaGameService::GetRewardLandNumber(event.id, *context.player->coreInfo));
}
CurrencyList PickOrBank::GetShownRewards(GlobalContext& context) const {
    CurrencyList shown;
    const int32_t land = MetaGameService::GetRewardLandNumber(event.id, *context.player->coreInfo);
    for (const PickWeight& pick : event.pickWeights) {
        for (const CurrencyAmount& prize : rules.RewardOf(pick, false, context.Config(), land)) {
            shown.Add(protobuf::Make<CurrencyAmount>(prize.currencyTemplateId, int64_t{0}));
        }
    }
    return PlayerCurrencyService::CombineCurrencyLists(shown, GetAccumulatedRewards(context));
}
CurrencyList PickOrBank::Collect(GlobalContext& context) const {
    if (!RoundGame::IsPlaying(ProgressOf(context, event))) return {};
    const CurrencyList rewards = GetAccumulatedRewards(context);
    EndGame(context, rewards);
    context.analyticsHelper->LogGainCurrency("MetaGame", rewards, "PickOrBank");
    return rewards;
}
void PickOrBank::EndGame(GlobalContext& context, const CurrencyList& rewards) const {
    PlayerCoreTO& core = *context.player->coreInfo;
    const auto change = std::make_shared<CollectPickMetaRewardsAuditChange>();
    const AuditedCurrencies currencies(core.currencies);
    context.playerCurrencyService->TopUpCurrency(core, rewards);
    change->audit.metaGameId = event.id;
    Enact(context, change, currencies);
}

void PickOrBank::ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const {
    if (opening.openingOnLaunch || IsOver(context, event)) return ShowMetaGamePopup(context, opening);
    context.rootUI->Open<PickOrBankMetaGameDialog>(event, opening.onClosed);
}
