#pragma once

#include <string_view>

#include "engine/draw/Sprite.h"
#include "schema/forward/currency.h"

class GlobalContext;
class Object;

// A currency's picture. The goods of the market have theirs in a sheet of their own.
Sprite CurrencyIcon(const GlobalContext& context, const CurrencyTemplate& currency);
// Whether it is on the element, as a picture or in a text: what it says costs or brings some.
bool ShowsCurrency(const GlobalContext& context, const Object& element, std::string_view currencyId);
