// A panel over a game's screen that sells more of the one currency the game needs, also for watching videos.
//
//     spinShop->Init(context, CurrencyType::Spins, Action::To<&SlotPage::RefreshSpins>(this));
//     spinShop->OpenShop();
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "schema/currency.h"

class GlobalContext;
class ShopSection;
class WatchAdInGameProductElement;

class MiniGameShop : public Component {
    UI_COMPONENT(MiniGameShop, Component)
public:
    Event<> onShopOpened, onShopClosed;

    void Init(GlobalContext& context, CurrencyType soldCurrency, Action whenPurchased);
    void SetParticleTarget(Object& target) { particleTarget = &target; }
    void OpenShop();
    void CloseShop();
    bool IsOpen() const { return open; }

private:
    void AddVideos();
    void AddProducts();
    void OnBuy(const CurrencyAmount& bought, const std::string& productSprite);
    void NotEnoughCurrency();

    Ref<Animator> animator;
    Ref<ShopSection> shopSection;

    Ref<GlobalContext> globalContext;
    CurrencyType currency = {};
    Action onPurchase;
    std::vector<Ref<WatchAdInGameProductElement>> watchAdElements;
    Ref<Object> particleTarget;
    bool open = false;
};
