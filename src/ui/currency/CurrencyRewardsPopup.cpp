#include "ui/currency/CurrencyRewardsPopup.h"

#include "engine/ui/Button.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/currency/CurrencyDisplay.h"

UI_TEMPLATE(CurrencyRewardsPopup, currencyDisplays, collectButton)

void CurrencyRewardsPopup::OnCreated() {
    collectButton->SetAction<&CurrencyRewardsPopup::Close>(this);
}

void CurrencyRewardsPopup::ShowRewards(const CurrencyList& rewards) {
    rewardCurrencies = rewards;
    currencyDisplayManager = ScrollItemManager<CurrencyDisplay>(currencyDisplays);
    currencyDisplayManager.GetScrollItems(static_cast<int>(rewards.size()));
    for (size_t i = 0; i < rewards.size(); ++i) {
        currencyDisplays[i]->InitDependencies(*globalContext);
        currencyDisplays[i]->ShowCurrency(rewards[i], {.showSingleAmount = true, .showAnimation = true});
    }
}

void CurrencyRewardsPopup::Close() {
    collectButton->SetInteractable(false);
    const CurrencyList collected = std::exchange(rewardCurrencies, {});
    UIPopup::Close();
    MainDialog* main = globalContext->rootUI->GetMainDialog();
    for (size_t i = 0; main && i < collected.size(); ++i) {
        main->AddCurrencyShowParticles(collected[i], &currencyDisplays[i]->Icon());
    }
}
