// Gifts that other players have sent and this one has yet to accept, by the notification that told of them.
#pragma once

#include <map>
#include <string>

#include "schema/currency.h"

struct SentGifts {
    std::map<std::string, protobuf::MessageList<CurrencyAmount>> byNotification;
};
