// What the player is given at a login. It waits until the merge board is shown.
#pragma once

#include <string>

#include "model/PlayerCurrencyService.h"

class GlobalContext;

namespace LoginGifts {

// Credited once the player has seen it. Also chests that are still in the record, unopened. Empty texts: the usual
// ones.
void QueueCompensation(GlobalContext& context, const CurrencyList& rewards, const std::string& title = {},
                       const std::string& description = {});
void QueueOfflineRewards(GlobalContext& context, const CurrencyList& rewards);  // for who was away; the record has them

}  // namespace LoginGifts
