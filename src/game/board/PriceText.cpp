#include "game/board/PriceText.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/TextFormatSettings.h"
#include "model/CurrencyHelper.h"
#include "schema/config.h"

Markup PriceText::Icon(const GlobalContext& context, const CurrencyAmount& price) {
    const CurrencyTemplate* currency = context.Config().GetCurrencyById(price.currencyTemplateId);
    return {currency ? currency->iconName.str() : std::string()};
}
Markup PriceText::Amount(const GlobalContext& context, const CurrencyAmount& price) {
    const std::string amount = CurrencyHelper::FormatCurrencyAmount(price.amount);
    const CurrencyTemplate* currency = context.Config().GetCurrencyById(price.currencyTemplateId);
    return {currency ? TextFormatSettings::ApplyMaterialToTextForCurrency(amount, currency->currencyType) : amount};
}
std::string PriceText::OnButton(const GlobalContext& context, const CurrencyAmount& price) {
    return context.localisation->GetFormattedTranslation("Inventory_BuySlotFormat", Icon(context, price),
                                                         Amount(context, price));
}
