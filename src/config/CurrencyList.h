// Amounts of several currencies: a price, a reward, the content of a chest.
#pragma once

#include "codec/Containers.h"
#include "schema/forward/currency.h"

using CurrencyList = protobuf::MessageList<CurrencyAmount>;
