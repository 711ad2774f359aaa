#include "shop/InGameProductPurchasePopup.h"

#include "app/LocalisationRepository.h"
#include "engine/ui/Widgets.h"
#include "schema/currency_types.h"
#include "shop/InGameProductElement.h"
#include "shop/NoGemsPopup.h"
#include "ui/MainDialog.h"
#include "ui/PopUpDialog.h"
#include "ui/RootUI.h"
#include "ui/rewards/ShowRewards.h"

UI_TEMPLATE(InGameProductPurchasePopup, inGameProductElement, descriptionText)

void InGameProductPurchasePopup::Init(const InGameProduct& product, Callback<bool> onClose) {
    AddCloseAction({this, [this, onClose] { onClose(triedToPurchase); }});
    using Bought = Callback<const CurrencyAmount&, const InGameProduct&, int>;
    inGameProductElement->Init(
        *globalContext, product,
        {.onBuy = Bought::To<&InGameProductPurchasePopup::OnBought>(this),
         .onFailedWithNotEnoughCurrency = Action::To<&InGameProductPurchasePopup::GoToGems>(this)});
    if (Text* text = descriptionText.get()) text->SetText(GetDescription());
}

void InGameProductPurchasePopup::OnBought(const CurrencyAmount& bought, const InGameProduct& product, int) {
    GlobalContext& context = *globalContext;  // closing may destroy this popup
    const Shared<CurrencyAmount> shown = bought.Clone();
    const std::string sprite = product.spriteName.str();
    triedToPurchase = true;
    Close();
    ShowPurchase(context, *shown, sprite);
}

void InGameProductPurchasePopup::GoToGems() {
    const LocalisationRepository& texts = *globalContext->localisation;
    RootUI& rootUI = *globalContext->rootUI;
    const bool isShopInSight = rootUI.IsTopDialog("MainDialog", rootUI.GetDialog(PopUpDialog::PopupDialogID));
    if (!isShopInSight) return NoGemsPopup::Offer(*globalContext, {});
    triedToPurchase = true;
    if (MainDialog* main = rootUI.GetMainDialog()) main->GoToShop(CurrencyType::Premium);
    rootUI.ShowTopNotification(
        texts.GetFormattedTranslation("Shop_Refill", texts.GetCurrencyName(CurrencyType::Premium, 2)));
    Close();
}
