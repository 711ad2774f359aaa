// An amount of one currency: a price, a reward, a balance.
#pragma once

#include <string>

#include "codec/Descriptor.h"
#include "schema/forward/currency.h"

namespace common::gameconfig {

class CurrencyAmount : public protobuf::Message {
public:
    CurrencyAmount() = default;
    CurrencyAmount(protobuf::Str currencyTemplateId, int64_t amount)
        : currencyTemplateId(std::move(currencyTemplateId)), amount(amount) {}
    std::string ToString() const { return currencyTemplateId + " " + std::to_string(amount); }

#include "schema/CurrencyAmount.fields.inc"
};

}  // namespace common::gameconfig
