#include "shop/MiniGameShop.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "config/Products.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "model/CurrencyHelper.h"
#include "schema/config.h"
#include "schema/land_progress.h"
#include "shop/InGameProductElement.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

UI_TEMPLATE(MiniGameShop, animator, bannerTitleText, closeShopButton, shopSection, productTemplate)
UI_TRIGGERS(MiniGameShop, animator, {"ShopVisible", {}}, {"!ShopVisible", {}})

void MiniGameShop::Init(GlobalContext& context, CurrencyType soldCurrency, Action whenPurchased) {
    globalContext = &context;
    currency = soldCurrency;
    onPurchase = std::move(whenPurchased);
    closeShopButton->SetAction<&MiniGameShop::CloseShop>(this);
    closeShopButton->SetLabelText(context.localisation->GetTranslation("Standard_NoThanks"));
    bannerTitleText->SetText(context.localisation->GetTranslation("SlotMachine_BuySpins"));
    BuildProducts();
}

void MiniGameShop::BuildProducts() {
    std::vector<const InGameProduct*> products;
    const int land = globalContext->player->coreInfo->landProgress->landNumber;
    for (const InGameProduct& product : globalContext->Config().inGameProducts) {
        if (product.currencyType == currency && land >= product.firstAvailableLandNumber) products.push_back(&product);
    }
    std::stable_sort(products.begin(), products.end(), [](auto* a, auto* b) { return a->sortOrder < b->sortOrder; });
    shopSection->DestroyChildren();
    for (const InGameProduct* product : products) {
        InGameProductElement* element = productTemplate.Instantiate(shopSection.get());
        using Bought = Callback<const CurrencyAmount&, const InGameProduct&, int>;
        element->Init(*globalContext, *product,
                      {.onBuy = Bought(this, [this](const CurrencyAmount& bought, const InGameProduct& sold,
                                                    int) { OnBuy(bought, sold.spriteName.str()); }),
                       .onFailedWithNotEnoughCurrency = Action::To<&MiniGameShop::NotEnoughCurrency>(this)});
    }
}

void MiniGameShop::OpenShop() {
    if (open) return;
    open = true;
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
    MainDialog* main = globalContext->rootUI->GetMainDialog();
    if (!main) return onPurchase();
    main->RefreshCurrency(CurrencyType::Premium);
    main->AddCurrencyWithRewardAnimation(bought, onPurchase, productSprite, true, particleTarget);
}

void MiniGameShop::NotEnoughCurrency() {
    MainDialog* main = globalContext->rootUI->GetMainDialog();
    if (main) main->ShowMessage(globalContext->localisation->GetTranslation("NotEnoughCurrencyPopup_Premium"));
}
