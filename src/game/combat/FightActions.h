// What the server's answer to an attack or a raid means and changes in the player's record, with a screen or without;
// and how the player pays back what others have done. If the answer has brought the server's balances along, these
// include the winnings already.
#pragma once

#include <string>
#include <vector>

#include "model/PlayerCurrencyService.h"
#include "schema/combat_requests.h"
#include "schema/forward/config.h"
#include "schema/friends.h"

class GlobalContext;

namespace AttackActions {

struct Attack {  // as it was sent
    Shared<PlayerLandInfoTO> target;
    std::string landFeatureId;       // empty: nothing stands on that land
    bool isRevengeDirectly = false;  // paid with a warrant
    bool isLast = true;              // of a double attack the target hears but once
};

int64_t AmountWon(const RespAttackPlayer& response);
// The part of `amount` that the player's attacking pet has added.
int64_t CoinsWonByPets(const RespAttackPlayer& response, int64_t amount, const GameConfig& config);
void Credit(GlobalContext& context, const RespAttackPlayer& response, const Attack& attack);

}  // namespace AttackActions

// A raid's answer comes once, for all of it; which digs find something is made up here.
namespace RaidActions {

// The numbers, from 0 on, of the digs that find no coins: `picks` less `finds` of them.
std::vector<int> DrawLosingPicks(int picks, int finds, bool lastOneWins);
int64_t CoinsWon(const RespRaidPlayer& raid);
int64_t CoinsWonByPets(const RespRaidPlayer& raid, const GameConfig& config);  // the pets' part of these
CurrencyList Winnings(const RespRaidPlayer& raid);                             // all that was won, each currency once
void Credit(GlobalContext& context, const RespRaidPlayer& raid, const PlayerLandInfoTO* target);

}  // namespace RaidActions

// Attacks and raids that the player has suffered can be paid back for some days: one warrant leads to one attacker.
namespace RevengeActions {

bool CanBeRevenged(const EventInfo& news, const GlobalContext& context);
int64_t OwnedWarrants(GlobalContext& context);
// False: there is none left, and nothing has changed. The next attack then meets that player, and all their deeds count
// as settled.
[[nodiscard]] bool UseWarrant(GlobalContext& context, const EventInfo& news);

}  // namespace RevengeActions
