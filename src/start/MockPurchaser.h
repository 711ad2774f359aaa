// The store of the offline game: everything is free and comes after a second.
#pragma once

#include "engine/core/Routine.h"
#include "shop/Purchaser.h"

class MockPurchaser final : public Purchaser {
public:
    using Purchaser::Purchaser;
    void InitializePurchasing() override {}
    bool IsInitialized() const override { return true; }
    std::optional<StorePrice> PriceOf(const std::string&) const override { return {}; }
    bool cancels = false;  // as players do who see the price once more
    void BuyProductID(const std::string& productId, const PurchaseCallbacks& callbacks,
                      const std::string& ladderMetaGameId = {}, const std::string& purchaseType = {}) override;

    // Hands over what was paid for, once: when the store has answered, or else at the next login.
    static void HandOverPaid(GlobalContext& context, const PurchaseCallbacks& callbacks);

private:
    static Routine SendConfirmation(Ref<GlobalContext> context, PurchaseCallbacks callbacks);
};
