// What the player does in a game of red packets. Its rules: model/events/PickShufflePacketRules.h.
#pragma once

#include <string>

#include "engine/core/Callback.h"
#include "schema/forward/config.h"
#include "schema/forward/event_games.h"
#include "schema/forward/player.h"
#include "schema/forward/progress.h"
#include "ui/currency/HeldBack.h"

class GlobalContext;

namespace PacketActions {

using Game = PickShufflePacketMetaGameTemplate;

CurrencyList RewardsOf(const GlobalContext& context, const PickWeight& prize);

struct Opened {
    CurrencyList rewards = {};  // empty: the game is lost, but not what was found before
    bool isOver = false;
    CurrencyList winnings = {};  // of the whole game; they are credited
    HeldBack heldBack = {};      // these, until they are shown
};
// False: it has been opened, or no game runs; then nothing has changed.
[[nodiscard]] bool Open(GlobalContext& context, const Game& event, int32_t position, Opened& opened);

bool CanPay(const GlobalContext& context, const Game& event, bool withAlternative);
// Pays and asks the server for a game. Who gets none has the price back, and is told why.
void Start(GlobalContext& context, const Game& event, bool withAlternative, Action whenStarted, Action whenFailed);
// Whether a game that was paid for on a screen that has closed still waits for its answer. False: there is none, and
// nothing is called.
bool IsStarting(GlobalContext& context, const Game& event, Action whenStarted, Action whenFailed);

}  // namespace PacketActions
