#include "model/CardSetRewards.h"

#include "config/CardSetTemplate.h"
#include "config/GameConfig.h"
#include "model/CurrencyHelper.h"
#include "model/MetaGameService.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/events.h"
#include "schema/rewards.h"

using protobuf::Make;

CardSetRewards CardSetRewards::Of(const CardSetTemplate& set, const PlayerTO& player, const GameConfig& config,
                                  int64_t nowMs) {
    CardSetRewards rewards;
    for (const CurrencyAmount& reward : set.rewardCurrencies) rewards.usual.Add(reward.Clone());
    rewards.usual.Add(Make<CurrencyAmount>(CurrencyHelper::CurrencyTemplateId(CurrencyType::Stars),
                                           config.root->starRewards->amountOfStarsGainedOnCardSetCompletion));
    const auto* event =
        MetaGameService::GetFirstInProgressMetaGameOfType<CompleteCardSetMetaGameTemplate>(player, config, nowMs);
    if (!event) return rewards;
    const int32_t more = std::max(event->percentageIncreaseToRewards - 100, 0);  // 200: twice as much in all
    for (const CurrencyAmount& reward : rewards.usual) {
        rewards.bonus.Add(Make<CurrencyAmount>(reward.currencyTemplateId, reward.amount * more / 100));
    }
    return rewards;
}
