// Which offers for money a player may see and buy now, and for how long.
#pragma once

#include <cstdint>
#include <vector>

#include "schema/forward/currency_types.h"
#include "schema/forward/shop.h"

class GlobalContext;

namespace ShopHelper {

std::vector<const BundleProduct*> GetAllAvailableShopBundles(GlobalContext& context);
const BundleProduct* GetCheapestShopBundle(GlobalContext& context, CurrencyType wanted);  // null: none gives it
// Asking also begins the next time on offer of a bundle with a time limit, once its pause is over.
bool IsBundleAvailable(GlobalContext& context, const BundleProduct& bundle);
int64_t GetTimeToBundleEndMS(const GlobalContext& context, const BundleProduct& bundle);  // 0 or less: it is over
int GetRemainingPurchases(const GlobalContext& context, const BundleProduct& bundle);     // -1: no limit to tell of

}  // namespace ShopHelper
