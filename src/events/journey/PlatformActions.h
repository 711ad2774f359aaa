// A spin of the platform game: it costs one unit of the event's currency, and the server decides how far it goes. The
// answer credits what it brings, with the screen or without.
#pragma once

#include <map>
#include <vector>

#include "engine/core/Callback.h"
#include "model/events/PlatformGame.h"
#include "ui/rewards/UnseenRewards.h"

class GlobalContext;

namespace PlatformActions {

using Game = PlatformMetaGameTemplate;

int32_t Position(GlobalContext& context, const Game& event);
bool CanStartGame(const GlobalContext& context, const Game& event);
CurrencyList RewardsOf(const GlobalContext& context, const Game& event, const MetaGameReward& reward);
int64_t Spins(const GlobalContext& context, const Game& event);  // that the player can still pay for

struct Turn {
    int32_t from = 0, to = 0;  // positions
    int32_t amount = 0;        // platforms or hits
    std::vector<int32_t> rewardPlatforms = {};
    std::map<int32_t, HeldBack> heldBack = {};  // what each of them has paid, and the dragon as kBoss
    std::map<int32_t, Promise> unseen = {};     // to be called off when it is shown
    static constexpr int32_t kBoss = -1;
    bool IsPaidAt(int32_t platform) const;
};

enum class Refusal { EventIsOver, NoSpins, NoAnswer };  // the last: it may still come

// False: the player cannot pay or has finished the game, and nothing has changed.
[[nodiscard]] bool Spin(GlobalContext& context, const Game& event, Callback<const Turn&> whenAnswered,
                        Callback<Refusal> whenRefused);
// Whether a spin from a screen that has closed still waits for its answer; then the action runs when that has come.
// False: there is none, and the action does not run.
bool IsSpinning(GlobalContext& context, const Game& event, Action whenOver);

}  // namespace PlatformActions
