// The id of a currency, and amounts as players read them, in their language.
#pragma once

#include <string>

#include "schema/currency.h"

namespace CurrencyHelper {
std::string CurrencyTemplateId(CurrencyType type);  // a currency's id is the name of its kind, but for three
// What a product of the shop gives: the currency that it names, or else that of its kind.
template <class Product>
protobuf::Str CurrencyOf(const Product& product) {
    return product.name.empty() ? protobuf::Str(CurrencyTemplateId(product.currencyType)) : product.name;
}
std::string FormatCurrencyAmount(int64_t amount);  // from ten million on shortened: 12.3M
std::string FormatCurrencyAmountLongForm(int64_t amount);
}  // namespace CurrencyHelper
