#include "events/boxes/EasterBunnyGame.h"

#include "analytics/AnalyticsHelper.h"
#include "config/GameConfig.h"
#include "events/base/EventRun.h"
#include "events/base/PendingStart.h"
#include "model/AuditedCurrencies.h"
#include "model/Enact.h"
#include "model/EventNotes.h"
#include "model/MetaGameService.h"
#include "model/PlayerService.h"
#include "net/AskServer.h"
#include "net/AuditChange.h"
#include "schema/config.h"
#include "schema/event_audits.h"
#include "schema/event_requests.h"
#include "schema/land_progress.h"

namespace {

constexpr const char* kRounds = "InitialData";

CurrencyType TypeOf(const GlobalContext& context, const CurrencyAmount& amount) {
    const CurrencyTemplate* currency = context.Config().GetCurrencyById(amount.currencyTemplateId);
    return currency ? currency->currencyType : CurrencyType{};
}

// How often this game has been continued, and whether a video has paid for it in this event.
AdditionalMetaProgressInfo& Continued(MetaGameProgress& progress) {
    return NoteOf(progress, "WatchedContinueAd");
}

}  // namespace

MetaGameProgress& EasterBunnyGame::Progress() const {
    return ProgressOf(context, *event);
}
int EasterBunnyGame::RoundsWon() const {
    return static_cast<int>(std::as_const(Progress()).roundsProgress.size());
}
int EasterBunnyGame::TotalRounds() const {
    const AdditionalMetaProgressInfo* rounds = std::as_const(Progress()).additionalProgressInfo.Find(kRounds);
    return rounds ? static_cast<int>(rounds->numbers.size()) : 0;
}

static EasterBunnyGame::Winnings PrizeIn(const EasterBunnyMetaGameTemplate& event, const MetaGameProgress& progress,
                                         const PlayerCoreTO& core, const GameConfig& config, int round) {
    const AdditionalMetaProgressInfo* drawn = progress.additionalProgressInfo.Find(kRounds);
    if (!drawn || round >= static_cast<int>(std::min(drawn->numbers.size(), event.rewards.size()))) return {};
    auto prizes = event.rewards.begin();
    for (int before = 0; before < round; ++before) ++prizes;
    const PickWeight* prize = (*prizes).pickWeights.Find(drawn->numbers[static_cast<size_t>(round)]);
    if (!prize) return {};
    return {config.GetRewardKeyCurrencyAmounts(prize->rewardKeys, core.landProgress->landNumber), prize->chestIds};
}
static EasterBunnyGame::Winnings WonIn(const EasterBunnyMetaGameTemplate& event, const MetaGameProgress& progress,
                                       const PlayerCoreTO& core, const GameConfig& config) {
    EasterBunnyGame::Winnings all;
    for (int round = 0; round < static_cast<int>(progress.roundsProgress.size()); ++round) {
        const EasterBunnyGame::Winnings prize = PrizeIn(event, progress, core, config, round);
        all.currencies = PlayerCurrencyService::CombineCurrencyLists(all.currencies, prize.currencies);
        for (const protobuf::Str& chest : prize.chestIds) all.chestIds.push_back(chest);
    }
    return all;
}
EasterBunnyGame::Winnings EasterBunnyGame::PrizeOf(int round) const {
    return PrizeIn(*event, Progress(), *context.player->coreInfo, context.Config(), round);
}
EasterBunnyGame::Winnings EasterBunnyGame::WinningsSoFar() const {
    return WonIn(*event, Progress(), *context.player->coreInfo, context.Config());
}
EasterBunnyGame::Winnings EasterBunnyGame::TakeWhatIsLeft(const EasterBunnyMetaGameTemplate& event,
                                                          MetaGameProgress& progress, const PlayerCoreTO& core,
                                                          const GameConfig& config) {
    const bool isLost = progress.lastClaimedLevel > static_cast<int32_t>(progress.roundsProgress.size());
    Winnings left;
    if (progress.lastClaimedLevel >= 0 && !isLost) left = WonIn(event, progress, core, config);
    progress.lastClaimedLevel = -1;
    progress.roundsProgress.clear();
    return left;
}

// ---- A game

Shared<CurrencyAmount> EasterBunnyGame::Price() const {
    auto ticket = protobuf::Make<CurrencyAmount>(event->associatedCurrency, event->requiredCurrencyAmountPerPlay);
    const bool hasTickets = context.playerCurrencyService->HasEnoughCurrency(*context.player->coreInfo, *ticket);
    return hasTickets || !event->alternativeCurrencyToPlay ? ticket : event->alternativeCurrencyToPlay->Clone();
}

bool EasterBunnyGame::CanPay() const {
    return context.playerCurrencyService->HasEnoughCurrency(*context.player->coreInfo, *Price());
}

static const char* const kFailure = "PickOrBankPlayPick_GenericFailure";
static const char* const kIsOver = "PickOrBankPlayPick_MetaGameNotAvailable";

static EasterBunnyGame::WhyNot Reason(StartEasterBunnyMetaStatus status) {
    if (status == StartEasterBunnyMetaStatus::MetaGameNotAvailable) return kIsOver;
    return status == StartEasterBunnyMetaStatus::NotEnoughCurrency ? "EasterBunny_NotEnoughTickets" : kFailure;
}
static EasterBunnyGame::WhyNot Reason(PlayEasterBunnyMetaStatus status) {
    if (status == PlayEasterBunnyMetaStatus::MetaGameNotAvailable) return kIsOver;
    return status == PlayEasterBunnyMetaStatus::NoGameInProgress ? "PickOrBankPlayPick_NoGameInProgress" : kFailure;
}

bool EasterBunnyGame::Start(Callback<WhyNot> whenAnswered) {
    static PendingStart lastStart;
    const auto joined = [game = *this, whenAnswered] { whenAnswered(game.IsRunning() ? nullptr : kFailure); };
    if (lastStart.IsAwaited(context, {&context, joined})) return true;
    const Shared<CurrencyAmount> price = Price();
    const auto command = std::make_shared<StartEasterBunnyMetaGameCommand>();
    command->request.metaGameId = event->id;
    command->request.useAlternativeCurrency = price->currencyTemplateId != event->associatedCurrency;
    if (!PayFor(context, *command, price->currencyTemplateId, price->amount)) return false;
    lastStart.Note(command);
    context.analyticsHelper->LogEasterGameStarted(TypeOf(context, *price));
    const auto answered = [game = *this, whenAnswered](const RespStartEasterBunnyMeta& response) {
        const bool isPlayed = response.status == StartEasterBunnyMetaStatus::NoError && response.metaGameProgress;
        if (isPlayed) {
            AdditionalMetaProgressInfo& continued = Continued(game.Progress());
            continued.longValue = continued.boolValue ? 1 : 0;
            MetaGameService::UpdateMetaGameProgress(*game.context.player->coreInfo, *response.metaGameProgress);
            game.Progress().lastClaimedLevel = 0;
        }
        whenAnswered(isPlayed ? nullptr : Reason(response.status));
    };
    AskServer(context, command, {&context, answered}, {&context, [whenAnswered] { whenAnswered(kFailure); }});
    return true;
}

void EasterBunnyGame::PlayRound(Callback<Round, WhyNot> whenAnswered) {
    const auto command = std::make_shared<PlayEasterBunnyMetaGameCommand>();
    command->request.metaGameId = event->id;
    const auto answered = [game = *this, whenAnswered](const RespPlayEasterBunnyMeta& response) {
        if (response.status != PlayEasterBunnyMetaStatus::NoError) {
            return whenAnswered(Round::Unknown, Reason(response.status));
        }
        MetaGameProgress& progress = game.Progress();
        ++progress.lastClaimedLevel;
        if (response.isWinPick) {
            progress.roundsProgress.push_back(1);
            game.context.playerCurrencyService->TopUpCurrency(*game.context.player->coreInfo,
                                                              game.event->associatedTournamentCurrency, 1);
        }
        whenAnswered(response.isWinPick ? Round::Won : Round::Lost, nullptr);
    };
    AskServer(context, command, {&context, answered},
              {&context, [whenAnswered] { whenAnswered(Round::Unknown, kFailure); }});
}

// ---- Its end

void EasterBunnyGame::End() const {
    MetaGameProgress& progress = Progress();
    progress.lastClaimedLevel = -1;
    progress.roundsProgress.clear();
}

EasterBunnyGame::Winnings EasterBunnyGame::Bank() {
    if (!IsRunning() || IsLost()) return {};
    Winnings winnings = WinningsSoFar();
    PlayerCoreTO& core = *context.player->coreInfo;
    const AuditedCurrencies currencies(core.currencies);
    context.playerCurrencyService->TopUpCurrency(core, winnings.currencies);
    const auto change = std::make_shared<CollectEasterBunnyMetaRewardsAuditChange>();
    change->audit.metaGameId = event->id;
    change->audit.gameRound = RoundsWon();
    change->audit.rewardChestIds = winnings.chestIds;
    currencies.Tell(change->audit);
    context.analyticsHelper->LogClaimMetaGameReward(event->id.str(), RoundsWon(), 0, winnings.currencies);
    Enact(context, change);
    return winnings;
}

int64_t EasterBunnyGame::ContinueCost() const {
    const int64_t cost = event->costToContinueAfterLose->amount;
    const int64_t more = event->numberOfThousandsOfReviveCostPerRevive;
    return cost + cost * (Continued(Progress()).longValue - 1) * more / 1000;
}
bool EasterBunnyGame::IsVideoOffered() const {
    return !Continued(Progress()).boolValue && !PlayerService::IsPayUser(*context.player, context.Config(), true);
}

bool EasterBunnyGame::Continue(bool byVideo) {
    PlayerCoreTO& core = *context.player->coreInfo;
    const AuditedCurrencies currencies(core.currencies);
    if (!IsLost()) return false;
    if (byVideo) {
        context.analyticsHelper->LogMetaGameReviveWithAd(event->id.str());
    } else {
        const CurrencyAmount price(event->costToContinueAfterLose->currencyTemplateId.str(), ContinueCost());
        if (context.playerCurrencyService->ConsumeCurrency(core, price).status != ConsumeCurrencyStatus::Success) {
            return false;
        }
        CurrencyList paid;
        paid.Add(price.Clone());
        context.analyticsHelper->LogSpendCurrency("MetaGame", paid, event->id.str() + " Continue");
        context.analyticsHelper->LogMetaGameRevive(event->id.str(), TypeOf(context, price));
    }
    const auto change = std::make_shared<ContinueEasterBunnyMetaAuditChange>();
    change->audit.metaGameId = event->id;
    change->audit.gameRound = RoundsWon();
    change->audit.watchAd = byVideo;
    currencies.Tell(change->audit);
    Enact(context, change);
    return true;
}
void EasterBunnyGame::GiveUp() {
    End();
}
