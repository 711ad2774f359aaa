// A chain of items that was added to the game stands, with its generator, on a new player's board. Who plays already
// gets that generator in a crate, as soon as they have the stars for which the new board uncovers it: the guests ask
// everybody for the new items.
#pragma once

#include "offline/Answers.h"

// With each login; what the player has, wherever it is, does not come again.
void BringNewGenerators(OfflineGame& game);
