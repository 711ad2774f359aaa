#pragma once

#include "engine/draw/Sprite.h"
#include "schema/forward/currency.h"

class GlobalContext;

// A currency's picture. The goods of the market have theirs in a sheet of their own.
Sprite CurrencyIcon(const GlobalContext& context, const CurrencyTemplate& currency);
