#include "ui/currency/CurrencyRewardsPopup.h"

#include "engine/ui/Button.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/widgets/lists/ScrollItemManager.h"

UI_TEMPLATE(CurrencyRewardsPopup, currencyDisplays, collectButton)

void CurrencyRewardsPopup::OnCreated() {
    collectButton->SetAction<&CurrencyRewardsPopup::Close>(this);
}

void CurrencyRewardsPopup::ShowRewards(const CurrencyList& rewards) {
    ScrollItemManager<CurrencyDisplay>(currencyDisplays).GetScrollItems(static_cast<int>(rewards.size()));
    for (size_t i = 0; i < rewards.size(); ++i) {
        currencyDisplays[i]->InitDependencies(*globalContext);
        currencyDisplays[i]->ShowCurrency(rewards[i], {.showSingleAmount = true, .showAnimation = true});
    }
}
