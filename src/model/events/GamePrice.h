#pragma once

#include "schema/currency.h"

// What the next game of an event costs: a ticket, or what replaces it.
struct GamePrice {
    Shared<CurrencyAmount> amount;
    bool isTicket = true;
};
