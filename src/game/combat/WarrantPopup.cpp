#include "game/combat/WarrantPopup.h"

#include "app/LocalisationRepository.h"
#include "engine/ui/Button.h"
#include "game/combat/AttackRaidService.h"
#include "game/combat/FightActions.h"
#include "model/CurrencyHelper.h"
#include "schema/combat.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/model_types.h"
#include "schema/profiles.h"
#include "schema/shop.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/currency/CurrencyDisplay.h"

UI_TEMPLATE(WarrantPopup, howLongText, currencyDisplay, useButton)

void WarrantPopup::Init(const EventInfo& newsEntry, Action whenLeft) {
    eventInfo = newsEntry.Clone();
    closeNews = std::move(whenLeft);
    const int64_t hours = globalContext->Config().root->attackConfig->revengeEventLifetimeHours;
    howLongText->SetText(Translate("Warrant_Text1", hours));
    const int64_t owned = RevengeActions::OwnedWarrants(*globalContext);
    const CurrencyAmount warrants(CurrencyHelper::CurrencyTemplateId(CurrencyType::RevengeWarrant), owned);
    currencyDisplay->InitDependencies(*globalContext);
    currencyDisplay->ShowCurrency(warrants, {.showSingleAmount = true});
    useButton->SetInteractable(owned > 0);
    useButton->SetAction<&WarrantPopup::OnUseClicked>(this);
    if (owned == 0) useButton->onDisabledClick.Set(Action::To<&WarrantPopup::GoToShop>(this));
}

void WarrantPopup::GoToShop() {
    const auto& products = globalContext->Config().inGameProducts;
    const auto warrant = std::ranges::find(products, CurrencyType::RevengeWarrant,
                                           [](const InGameProduct& p) { return p.currencyType; });
    const int32_t land = warrant == products.end() ? 0 : warrant->firstAvailableLandNumber;
    if (globalContext->LandNumber() < land) return globalContext->rootUI->Say(Translate("Warrant_ShopLocked", land));
    MainDialog* main = globalContext->rootUI->GetMainDialog();
    if (!main) return;
    closeNews();
    Close();
    main->GoToShop(CurrencyType::RevengeWarrant);
}

void WarrantPopup::OnUseClicked() {
    constexpr double kUntilTheAttack = 1;
    if (!RevengeActions::CanBeRevenged(*eventInfo, *globalContext)) {  // its time runs out while this is open
        closeNews();
        Close();
        return globalContext->rootUI->Say(Translate("Warrant_TooLate"));
    }
    if (!globalContext->attackRaidService->ResumeWaiting()) {  // a fight that still waits comes first
        if (!RevengeActions::UseWarrant(*globalContext, *eventInfo)) return;
        AttackRaidService::NoteBet(1);
        globalContext->attackRaidService->FightWhenFree(GameState::Attack, 1, kUntilTheAttack);
    }
    closeNews();
    Close();
}
