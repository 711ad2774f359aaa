// Other players of the offline game.
#pragma once

#include "schema/profiles.h"

Shared<PlayerInfoTO> CreateRandomPlayerInfo(int minimumStars, bool isFacebookPlayer);
