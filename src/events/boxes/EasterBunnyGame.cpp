#include "events/boxes/EasterBunnyGame.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GameLogger.h"
#include "config/GameConfig.h"
#include "engine/core/Assured.h"
#include "events/boxes/BoxesOf.h"
#include "events/boxes/EasterBunnyMetaGameDialog.h"
#include "model/MetaGameService.h"
#include "model/PlayerService.h"
#include "net/AskServer.h"
#include "net/AuditChange.h"
#include "net/AuditedCurrencies.h"
#include "net/Enact.h"
#include "schema/config.h"
#include "schema/event_audits.h"
#include "schema/event_requests.h"
#include "schema/request_types.h"

namespace {

class EasterBunny final : public BoxesOf<EasterBunnyRules> {
public:
    using BoxesOf::BoxesOf;

    [[nodiscard]] bool Continue(GlobalContext& context, bool byVideo) const {
        return PayToContinue<ContinueEasterBunnyMetaAuditChange>(context, byVideo);
    }
    void ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const override {
        if (opening.openingOnLaunch || IsOver(context, event)) return ShowMetaGamePopup(context, opening);
        const Action closed = Assured(opening.onClosed);
        const auto open = [&context, closed, event = event.Clone()] {
            context.rootUI->Open<EasterBunnyMetaGameDialog>(*event, closed);
        };
        BehindWave(context, {&context, open}, EasterBunnyGame::kTransition);
    }
};

}  // namespace
META_GAME_UI(EasterBunny)

// ---- Prizes

EventPrizes EasterBunnyGame::PrizeOf(int round) const {
    const auto& drawn = NoteOf(std::as_const(Progress()), EventNote::InitialData).numbers;
    if (round >= 0 && round < static_cast<int>(std::min(drawn.size(), event->rewards.size()))) {
        GameLogger::Debug("roundIndex", round, "pickWeightIndex", drawn[round],
                          std::next(event->rewards.begin(), round)->pickWeights.size());
    }
    return EasterBunnyRules(*event).PrizeOf(round, Progress(), *context.player->coreInfo, context.Config());
}
EventPrizes EasterBunnyGame::WinningsSoFar() const {
    return EasterBunnyRules(*event).Winnings(Progress(), *context.player->coreInfo, context.Config());
}

// ---- A game

int EasterBunnyGame::TotalRounds() const {
    return static_cast<int>(NoteOf(std::as_const(Progress()), EventNote::InitialData).numbers.size());
}
GamePrice EasterBunnyGame::Price() const {
    return EasterBunnyRules(*event).PriceOfGame(*context.player->coreInfo);
}

static CurrencyType TypeOf(const GlobalContext& context, const CurrencyAmount& amount) {
    const CurrencyTemplate* currency = context.Config().GetCurrencyById(amount.currencyTemplateId);
    return currency ? currency->currencyType : CurrencyType{};
}

static const char* const kFailure = "PickOrBankPlayPick_GenericFailure";
static const char* const kIsOver = "PickOrBankPlayPick_MetaGameNotAvailable";

static EasterBunnyGame::WhyNot Reason(StartEasterBunnyMetaStatus status) {
    if (status == StartEasterBunnyMetaStatus::MetaGameNotAvailable) return kIsOver;
    return status == StartEasterBunnyMetaStatus::NotEnoughCurrency ? "MetaGame_NotEnoughCurrency" : kFailure;
}
static EasterBunnyGame::WhyNot Reason(PlayEasterBunnyMetaStatus status) {
    if (status == PlayEasterBunnyMetaStatus::MetaGameNotAvailable) return kIsOver;
    return status == PlayEasterBunnyMetaStatus::NoGameInProgress ? "PickOrBankPlayPick_NoGameInProgress" : kFailure;
}

// The server hears of tickets, gems and points, each in its place.
static CurrencyList ToldBalances(const PlayerCoreTO& core, const EasterBunnyMetaGameTemplate& event) {
    CurrencyList balances;
    for (const protobuf::Str& id : {event.associatedCurrency, event.alternativeCurrencyToPlay->currencyTemplateId,
                                    event.associatedTournamentCurrency}) {
        balances.Add(protobuf::Make<CurrencyAmount>(id, AmountOf(core, id)));
    }
    return balances;
}

bool EasterBunnyGame::IsStarting(Callback<WhyNot> whenAnswered) const {
    const auto joined = [game = *this, whenAnswered] { whenAnswered(game.IsRunning() ? nullptr : kFailure); };
    return IsAwaited(context, event->id, {GameRequestType::StartEasterBunnyMeta}, {&context, joined});
}
bool EasterBunnyGame::Start(Callback<WhyNot> whenAnswered) {
    if (IsStarting(whenAnswered)) return true;
    const GamePrice price = Price();
    const auto command = std::make_shared<StartEasterBunnyMetaGameCommand>();
    command->request.metaGameId = event->id;
    command->request.useAlternativeCurrency = !price.isTicket;
    const CurrencyList before = ToldBalances(*context.player->coreInfo, *event);
    if (!PayFor(context, *command, price.amount->currencyTemplateId, price.amount->amount)) return false;
    command->request.currenciesBefore = before;
    command->request.currenciesAfter = ToldBalances(*context.player->coreInfo, *event);
    context.analyticsHelper->LogEasterGameStarted(TypeOf(context, *price.amount));
    const auto answered = [game = *this, whenAnswered](const RespStartEasterBunnyMeta& response) {
        const bool isPlayed = response.status == StartEasterBunnyMetaStatus::NoError && response.metaGameProgress;
        if (isPlayed) {
            MetaGameProgress& progress = game.Progress();
            MetaGameService::UpdateMetaGameProgress(*game.context.player->coreInfo, *response.metaGameProgress);
            RoundGame::Begin(progress);
        }
        whenAnswered(isPlayed ? nullptr : Reason(response.status));
    };
    AskServer(context, command, {&context, answered}, {&context, [whenAnswered] { whenAnswered(kFailure); }});
    return true;
}

static Routine TellRound(Answer<Shared<RespPlayEasterBunnyMeta>> answer,
                         Callback<EasterBunnyGame::Round, EasterBunnyGame::WhyNot> whenAnswered) {
    using Round = EasterBunnyGame::Round;
    const Shared<RespPlayEasterBunnyMeta> response = co_await answer;
    if (!IsGranted(response)) {
        whenAnswered(Round::Unknown, response ? Reason(response->status) : kFailure);
    } else {
        whenAnswered(response->isWinPick ? Round::Won : Round::Lost, nullptr);
    }
}

bool EasterBunnyGame::IsRoundUnderWay(Action whenOver) const {
    return IsAwaited(context, event->id, {GameRequestType::PlayEasterBunnyMeta}, std::move(whenOver));
}
void EasterBunnyGame::PlayRound(Callback<Round, WhyNot> whenAnswered) {
    const auto command = std::make_shared<PlayEasterBunnyMetaGameCommand>();
    command->request.metaGameId = event->id;
    const auto count = [game = *this, round = RoundsPlayed()](const RespPlayEasterBunnyMeta& response) {
        MetaGameProgress& progress = game.Progress();
        if (progress.lastClaimedLevel != round) return;  // that game has been banked
        ++progress.lastClaimedLevel;
        if (!response.isWinPick) return;
        progress.roundsProgress.push_back(1);
        game.context.playerCurrencyService->TopUpCurrency(*game.context.player->coreInfo,
                                                          game.event->associatedTournamentCurrency, 1);
    };
    context.StartRoutine(TellRound(AskServer(context, command, count), std::move(whenAnswered)));
}

// ---- Its end

// The server hears of it as of a game that has brought nothing.
void EasterBunnyGame::GiveUp() {
    End({});
}

EventPrizes EasterBunnyGame::Bank() {
    if (!IsRunning() || IsLost()) return {};
    EventPrizes winnings = WinningsSoFar();
    context.analyticsHelper->LogClaimMetaGameReward(event->id, RoundsWon(), 0, winnings.currencies);
    End(winnings);
    return winnings;
}
void EasterBunnyGame::End(const EventPrizes& winnings) {
    PlayerCoreTO& core = *context.player->coreInfo;
    const AuditedCurrencies currencies(core.currencies);
    context.playerCurrencyService->TopUpCurrency(core, winnings.currencies);
    const auto change = std::make_shared<CollectEasterBunnyMetaRewardsAuditChange>();
    change->audit.metaGameId = event->id;
    change->audit.gameRound = RoundsWon();
    change->audit.rewardChestIds = winnings.chestIds;
    Enact(context, change, currencies);
}

Shared<CurrencyAmount> EasterBunnyGame::PriceToContinue() const {
    return EasterBunnyRules(*event).PriceToContinue(Progress());
}
bool EasterBunnyGame::IsVideoOffered() const {
    return !RoundGame::HasContinuedByAd(Progress()) &&
           !PlayerService::IsPayUser(*context.player, context.Config(), true);
}
bool EasterBunnyGame::Continue(bool byVideo) {
    const Shared<CurrencyAmount> price = PriceToContinue();
    if (!IsLost() || !EasterBunny(*event).Continue(context, byVideo)) return false;
    if (byVideo) {
        context.analyticsHelper->LogMetaGameReviveWithAd(event->id);
    } else {
        context.analyticsHelper->LogMetaGameRevive(event->id, TypeOf(context, *price));
    }
    return true;
}
