// What the player receives for real money.
#pragma once

#include <string>
#include <string_view>

#include "codec/Containers.h"
#include "config/CurrencyList.h"
#include "schema/forward/config.h"
#include "schema/forward/currency.h"
#include "schema/forward/player.h"

struct OfflineGame;

struct PurchaseAnswers {
    static bool IsSold(const GameConfig& config, std::string_view productId);  // a product or a bundle
    static void ListOffers(OfflineGame& game);                                 // notes them in the player's record
    // The currencies that the player receives for it. They are owed, and so is all that a purchase changes besides.
    static CurrencyList Sell(const std::string& productId, const std::string& ladderMetaGameId, OfflineGame& game);
    static CurrencyList ContentOf(const GameConfig& config, PlayerTO& player, std::string_view productId,
                                  int64_t nowMs);
};
