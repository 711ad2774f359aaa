#pragma once

#include <cstdint>

#include "schema/forward.h"

class GlobalContext;

// When this run of an event ends for the player: the server may have set another end than the schedule's, as for a
// bingo that was called often enough.
int64_t EndOfRun(const GlobalContext& context, const MetaGameTemplate& event);
