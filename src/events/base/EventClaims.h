// Turns what the player has collected in an event into its rewards: every level that can be paid for, in one step that
// the server hears of once. Whoever shows them finds here what each level has brought.
#pragma once

#include <string>
#include <vector>

#include "schema/events.h"
#include "ui/currency/HeldBack.h"

class GlobalContext;

struct ClaimedLevel {
    int32_t level = 0;
    CurrencyList rewards, bonuses;  // with the bonuses, which are for who came early
    CurrencyList cost;              // what it has taken of the balances
    bool hasTakenPoints = false;    // of the event's record instead
    HeldBack heldBack;              // the rewards, until they are shown
};
using ClaimedLevels = std::vector<ClaimedLevel>;

struct EventClaim {
    std::string eventId;
    ClaimedLevels levels;
};

// Nothing is claimed of events whose levels cost neither currency nor points, and where the player does it by hand.
ClaimedLevels ClaimMetaGameLevels(GlobalContext& context, const MetaGameTemplate& event);
std::vector<EventClaim> ClaimReachedLevels(GlobalContext& context);  // in all events that run

// Whether it is time to claim: balances or the events' points have grown since the last call.
class GainWatch {
public:
    bool HasGained(const PlayerCoreTO& core);

private:
    std::vector<int64_t> seen;
};
