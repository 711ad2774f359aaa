// Prizes that the player has while a screen is still about to show them. It calls the promise off when it does; left
// before, the prizes are shown on the main screen, and those of a game that was killed at the next login:
//
//     const Promise unseen = ShowUnlessSeen(context, {.currencies = won, .heldBack = {balances, won}});
//     co_await Wait{kCheerSeconds};
//     unseen.CallOff();
#pragma once

#include "app/GlobalContext.h"
#include "engine/core/Assured.h"
#include "ui/rewards/ShowRewards.h"

Promise ShowUnlessSeen(GlobalContext& context, Rewards rewards);

// Those that come with no screen are held back and wait for a free moment, after words that say what they are for.
void ShowWhenFree(GlobalContext& context, Rewards rewards, const std::string& words);
