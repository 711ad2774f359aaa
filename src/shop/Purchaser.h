// Sells the products of the device's store.
//
//     globalContext->purchaser().BuyProductID(product.iapId, {.onSuccessfulPurchase = ..., .whenOver = ...});
#pragma once

#include <string>

#include "engine/core/Callback.h"

class GlobalContext;

struct PurchaseCallbacks {
    Action onSuccessfulPurchase = {};  // the player has received it
    Action whenOver = {};              // in any case: the shop takes touches again
};

class Purchaser {
public:
    explicit Purchaser(GlobalContext& context) : globalContext(context) {}
    virtual ~Purchaser() = default;

    // A ladder's products name their event. The type is for those who measure: "Shop", "Offer" or an event's id.
    virtual void BuyProductID(const std::string& productId, const PurchaseCallbacks& callbacks,
                              const std::string& ladderMetaGameId = {}, const std::string& purchaseType = {});

protected:
    GlobalContext& globalContext;
};
