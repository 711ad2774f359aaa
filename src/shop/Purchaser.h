// Sells what costs real money: the device's store takes the payment, the game server checks the receipt and says what
// the player receives, and only then is the purchase confirmed to the store. One that got stuck on the way is
// asked about again by itself, and comes once more when the store opens the next time.
//
//     globalContext->purchaser().BuyProductID(product.iapId, {.onSuccessfulPurchase = ..., .whenOver = ...});
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>

#include "config/CurrencyList.h"
#include "engine/core/Callback.h"
#include "engine/core/Routine.h"
#include "schema/forward/config.h"
#include "schema/forward/shop_requests.h"
#include "services/OutsideServices.h"

class BackEndServiceCommand;
class GlobalContext;
class LoadingScreen;

struct PurchaseCallbacks {
    Action onSuccessfulPurchase = {};  // the player has received it
    Action whenOver = {};              // in any case: the shop takes touches again
};

class Purchaser : public Tracked, public RoutineOwner {
public:
    explicit Purchaser(GlobalContext& context) : globalContext(context) {}

    // Tells the store what is sold. When that fails, or another configuration has come, the next call tries again.
    virtual void InitializePurchasing();
    virtual bool IsInitialized() const { return openedFor; }
    Event<> onOpened;  // from now on it knows its prices
    // For what makes no sense without the store: waits a little, below a loading screen, if it is still opening.
    static Routine WaitForPurchasingInit(Ref<GlobalContext> context);

    // As the store writes it for this player; none: the configured one holds.
    virtual std::optional<StorePrice> PriceOf(const std::string& productId) const;

    // A ladder's products name their event. The type is for those who measure: "Shop", "Offer" or an event's id.
    virtual void BuyProductID(const std::string& productId, const PurchaseCallbacks& callbacks,
                              const std::string& ladderMetaGameId = {}, const std::string& purchaseType = {});

protected:
    // Shown by the screen that has sold it, or without one as soon as the player is free.
    static void HandOver(GlobalContext& context, const std::string& productId, const CurrencyList& gained,
                         const Action& show);

    GlobalContext& globalContext;

private:
    struct Running {  // what the player waits for
        std::string productId;
        PurchaseCallbacks callbacks;
        std::string ladderMetaGameId, purchaseType;
        bool wasRetried = false;
        bool isAwaited = true;  // else the player was told that it arrives by itself
    };

    struct Paid {  // the server has yet to say what it brings
        Purchase purchase;
        Running bought;
        std::weak_ptr<BackEndServiceCommand> asked;
    };

    Store& TheStore() const;
    void AskAgain(const Paid& paid);
    void OnOpened(const GameConfig* soldBy);
    void OnPurchase(const Purchase& purchase);
    void OnPurchaseFailed(const Purchase& purchase);
    void Verify(const Purchase& purchase, bool isAwaited = true);
    const Paid* FindUnconfirmed(const std::string& productId) const;  // the first; null: there is none
    Running WhatIsBought(const std::string& productId) const;
    Routine AskUntilConfirmed();
    void TellWithout(const Running& bought, const char* textKey);  // says that the purchase has not come
    void OnVerified(const Purchase& purchase, const Running& bought, const ReqProcessInAppPurchase& request,
                    const RespProcessInAppPurchase& response);
    void Credit(const Running& bought, const ReqProcessInAppPurchase& request,
                const RespProcessInAppPurchase& response);
    void CloseTransition();
    void ShowMessage(const std::string& text);
    Routine EndTransitionLater(int purchaseNumber);

    Running running;
    std::shared_ptr<LoadingScreen> loading;
    std::map<std::pair<std::string, std::string>, Paid> unconfirmed;  // by product and receipt
    RoutineHandle askingAgain, opening;  // the latter for as long as the store may still answer
    int number = 0;                      // of the running purchase
    bool isInTransition = false;
    const GameConfig* openedFor = nullptr;  // what the store has been told is sold; null: it is not open
};
