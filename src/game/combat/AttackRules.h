// What the server's answer to an attack means, and what it changes in the player's record.
#pragma once

#include <string>

#include "schema/combat_requests.h"
#include "schema/profiles.h"

class GlobalContext;

namespace AttackRules {

struct Attack {  // as it was sent
    Shared<PlayerLandInfoTO> target;
    std::string landFeatureId;  // empty: nothing stands on that land
    int betMultiplier = 1;
    bool isRevengeDirectly = false;  // paid with a warrant
    bool isLast = true;              // of a double attack the target hears but once
};

int64_t AmountWon(const RespAttackPlayer& response);
// Of an amount, what the player's attacking pet has added.
int64_t CoinsWonByPets(const RespAttackPlayer& response, int64_t amount, const PlayerTO& player,
                       const GameConfig& config);
bool WasBlockedByPet(const RespAttackPlayer& response, const GameConfig& config);

// Also when nobody watches any more. The balances have their part already when the answer brought the server's copy of
// them along.
void Credit(GlobalContext& context, const RespAttackPlayer& response, const Attack& attack);

}  // namespace AttackRules
