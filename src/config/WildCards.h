// Which wild card turns into a card that the player lacks.
#pragma once

#include "schema/currency.h"
#include "schema/forward/config.h"

const CurrencyTemplate* WildCardFor(const CurrencyTemplate& card, const GameConfig& config);  // null: none fits
