// The tribe's market has so many of each good in a period, and some only for tribes that have come far enough.
#pragma once

#include "offline/Answers.h"

struct MarketOrder {
    const protobuf::Str& good;
    int32_t amount = 1, stock = 0, unlockTribeLevel = 0;
};
bool CanBeBought(const MarketOrder& order, const OfflineGame& game);
// The client buys products by itself and tells so afterwards. What it could not have bought is refused before it
// counts.
void CheckPurchase(const PurchaseInGameProductAudit& purchase, const OfflineGame& game);
