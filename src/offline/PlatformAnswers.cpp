// How the game server decides a turn on the platforms.
#include "engine/core/Contains.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "model/events/PlatformGame.h"
#include "offline/Answers.h"
#include "offline/Draws.h"
#include "offline/NextResults.h"
#include "schema/event_games.h"
#include "schema/event_requests.h"
#include "schema/progress.h"

namespace {

int32_t LevelAfter(const PlatformMetaGameTemplate& event, int32_t from, const RandomResultWeight& pick) {
    if (from < event.totalPlatformAmount) return std::min(from + pick.amount, event.totalPlatformAmount);
    const int32_t level = from + pick.amount;  // each hit on the boss counts as one
    return level < event.totalPlatformAmount + event.finalBossHealth ? level : PlatformGame::kComplete;
}

// Draws from 0, not from 1, up to the sum of the weights: the first result has one chance more.
const RandomResultWeight& ChooseRandomResultWeight(const protobuf::MessageList<RandomResultWeight>& results) {
    const RandomResultWeight* chosen = EntryAt(results, Random::Between(0, SumOfWeights(results)));
    if (!chosen) throw std::runtime_error("the board has no results to draw from");
    return *chosen;
}

Shared<RandomResultWeight> Draw(const protobuf::MessageList<RandomResultWeight>& results, OfflineGame& game) {
    const auto steps = TakeFirst(game.memory.Of<NextResults>().platformSteps);
    if (!steps) return ChooseRandomResultWeight(results).Clone();
    auto forced = protobuf::Make<RandomResultWeight>();
    forced->amount = *steps;
    return forced;
}

}  // namespace

static Shared<RespPlayPlatformMetaGame> PlayPlatformGame(const ReqPlayPlatformMetaGame& request, OfflineGame& game) {
    const auto* event = game.FindEvent<PlatformMetaGameTemplate>(request.metaGameId);
    if (!event || !game.IsRunning(*event)) {
        return Refused(PlayPlatformMetaGameStatus::MetaGameNotAvailable);
    }
    const MetaGameProgress& known = game.ProgressOf(*event);
    const int32_t from = known.lastClaimedLevel;
    if (from < 0) return Refused(PlayPlatformMetaGameStatus::NoGameInProgress);
    if (!game.TakePrice(ListOf(event->associatedCurrency, 1))) {
        return Refused(PlayPlatformMetaGameStatus::NotEnoughCurrency);
    }
    auto response = protobuf::Make<RespPlayPlatformMetaGame>();
    response->metaGameProgress = known.Clone();
    MetaGameProgress& progress = *response->metaGameProgress;
    const bool isAtBoss = from >= event->totalPlatformAmount;
    response->pick = Draw(isAtBoss ? event->attackResultWeights : event->boardStepResultWeights, game);
    progress.lastClaimedLevel = LevelAfter(*event, from, *response->pick);
    for (int32_t level = from; level <= progress.lastClaimedLevel; ++level) {
        const MetaGameReward* reward = event->passPlatformRewards.Find(level);
        if (!reward || Contains(progress.roundsProgress, level)) continue;  // each pays once
        response->rewardPlatforms.push_back(level);
        progress.roundsProgress.push_back(level);
    }
    game.Owe(PlatformGame::Winnings(game.config, game.Core(), *event, from, *response));
    game.Owe(progress);
    return response;
}
OFFLINE_ANSWER(PlayPlatformMetaGame, PlayPlatformGame)
