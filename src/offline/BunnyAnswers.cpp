// The bunnies' burrows: which prizes a game has, and whether a round is won.
#include "engine/device/Random.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "model/RoundGame.h"
#include "offline/Answers.h"
#include "offline/Draws.h"
#include "schema/currency.h"
#include "schema/event_games.h"
#include "schema/event_requests.h"
#include "schema/progress.h"

static Shared<RespStartEasterBunnyMeta> AnswerBunnyStart(const ReqStartEasterBunnyMeta& request, OfflineGame& game) {
    const auto* event = game.FindEvent<EasterBunnyMetaGameTemplate>(request.metaGameId);
    if (!event) return Refused(StartEasterBunnyMetaStatus::MetaGameNotAvailable);
    const MetaGameProgress& last = game.ProgressOf(*event);
    if (RoundGame::IsPlaying(last) && !NoteOf(last, EventNote::InitialData).numbers.empty() &&
        last.lastClaimedLevel == static_cast<int32_t>(last.roundsProgress.size())) {  // a lost game may be given up
        return Refused(StartEasterBunnyMetaStatus::GameAlreadyInProgress);
    }
    const CurrencyList price = request.useAlternativeCurrency
                                   ? ListOf(*event->alternativeCurrencyToPlay)
                                   : ListOf(event->associatedCurrency, event->requiredCurrencyAmountPerPlay);
    if (!game.TakePrice(price)) return Refused(StartEasterBunnyMetaStatus::NotEnoughCurrency);
    auto response = protobuf::Make<RespStartEasterBunnyMeta>();
    MetaGameProgress& progress = response->metaGameProgress.Ensure();
    progress.id = event->id;
    progress.startTime = last.startTime;
    AdditionalMetaProgressInfo& rounds = NoteOf(progress, EventNote::InitialData);
    for (const MetaGameRandomReward& prizes : event->rewards) {
        std::vector<int32_t> ids;
        for (const PickWeight& prize : prizes.pickWeights) ids.push_back(prize.id);
        rounds.numbers.push_back(AnyOf(ids));
    }
    game.Owe(*event, [started = response->metaGameProgress](MetaGameProgress& played) {
        played.MergeFrom(*started->Clone());
        RoundGame::Begin(played);
    });
    return response;
}
OFFLINE_ANSWER(StartEasterBunnyMeta, AnswerBunnyStart)

static Shared<RespPlayEasterBunnyMeta> AnswerBunnyRound(const ReqPlayEasterBunnyMeta& request, OfflineGame& game) {
    const auto* event = game.FindEvent<EasterBunnyMetaGameTemplate>(request.metaGameId);
    if (!event) return Refused(PlayEasterBunnyMetaStatus::NoGameInProgress);
    const MetaGameProgress& known = game.ProgressOf(*event);
    const int32_t round = known.lastClaimedLevel, rounds = static_cast<int32_t>(event->rewards.size());
    const bool isLost = round != static_cast<int32_t>(known.roundsProgress.size());
    if (round < 0 || round >= rounds || isLost) return Refused(PlayEasterBunnyMetaStatus::NoGameInProgress);
    const auto& losses = event->percentageChanceOfLossPerRound;
    const int loss = losses.empty() ? 0 : losses[std::min(static_cast<size_t>(round), losses.size() - 1)];
    auto response = protobuf::Make<RespPlayEasterBunnyMeta>();
    response->isWinPick = Random::Below(100) >= loss;
    game.Owe(*event, [isWon = response->isWinPick](MetaGameProgress& played) {
        ++played.lastClaimedLevel;
        if (isWon) played.roundsProgress.push_back(1);
    });
    if (response->isWinPick) game.Owe(ListOf(event->associatedTournamentCurrency, 1));
    return response;
}
OFFLINE_ANSWER(PlayEasterBunnyMeta, AnswerBunnyRound)
