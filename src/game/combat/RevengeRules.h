// Attacks and raids that the player has suffered can be paid back for some days: one warrant leads to one attacker.
#pragma once

#include "schema/friends.h"

class GlobalContext;

namespace RevengeRules {
bool CanBeRevenged(const EventInfo& news, const GlobalContext& context);
int64_t OwnedWarrants(GlobalContext& context);
// False: there is none left, and nothing has changed. The next attack then meets that player, and all their deeds count
// as settled.
[[nodiscard]] bool UseWarrant(GlobalContext& context, const EventInfo& news);
}  // namespace RevengeRules
