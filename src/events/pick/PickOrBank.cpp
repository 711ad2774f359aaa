#include "events/pick/PickOrBank.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "events/base/EventRun.h"
#include "events/pick/PickOrBankMetaGameDialog.h"
#include "events/tournament/TournamentOpening.h"
#include "model/AuditedCurrencies.h"
#include "model/Enact.h"
#include "model/EventNotes.h"
#include "net/AuditChange.h"
#include "schema/event_audits.h"
#include "ui/RootUI.h"

META_GAME(PickOrBank)

static const char* const kContinues = "WatchedContinueAd";

// ---- Rounds

int32_t PickOrBank::CurrentRound(const MetaGameProgress& progress) {
    return IsGameInProgress(progress) ? static_cast<int32_t>(progress.roundsProgress.size()) : 0;
}
int32_t PickOrBank::RoundsToGolden(const MetaGameProgress& progress) const {
    const int32_t factor = std::max(event.goldenRoundsFactor, 1);
    return factor - 1 - CurrentRound(progress) % factor;
}

CurrencyList PickOrBank::RewardOf(const PickWeight& pick, bool withSpecialToken, const GameConfig& config,
                                  int32_t landNumber) const {
    CurrencyList rewards;
    if (pick.isLosingPick) return rewards;
    const int32_t times = withSpecialToken ? std::max(event.specialTokenMultiplier, 1) : 1;
    for (const CurrencyAmount& amount : config.GetRewardKeyCurrencyAmounts(pick.rewardKeys, landNumber)) {
        rewards.Add(protobuf::Make<CurrencyAmount>(amount.currencyTemplateId, amount.amount * times));
    }
    return rewards;
}
// A round is the pick's id, from 1 on; with a special token it counts on behind the last id.
CurrencyList PickOrBank::GetAccumulatedRewards(const MetaGameProgress& progress, const GameConfig& config,
                                               int32_t landNumber) const {
    CurrencyList rewards;
    const int32_t picks = std::max(static_cast<int32_t>(event.pickWeights.size()), 1);
    for (const int32_t round : progress.roundsProgress) {
        const PickWeight* pick = event.pickWeights.Find((round - 1) % picks + 1);
        if (!pick) continue;
        rewards =
            PlayerCurrencyService::CombineCurrencyLists(rewards, RewardOf(*pick, round > picks, config, landNumber));
    }
    return rewards;
}

void PickOrBank::TakeRound(GlobalContext& context, const PickWeight& pick, bool withSpecialToken) const {
    MetaGameProgress& progress = ProgressOf(context, event);
    const int32_t picks = static_cast<int32_t>(event.pickWeights.size());
    const int32_t behind = withSpecialToken ? picks * (std::max(event.specialTokenMultiplier, 2) - 1) : 0;
    progress.roundsProgress.push_back(pick.id + behind);
    progress.lastClaimedLevel = pick.isLosingPick ? -1 : static_cast<int32_t>(progress.roundsProgress.size());
    if (pick.isLosingPick) return;
    context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, event.associatedTournamentCurrency, 1);
}

// ---- Prices

bool PickOrBank::HasContinuedByAd(const MetaGameProgress& progress) {
    const AdditionalMetaProgressInfo* continues = progress.additionalProgressInfo.Find(kContinues);
    return continues && continues->boolValue;
}
// It grows with each time that the player has gone on already.
Shared<CurrencyAmount> PickOrBank::PriceToContinue(const MetaGameProgress& progress) const {
    const AdditionalMetaProgressInfo* continues = progress.additionalProgressInfo.Find(kContinues);
    const int64_t used = continues ? continues->longValue : 0;
    Shared<CurrencyAmount> price = event.costToContinueAfterLose
                                       ? event.costToContinueAfterLose->Clone()
                                       : protobuf::Make<CurrencyAmount>("Premium", int64_t{10});
    price->amount += price->amount * (used - 1) * event.numberOfThousandsOfReviveCostPerRevive / 1000;
    return price;
}

// ---- A game

bool PickOrBank::StartGame(GlobalContext& context) const {
    return PayForGame<StartPickMetaAuditChange>(context);
}

bool PickOrBank::ContinueGame(GlobalContext& context, bool byWatchingAd) const {
    PlayerCoreTO& core = *context.player->coreInfo;
    const MetaGameProgress& progress = ProgressOf(context, event);
    const auto change = std::make_shared<ContinuePickMetaAuditChange>();
    const AuditedCurrencies currencies(core.currencies);
    if (!byWatchingAd) {
        const Shared<CurrencyAmount> price = PriceToContinue(progress);
        if (context.playerCurrencyService->ConsumeCurrency(core, *price).status != ConsumeCurrencyStatus::Success) {
            return false;
        }
        CurrencyList paid;
        paid.Add(price);
        context.analyticsHelper->LogSpendCurrency("MetaGame", paid, event.id.str() + " Continue");
    }
    change->audit.metaGameId = event.id;
    change->audit.watchAd = byWatchingAd;
    currencies.Tell(change->audit);
    Enact(context, change);
    return true;
}

void PickOrBank::GiveUp(GlobalContext& context) const {
    MetaGameProgress& progress = ProgressOf(context, event);
    progress.roundsProgress.clear();
    progress.lastClaimedLevel = -1;
}

CurrencyList PickOrBank::Collect(GlobalContext& context) const {
    PlayerCoreTO& core = *context.player->coreInfo;
    const MetaGameProgress& progress = ProgressOf(context, event);
    if (!IsGameInProgress(progress)) return {};
    const CurrencyList rewards =
        GetAccumulatedRewards(progress, context.Config(), MetaGameService::GetRewardLandNumber(event.id, core));
    const auto change = std::make_shared<CollectPickMetaRewardsAuditChange>();
    const AuditedCurrencies currencies(core.currencies);
    context.playerCurrencyService->TopUpCurrency(core, rewards);
    context.analyticsHelper->LogGainCurrency("MetaGame", rewards, "PickOrBank");
    change->audit.metaGameId = event.id;
    currencies.Tell(change->audit);
    Enact(context, change);
    return rewards;
}

EventPrizes PickOrBank::TakeWhatIsLeft(MetaGameProgress& progress, const PlayerCoreTO& core,
                                       const GameConfig& config) const {
    if (!IsGameInProgress(progress)) return {};
    EventPrizes left{
        progress.roundsProgress.empty()
            ? Ticket()
            : GetAccumulatedRewards(progress, config, MetaGameService::GetRewardLandNumber(event.id, core))};
    progress.roundsProgress.clear();
    progress.lastClaimedLevel = -1;
    return left;
}

void PickOrBank::ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const {
    if (!context.rootUI) return opening.onClosed();
    if (opening.openingOnLaunch || IsOver(context, event)) return ShowMetaGamePopup(context, opening);
    context.rootUI->Open<PickOrBankMetaGameDialog>(event, opening.onClosed);
}
void PickOrBank::ShowMetaGamePopup(GlobalContext& context, const MetaGameOpening& opening) const {
    ShowTournamentPopup(context, event, opening);
}
