// A price within a text, which has the icon's place {0} and the amount's {1}, or on a button.
#pragma once

#include "app/TextArgument.h"
#include "schema/forward/currency.h"

class GlobalContext;

namespace PriceText {
Markup Icon(const GlobalContext& context, const CurrencyAmount& price);
Markup Amount(const GlobalContext& context, const CurrencyAmount& price);
std::string OnButton(const GlobalContext& context, const CurrencyAmount& price);
}  // namespace PriceText
