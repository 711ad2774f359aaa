#include "model/events/PlatformGame.h"

#include "model/MetaGameService.h"
#include "schema/config.h"
#include "schema/event_games.h"
#include "schema/event_requests.h"
#include "schema/progress.h"

int32_t PlatformGame::GetPlatformNumber(const PlatformMetaGameTemplate& event, int32_t position) {
    return position < 0 ? event.totalPlatformAmount : std::min<int32_t>(position, event.totalPlatformAmount);
}
bool PlatformGame::HasReachedBoss(const PlatformMetaGameTemplate& event, int32_t position) {
    return position >= event.totalPlatformAmount;
}
int32_t PlatformGame::GetCurrentBossHealth(const PlatformMetaGameTemplate& event, int32_t position) {
    return position < 0 ? 0 : event.finalBossHealth + event.totalPlatformAmount - position;
}

CurrencyList PlatformGame::RewardsOf(const GameConfig& config, const PlayerCoreTO& core,
                                     const PlatformMetaGameTemplate& event, const MetaGameReward& reward) {
    return config.GetRewardKeyCurrencyAmounts(reward.rewardkeys, MetaGameService::GetRewardLandNumber(event.id, core));
}

CurrencyList PlatformGame::Winnings(const GameConfig& config, const PlayerCoreTO& core,
                                    const PlatformMetaGameTemplate& event, int32_t from,
                                    const RespPlayPlatformMetaGame& turn) {
    CurrencyList all;
    const auto add = [&](const MetaGameReward* reward) {
        if (reward) all = PlayerCurrencyService::CombineCurrencyLists(all, RewardsOf(config, core, event, *reward));
    };
    for (const int32_t platform : turn.rewardPlatforms) add(event.passPlatformRewards.Find(platform));
    if (from >= 0 && turn.metaGameProgress->lastClaimedLevel < 0) add(event.finalBossReward.get());
    return all;
}
