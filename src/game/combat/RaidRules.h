// What the server's answer to a raid means. It comes once and for the whole raid; which digs find something is made up
// here.
#pragma once

#include <vector>

#include "model/PlayerCurrencyService.h"
#include "schema/combat_requests.h"

class GlobalContext;

namespace RaidRules {
// The numbers, from 0 on, of the digs that find no coins. There is one for each coin entry that is missing.
std::vector<int> DrawLosingPicks(int picks, int finds, bool lastOneWins);
// Of the coins won, what the player's pets have added.
int64_t CoinsWonByPets(const RespRaidPlayer& raid, const GameConfig& config);
// All that was won, each currency once.
CurrencyList Winnings(const RespRaidPlayer& raid);
// Into the player's record: winnings, crates and chest, events, pets, and whom the next raid meets. The balances have
// their part already when the answer brought the server's copy of them along. Who was raided is told, if the server
// wants that.
void Credit(GlobalContext& context, const RespRaidPlayer& raid, const PlayerLandInfoTO* target);
}  // namespace RaidRules
