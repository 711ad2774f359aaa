#include "shop/ItemShopElement.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "engine/ui/Button.h"
#include "schema/currency.h"
#include "schema/currency_types.h"
#include "shop/ShopHelper.h"
#include "ui/widgets/displays/TextBubble.h"

UI_TEMPLATE(ItemShopElement, infoButton, textBubble)

void ItemShopElement::Init(GlobalContext& context, const InGameProduct& product, Handlers whenDone) {
    InGameProductElement::Init(context, product, std::move(whenDone));
    const bool isPeaceShield = product.currencyType == CurrencyType::PeaceShield;
    const std::string id = ShopHelper::RewardOf(context, product)->currencyTemplateId.str();
    textBubble->SetText(isPeaceShield ? context.localisation->GetTranslation("PeaceShieldShop_Info")
                                      : context.localisation->GetBackpackCurrencyInfo(id));
    infoButton->SetAction<&TextBubble::ToggleTextBubble>(textBubble.get());
}
