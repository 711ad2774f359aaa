#pragma once

#include <cstdint>

#include "schema/forward/events.h"

// With so many points a bingo's card is full, and bingo can be called; 0: the event is no bingo.
int32_t PointsOfFullCard(const MetaGameTemplate& event);
