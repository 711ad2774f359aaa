#include "shop/WildCardsShopElement.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "config/GameConfigConstants.h"
#include "engine/ui/Button.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerHelper.h"
#include "schema/config.h"
#include "schema/rewards.h"
#include "shop/WildcardPurchasePopup.h"
#include "ui/RootUI.h"

UI_TEMPLATE(WildCardsShopElement)

void WildCardsShopElement::Init(GlobalContext& context, const InGameProduct& product, Handlers whenDone) {
    InGameProductElement::Init(context, product, std::move(whenDone));
    if (PlayerHelper::IsCollectionsUnlocked(*context.player->coreInfo, context.Config())) return;
    const int unlockLevel = context.Config().root->newPlayerConfig->levelThatChestsAndCardsUnlock;
    if (banner) banner.get()->SetActive(false);
    ShowLocked(context.localisation->GetFormattedTranslation("Standard_UnlockLevel", unlockLevel));
}

std::string WildCardsShopElement::GetDescText() const {
    return globalContext->localisation->GetCurrencyName(inGameProduct->name.str(), 1);
}

void WildCardsShopElement::BuyItem(int amount) {
    if (!globalContext->playerCurrencyService->HasEnoughCurrency(
            *globalContext->player->coreInfo, inGameProduct->cost->currencyTemplateId, inGameProduct->cost->amount)) {
        return handlers.onFailedWithNotEnoughCurrency();
    }
    buyButton->SetInteractable(false);
    const auto ask = [this, amount](WildcardPurchasePopup* popup) {
        popup->AddCloseAction({this, [this] { buyButton->SetInteractable(true); }});
        popup->Init(*inGameProduct, {this, [this, amount] { InGameProductElement::BuyItem(amount); }},
                    handlers.onFailedWithNotEnoughCurrency);
    };
    globalContext->rootUI->ShowPopup<WildcardPurchasePopup>(GameConfigConstants::WildcardPurchasePopupPath,
                                                            {this, ask});
}
