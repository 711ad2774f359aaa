#include "../Checks.h"

CONFIG_CHECK(Currencies) {
    for (const CurrencyTemplate& currency : config.currencies) {
        Need(!currency.iconName.empty(), currency.id, "has no iconName");
    }
    for (const CurrencyAmount& amount : config.root->newPlayerConfig->initialCurrencies) {
        NeedCurrency("initialCurrencies", amount.currencyTemplateId);
    }
}
