// A document that can be read may still be one that nobody can play with: a server's mistake reaches everybody at once.
// Such a one is refused whole, and the one before it stays in use.
#pragma once

#include <string>

#include "schema/forward/config.h"

std::string WhyNotPlayable(const GameConfig& config);  // empty: it can be played

// Limits the numbers of things that a screen makes one by one, such as packets and pieces, so that the game goes on
// whatever the document says.
void LimitCounts(GameConfig& config);
