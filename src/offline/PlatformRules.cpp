// The board game of platforms: how far a turn goes, and what lies on the way.
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "offline/Answers.h"
#include "offline/Draws.h"
#include "schema/event_games.h"
#include "schema/event_requests.h"
#include "schema/progress.h"

namespace {

constexpr int32_t kFinished = -1;

int32_t LevelAfter(const PlatformMetaGameTemplate& event, int32_t from, const RandomResultWeight& pick) {
    if (from < event.totalPlatformAmount) return std::min(from + pick.amount, event.totalPlatformAmount);
    const int32_t level = from + pick.amount;  // each hit on the boss counts as one
    return level < event.totalPlatformAmount + event.finalBossHealth ? level : kFinished;
}

// Its weights count one more than their sum.
const RandomResultWeight& ChooseRandomResultWeight(const protobuf::MessageList<RandomResultWeight>& results) {
    const RandomResultWeight* chosen = EntryAt(results, Random::Between(0, SumOfWeights(results)));
    if (!chosen) throw std::runtime_error("the board has no results to draw from");
    return *chosen;
}

void OweReward(const MetaGameReward& reward, const MetaGameTemplate& event, OfflineGame& game) {
    const int32_t land = MetaGameService::GetRewardLandNumber(event.id, *std::as_const(game.player).coreInfo);
    game.Owe(game.config.GetRewardKeyCurrencyAmounts(reward.rewardkeys, land));
    for (const protobuf::Str& chest : reward.chestIds) {
        game.Owe([chest](PlayerTO& record) { PlayerService::AddChests(*record.gameData, chest); });
    }
}

}  // namespace

static Shared<RespPlayPlatformMetaGame> PlayPlatformGame(const ReqPlayPlatformMetaGame& request, OfflineGame& game) {
    auto response = protobuf::Make<RespPlayPlatformMetaGame>();
    const auto* event = dynamic_cast<const PlatformMetaGameTemplate*>(game.config.GetMetaGameById(request.metaGameId));
    if (!event || !MetaGameService::IsInProgress(game.player, game.config, *event, game.nowMs)) {
        response->status = PlayPlatformMetaGameStatus::MetaGameNotAvailable;
        return response;
    }
    CurrencyList price;
    price.Add(protobuf::Make<CurrencyAmount>(event->associatedCurrency, 1));
    if (!game.TakePrice(price)) {
        response->status = PlayPlatformMetaGameStatus::NotEnoughCurrency;
        return response;
    }
    const MetaGameProgress& known = MetaGameService::GetMetaGameProgress(game.player, *event, game.config, game.nowMs);
    const int32_t from = known.lastClaimedLevel;
    response->metaGameProgress = known.Clone();
    MetaGameProgress& progress = *response->metaGameProgress;
    if (from < 0) {
        progress.lastClaimedLevel = kFinished;
        return response;
    }
    const bool isAtBoss = from >= event->totalPlatformAmount;
    response->pick =
        ChooseRandomResultWeight(isAtBoss ? event->attackResultWeights : event->boardStepResultWeights).Clone();
    progress.lastClaimedLevel = LevelAfter(*event, from, *response->pick);
    for (int32_t level = from; level <= progress.lastClaimedLevel; ++level) {
        const MetaGameReward* reward = event->passPlatformRewards.Find(level);
        if (!reward || std::ranges::count(progress.roundsProgress, level) > 0) continue;  // each pays once
        response->rewardPlatforms.push_back(level);
        progress.roundsProgress.push_back(level);
        OweReward(*reward, *event, game);
    }
    if (progress.lastClaimedLevel == kFinished && event->finalBossReward)
        OweReward(*event->finalBossReward, *event, game);
    game.Owe([after = response->metaGameProgress](PlayerTO& record) {
        record.coreInfo->metaGameProgress.Put(after->id, after->Clone());
    });
    return response;
}
OFFLINE_ANSWER(PlayPlatformMetaGame, PlayPlatformGame)
