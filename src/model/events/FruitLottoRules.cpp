#include "model/events/FruitLottoRules.h"

#include "config/GameConfig.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "model/events/LottoPrizes.h"
#include "schema/currency.h"

META_GAME(FruitLottoRules)

MetaButtonProgressValues FruitLottoRules::GetButtonProgressValue(const PlayerTO& player,
                                                                 const MetaGameProgress&) const {
    int64_t owned = 0, wanted = 0;
    for (const MetaGameReward& column : event.columnRewards) {
        for (const CurrencyAmount& fruit : column.cost) {
            // Too much of one fruit helps no other.
            owned += std::min<int64_t>(Balance(player, fruit.currencyTemplateId), fruit.amount);
            wanted += fruit.amount;
        }
    }
    return {.progress = static_cast<int32_t>(owned), .maxProgress = static_cast<float>(wanted)};
}

bool FruitLottoRules::CanCallBingo(const PlayerCoreTO& core, const MetaGameProgress& progress) const {
    return !HasCalledBingo(progress) &&
           AmountOf(core.currencies, event.associatedCurrency) >= event.currencyAmountRequiredToCallBingo;
}

bool FruitLottoRules::IsComplete(const PlayerTO& player) const {
    const MetaGameProgress* progress = player.coreInfo->metaGameProgress.Find(event.id);
    return progress && HasCalledBingo(*progress) && std::ranges::all_of(event.columnRewards, [&](const auto& column) {
               return LottoPrizes::IsClaimed(column, *progress);
           });
}

EventPrizes FruitLottoRules::TakeWhatIsLeft(MetaGameProgress& progress, const PlayerCoreTO& core,
                                            const GameConfig& config) const {
    EventPrizes left = LottoPrizes::TakeReached(event.columnRewards, progress, core, config);
    if (!CanCallBingo(core, progress) || event.tournamentRewards.empty()) return left;
    progress.lastClaimedLevel = 1;
    left.Add({config.GetRewardKeyCurrencyAmounts(event.tournamentRewards[0].rewardKeys,
                                                 MetaGameService::GetRewardLandNumber(event.id, core))});
    return left;
}
