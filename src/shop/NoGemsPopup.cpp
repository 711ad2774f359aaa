#include "shop/NoGemsPopup.h"

#include "config/Products.h"
#include "model/CurrencyHelper.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "shop/ShopProductElement.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/rewards/ShowRewards.h"

UI_TEMPLATE(NoGemsPopup, shopProductElement)

void NoGemsPopup::Show(GlobalContext& context, Callback<bool> onClosed) {
    const bool isShopInSight = context.rootUI->IsMainDialogTop() && !context.rootUI->IsPopupOpen();
    Offer(context, {&context, [&context, onClosed, isShopInSight](bool hasBought) {
                        MainDialog* main = context.rootUI->GetMainDialog();
                        if (!hasBought && main && isShopInSight) main->GoToShop(CurrencyType::Premium);
                        onClosed(hasBought);
                    }});
}
void NoGemsPopup::Offer(GlobalContext& context, Callback<bool> onClosed) {
    const IAPProduct* product = context.Config().GetIAPProductById(context.Config().root->noPremiumPopupProductId);
    if (!product) return onClosed(false);
    context.rootUI->OpenAbove<NoGemsPopup>(*product, std::move(onClosed));
}

void NoGemsPopup::Init(const IAPProduct& product, Callback<bool> onClosed) {
    AddCloseAction({this, [this, onClosed] {
                        if (hasBought) globalContext->rootUI->NotifyDialogsOfCurrencyChange(CurrencyType::Premium);
                        onClosed(hasBought);
                    }});
    shopProductElement->Init(*globalContext, product, Callback<const IAPProduct&>::To<&NoGemsPopup::OnBought>(this));
}

void NoGemsPopup::OnBought(const IAPProduct& product) {
    hasBought = true;
    GlobalContext& context = *globalContext;
    const int land = context.LandNumber();
    const auto gems = protobuf::Make<CurrencyAmount>(CurrencyHelper::CurrencyOf(product),
                                                     product.GetRewardAmount(land, context.Config()));
    ShowPurchase(context, *gems, product.spriteName.str());  // first: closing refreshes the balances below
    Close();
}
