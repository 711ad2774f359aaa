// What a reward key is worth on a land and those after it.
#pragma once

#include "codec/Descriptor.h"
#include "schema/forward/rewards.h"

namespace tallowbay::gameconfig {

class RewardMatrix : public protobuf::Message {
public:
    const Shared<CurrencyAmount>& GetCurrencyAmount() const;  // made once: all who ask share it and must not change it

#include "schema/RewardMatrix.fields.inc"

private:
    mutable Shared<CurrencyAmount> currencyAmount;
};

}  // namespace tallowbay::gameconfig
