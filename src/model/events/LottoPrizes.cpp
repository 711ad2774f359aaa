#include "model/events/LottoPrizes.h"

#include "config/GameConfig.h"
#include "engine/core/Contains.h"
#include "model/PlayerCurrencyService.h"
#include "schema/land_progress.h"
#include "schema/progress.h"

bool LottoPrizes::IsClaimed(const MetaGameReward& reward, const MetaGameProgress& progress) {
    return Contains(progress.roundsProgress, reward.level);
}
bool LottoPrizes::IsReached(const MetaGameReward& reward, const PlayerCoreTO& core) {
    return PlayerCurrencyService().HasEnoughCurrency(core, reward.cost);
}

EventPrizes LottoPrizes::TakeReached(const MetaGame::Levels& rewards, MetaGameProgress& progress,
                                     const PlayerCoreTO& core, const GameConfig& config) {
    EventPrizes prizes;
    for (const MetaGameReward& reward : rewards) {
        if (IsClaimed(reward, progress) || !IsReached(reward, core)) continue;
        progress.roundsProgress.push_back(reward.level);
        prizes.Add(EventPrizes::Of(reward, config, core.landProgress->landNumber));
    }
    return prizes;
}
