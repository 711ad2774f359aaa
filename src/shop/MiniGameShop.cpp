#include "shop/MiniGameShop.h"

#include "app/GlobalContext.h"
#include "config/Products.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Widgets.h"
#include "model/PlayerService.h"
#include "schema/ads.h"
#include "schema/config.h"
#include "shop/InGameProductElement.h"
#include "shop/NoGemsPopup.h"
#include "shop/ShopHelper.h"
#include "shop/ShopSection.h"
#include "shop/WatchAdInGameProductElement.h"
#include "ui/rewards/ShowRewards.h"

UI_TEMPLATE(MiniGameShop, animator, shopSection)
UI_CALLS(MiniGameShop, CloseShop)
UI_TRIGGERS(MiniGameShop, animator, {"ShopVisible", {}}, {"!ShopVisible", {}})

void MiniGameShop::Init(GlobalContext& context, CurrencyType soldCurrency, Action whenPurchased) {
    globalContext = &context;
    currency = soldCurrency;
    onPurchase = std::move(whenPurchased);
}

void MiniGameShop::AddVideos() {
    watchAdElements.clear();
    const GameConfig& config = globalContext->Config();
    const bool isPayer = PlayerService::IsPayUser(*globalContext->player, config, true);
    using Watched = WatchAdInGameProductElement::Watched;
    const Watched watched(this, [this](const CurrencyAmount& earned, const AdsWatchingProduct& product) {
        OnBuy(earned, product.spriteName.str());
    });
    for (const AdsWatchingProduct& product : config.adsWatchingProducts) {
        if (product.currencyType != currency || (isPayer && product.disableForPaidUser)) continue;
        watchAdElements.emplace_back(&shopSection->AddVideo());
        watchAdElements.back()->Init(*globalContext, product, watched);
    }
}

void MiniGameShop::AddProducts() {
    for (const InGameProduct* product : ShopHelper::ProductsOnSale(*globalContext)) {
        if (product->currencyType != currency) continue;
        InGameProductElement& element = shopSection->AddProduct();
        using Bought = Callback<const CurrencyAmount&, const InGameProduct&, int>;
        element.Init(*globalContext, *product,
                     {.onBuy = Bought(this, [this](const CurrencyAmount& bought, const InGameProduct& sold,
                                                   int) { OnBuy(bought, sold.spriteName.str()); }),
                      .onFailedWithNotEnoughCurrency = Action::To<&MiniGameShop::NotEnoughCurrency>(this)});
    }
}

void MiniGameShop::OpenShop() {
    if (open) return;
    open = true;
    shopSection->Clear();  // the player has come to other lands since, or paid for something
    AddVideos();
    AddProducts();
    shopSection->ArrangeIfNeeded();
    animator->SetBool("ShopVisible", true);
    onShopOpened();
}
void MiniGameShop::CloseShop() {
    if (!open) return;
    open = false;
    animator->SetBool("ShopVisible", false);
    onShopClosed();
}

// The game goes on when what was bought has arrived on its counter.
void MiniGameShop::OnBuy(const CurrencyAmount& bought, const std::string& productSprite) {
    CloseShop();
    ShowPurchase(*globalContext, bought, productSprite, onPurchase, particleTarget);
}

void MiniGameShop::NotEnoughCurrency() {
    NoGemsPopup::Show(*globalContext);
}
