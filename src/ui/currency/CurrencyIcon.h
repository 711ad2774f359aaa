#pragma once

#include "engine/draw/Sprite.h"
#include "schema/forward/currency.h"

class GlobalContext;
class Object;

// A currency's picture. The goods of the market have theirs in a sheet of their own.
Sprite CurrencyIcon(const GlobalContext& context, const CurrencyTemplate& currency);
// Whether gems or money are on the element, as a picture or in a text: what it says costs or brings some.
bool ShowsPrice(const GlobalContext& context, const Object& element);
