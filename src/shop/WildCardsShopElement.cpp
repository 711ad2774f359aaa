#include "shop/WildCardsShopElement.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerHelper.h"
#include "schema/config.h"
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
    return globalContext->localisation->GetCurrencyName(CurrencyHelper::CurrencyOf(*inGameProduct), 1);
}

void WildCardsShopElement::BuyItem(int amount) {
    if (!globalContext->playerCurrencyService->HasEnoughCurrency(
            *globalContext->player->coreInfo, inGameProduct->cost->currencyTemplateId, inGameProduct->cost->amount)) {
        return handlers.onFailedWithNotEnoughCurrency();
    }
    const Action buy(this, [this, amount] { InGameProductElement::BuyItem(amount); });
    globalContext->rootUI->Open<WildcardPurchasePopup>(*inGameProduct, buy, handlers.onFailedWithNotEnoughCurrency);
}
