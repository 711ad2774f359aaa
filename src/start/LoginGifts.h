// What the player is given at a login. It waits until the merge board is shown; the balances have it once it is seen.
#pragma once

#include <string>

#include "engine/core/Callback.h"
#include "model/PlayerCurrencyService.h"

class GlobalContext;

namespace LoginGifts {

// Also chests that are still in the record, unopened. Empty texts: the usual ones.
void QueueCompensation(GlobalContext& context, const CurrencyList& rewards, const std::string& title = {},
                       const std::string& description = {});
void QueueOfflineRewards(GlobalContext& context, const CurrencyList& rewards, Action whenCredited);  // for who was away

}  // namespace LoginGifts
