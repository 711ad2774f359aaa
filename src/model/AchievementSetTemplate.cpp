#include <limits>

#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "schema/daily.h"

namespace tallowbay::gameconfig {

int32_t AchievementSetTemplate::GetAmountCollectedForAchievement(PlayerCoreTO& coreInfo) const {
    if (statType != StatType::Unknown) return PlayerService::GetStatAmount(statType, coreInfo.stats);
    const int64_t balance =
        PlayerCurrencyService().GetTotalAvailableCurrencyAmount(coreInfo, currencyTemplateIdInsteadOfStatType);
    // A balance that is too large for the result is above every requirement anyway.
    return static_cast<int32_t>(std::min<int64_t>(balance, std::numeric_limits<int32_t>::max()));
}

}  // namespace tallowbay::gameconfig
