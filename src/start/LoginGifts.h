// What the player is given at a login.
#pragma once

#include <string>

#include "model/PlayerCurrencyService.h"

class GlobalContext;

namespace LoginGifts {

// The record has it; it is shown before it can be spent. Also chests that are still in the record, unopened: those wait
// for the merge board. Empty texts: the usual ones.
void QueueCompensation(GlobalContext& context, const CurrencyList& rewards, const std::string& title = {},
                       const std::string& description = {});
// For who was away. The record has them: they are handed over wherever the player begins, before they can be spent.
void QueueOfflineRewards(GlobalContext& context, const CurrencyList& rewards);

}  // namespace LoginGifts
