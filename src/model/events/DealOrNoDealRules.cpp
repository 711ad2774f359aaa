#include "model/events/DealOrNoDealRules.h"

#include "model/events/DealProgress.h"
#include "schema/config_types.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"

META_GAME(DealOrNoDealRules)

CurrencyList DealOrNoDealRules::PrizeOf(int32_t level, const GameConfig& config, const PlayerCoreTO& core) const {
    const MetaGameReward* reward = event.rewards.Find(level);
    CurrencyList prizes;
    if (!reward || reward->rewardkeys.empty()) return prizes;
    const CurrencyAmount* prize =
        config.GetRewardKeyCurrencyAmount(reward->rewardkeys[0], core.landProgress->landNumber);
    if (prize) prizes.Add(prize->Clone());
    return prizes;
}
bool DealOrNoDealRules::IsLarge(int32_t level) const {
    const MetaGameReward* reward = event.rewards.Find(level);
    return reward && reward->rewardSize == RewardSize::Large;
}

EventPrizes DealOrNoDealRules::TakeWhatIsLeft(MetaGameProgress& progress, const PlayerCoreTO&,
                                              const GameConfig&) const {
    if (!RoundGame::IsPlaying(progress)) return {};
    const int64_t offer = DealProgress::LastOffer(progress);
    DealProgress::End(progress);
    return {offer > 0 ? ListOf(CurrencyType::Standard, offer) : Ticket()};
}
