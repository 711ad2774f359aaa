#include "shop/ShopProductElement.h"

#include "app/GlobalContext.h"
#include "config/Products.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "model/CurrencyHelper.h"
#include "schema/config.h"
#include "schema/land_progress.h"
#include "shop/Purchaser.h"
#include "shop/ShopHelper.h"
#include "ui/UIService.h"

UI_TEMPLATE(ShopProductElement, productImage, amountText, costText, buyButton, banner, outstandingFrame,
            outstandingShine)

void ShopProductElement::Init(GlobalContext& context, const IAPProduct& soldProduct,
                              Callback<const IAPProduct&> whenBought) {
    globalContext = &context;
    product = soldProduct.Clone();
    onBuy = std::move(whenBought);
    context.uiService->SetSpriteImage("Shop", product->spriteName, *productImage);
    if (banner) banner.get()->SetActive(product->showBestDealBanner);
    for (const auto& look : {outstandingFrame, outstandingShine}) {
        if (look) look.get()->SetActive(product->useOutStandingFrame);
    }
    const int land = context.LandNumber();
    amountText->SetText(CurrencyHelper::FormatCurrencyAmount(product->GetRewardAmount(land, context.Config())));
    ShowPrice();
    context.purchaser().onOpened.Add<&ShopProductElement::ShowPrice>(this);
    buyButton->SetAction<&ShopProductElement::BuyItem>(this);
}

void ShopProductElement::ShowPrice() {
    costText->SetText(ShopHelper::PriceOf(*globalContext, product->iapId.str()));
}

void ShopProductElement::BuyItem() {
    ShopHelper::BuyForMoney(*globalContext, product->iapId.str(), "Shop", {this, [this] { onBuy(*product); }});
}
