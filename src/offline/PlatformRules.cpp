#include "offline/PlatformRules.h"

#include "model/MetaGameService.h"
#include "model/PlatformGame.h"
#include "offline/Answers.h"
#include "offline/Draws.h"
#include "schema/event_games.h"
#include "schema/event_requests.h"
#include "schema/progress.h"

namespace {

int32_t LevelAfter(const PlatformMetaGameTemplate& event, int32_t from, const RandomResultWeight& pick) {
    if (from < event.totalPlatformAmount) return std::min(from + pick.amount, event.totalPlatformAmount);
    const int32_t level = from + pick.amount;  // each hit on the boss counts as one
    return level < event.totalPlatformAmount + event.finalBossHealth ? level : PlatformGame::kComplete;
}

// Its weights count one more than their sum.
const RandomResultWeight& ChooseRandomResultWeight(const protobuf::MessageList<RandomResultWeight>& results) {
    const RandomResultWeight* chosen = EntryAt(results, Random::Between(0, SumOfWeights(results)));
    if (!chosen) throw std::runtime_error("the board has no results to draw from");
    return *chosen;
}

Shared<RandomResultWeight> Draw(const protobuf::MessageList<RandomResultWeight>& results, PlatformState& state) {
    if (state.forcedAmounts.empty()) return ChooseRandomResultWeight(results).Clone();
    auto forced = protobuf::Make<RandomResultWeight>();
    forced->amount = state.forcedAmounts.front();
    state.forcedAmounts.pop_front();
    return forced;
}

}  // namespace

static Shared<RespPlayPlatformMetaGame> PlayPlatformGame(const ReqPlayPlatformMetaGame& request, OfflineGame& game) {
    auto response = protobuf::Make<RespPlayPlatformMetaGame>();
    const auto* event = dynamic_cast<const PlatformMetaGameTemplate*>(game.config.GetMetaGameById(request.metaGameId));
    if (!event || !MetaGameService::IsInProgress(game.player, game.config, *event, game.nowMs)) {
        response->status = PlayPlatformMetaGameStatus::MetaGameNotAvailable;
        return response;
    }
    const MetaGameProgress& known = MetaGameService::GetMetaGameProgress(game.player, *event, game.config, game.nowMs);
    const int32_t from = known.lastClaimedLevel;
    if (from < 0) {
        response->status = PlayPlatformMetaGameStatus::NoGameInProgress;
        return response;
    }
    CurrencyList price;
    price.Add(protobuf::Make<CurrencyAmount>(event->associatedCurrency, 1));
    if (!game.TakePrice(price)) {
        response->status = PlayPlatformMetaGameStatus::NotEnoughCurrency;
        return response;
    }
    response->metaGameProgress = known.Clone();
    MetaGameProgress& progress = *response->metaGameProgress;
    const bool isAtBoss = from >= event->totalPlatformAmount;
    response->pick =
        Draw(isAtBoss ? event->attackResultWeights : event->boardStepResultWeights, game.memory.Of<PlatformState>());
    progress.lastClaimedLevel = LevelAfter(*event, from, *response->pick);
    for (int32_t level = from; level <= progress.lastClaimedLevel; ++level) {
        const MetaGameReward* reward = event->passPlatformRewards.Find(level);
        if (!reward || std::ranges::count(progress.roundsProgress, level) > 0) continue;  // each pays once
        response->rewardPlatforms.push_back(level);
        progress.roundsProgress.push_back(level);
    }
    game.Owe(PlatformGame::Winnings(game.config, *std::as_const(game.player).coreInfo, *event, from, *response));
    game.Owe([after = response->metaGameProgress](PlayerTO& record) {
        record.coreInfo->metaGameProgress.Put(after->id, after->Clone());
    });
    return response;
}
OFFLINE_ANSWER(PlayPlatformMetaGame, PlayPlatformGame)
