// For prizes that are credited before their screen has shown them. The screen calls the promise off when it shows them.
// When it is left before, the main screen shows them; when the game is killed, the next login does:
//
//     const Promise unseen = ShowUnlessSeen(context, {.currencies = won, .heldBack = {balances, won}});
//     co_await Wait{kCheerSeconds};
//     unseen.CallOff();
#pragma once

#include "app/GlobalContext.h"
#include "engine/core/Assured.h"
#include "ui/rewards/ShowRewards.h"

Promise ShowUnlessSeen(GlobalContext& context, Rewards rewards);

// For prizes without a screen: they are held back until a free moment, and `words` say first what they are for.
void ShowWhenFree(GlobalContext& context, Rewards rewards, const std::string& words);
