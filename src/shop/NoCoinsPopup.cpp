#include "shop/NoCoinsPopup.h"

#include "app/LocalisationRepository.h"
#include "config/GameConfigConstants.h"
#include "schema/config.h"
#include "shop/InGameProductElement.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

UI_TEMPLATE(NoCoinsPopup, inGameProductElement)

void NoCoinsPopup::Show(GlobalContext& context, const std::string& parentPopupId, Action whenClosed) {
    const GameConfig& config = context.Config();
    const InGameProduct* product = config.inGameProducts.Find(config.root->noCoinsPopupProductId);
    auto* popup = product ? context.rootUI->ShowPopupAsChildImmediate<NoCoinsPopup>(
                                parentPopupId, GameConfigConstants::NoCoinsPopupPath)
                          : nullptr;
    if (!popup) return whenClosed();
    popup->AddCloseAction(std::move(whenClosed));
    popup->Init(*product);
}

void NoCoinsPopup::Init(const InGameProduct& product) {
    using Bought = Callback<const CurrencyAmount&, const InGameProduct&, int>;
    const Bought bought(
        this, [this](const CurrencyAmount& amount, const InGameProduct& sold, int) { OnBought(amount, sold); });
    inGameProductElement->Init(
        *globalContext, product,
        {.onBuy = bought, .onFailedWithNotEnoughCurrency = Action::To<&NoCoinsPopup::GoToGems>(this)});
}

void NoCoinsPopup::OnBought(const CurrencyAmount& bought, const InGameProduct& product) {
    const Ref<MainDialog> main = globalContext->rootUI->GetMainDialog();
    const Shared<CurrencyAmount> shown = bought.Clone();
    const std::string sprite = product.spriteName.str();
    Close();
    if (!main) return;
    main->RefreshCurrency(CurrencyType::Premium);
    main->AddCurrencyWithRewardAnimation(*shown, {}, sprite);
}

void NoCoinsPopup::GoToGems() {
    const LocalisationRepository& texts = *globalContext->localisation;
    RootUI& rootUI = *globalContext->rootUI;
    if (MainDialog* main = rootUI.GetMainDialog()) main->GoToShop(CurrencyType::Premium);
    rootUI.ShowTopNotification(
        texts.GetFormattedTranslation("Shop_Refill", texts.GetCurrencyName(CurrencyType::Premium, 2)));
    Close();
}
