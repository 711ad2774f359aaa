#include "ui/MainDialog.h"

#include "app/GlobalContext.h"
#include "codec/Codec.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerCurrencyService.h"
#include "schema/config.h"
#include "ui/RootUI.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/currency/ParticleCurrencyAnimator.h"

UI_TEMPLATE(CurrencyDisplayType, currencyType, currencyDisplay)
UI_TEMPLATE(MainDialog, currencyDisplayList, shopPage, slotPage, landViewPage, mergePage, tribePage)

namespace {
constexpr const char* kCurrencyDisplayPrefix = "inventory_";
}

void MainDialog::InitDependencies(GlobalContext& context) {
    globalContext = &context;
    for (const auto& entry : currencyDisplayList) {
        entry->currencyDisplay->InitDependencies(context);
        if (const auto type = protobuf::Parse<CurrencyType>(entry->currencyType)) {
            currencyDisplays[*type] = entry->currencyDisplay;
        }
    }
    pages = {{MainDialogPageType::Shop, shopPage},
             {MainDialogPageType::SlotMachine, slotPage},
             {MainDialogPageType::Land, landViewPage},
             {MainDialogPageType::Merge, mergePage},
             {MainDialogPageType::Tribe, tribePage}};
    for (const auto& [type, page] : pages) {
        page->InitDependencies(context, *this);
        page->InitPage();
        page->SetPageVisibility(false);
    }
    SetPageImmediate(MainDialogPageType::SlotMachine);
    RefreshAllCurrencies(false);
}

MainDialogPage* MainDialog::GetPage(MainDialogPageType type) const {
    const auto found = pages.find(type);
    return found == pages.end() ? nullptr : found->second.get();
}
void MainDialog::SetPageImmediate(MainDialogPageType newPageType) {
    if (newPageType == currentPageType || !GetPage(newPageType)) return;
    if (MainDialogPage* old = GetPage(currentPageType)) {
        old->SetPageActiveState(false);
        old->SetPageVisibility(false);
    }
    currentPageType = newPageType;
    GetPage(newPageType)->SetPageActiveState(true);
}
CurrencyDisplay* MainDialog::GetCurrencyDisplay(CurrencyType type) const {
    const auto found = currencyDisplays.find(type);
    return found == currencyDisplays.end() ? nullptr : found->second.get();
}

void MainDialog::ShowBalance(CurrencyType type, CurrencyDisplay& display, bool showAnimation) {
    PlayerCoreTO& core = *globalContext->player->coreInfo;
    display.ShowCurrency(
        *globalContext->playerCurrencyService->GetCurrency(core, type),
        {.iconPrefix = kCurrencyDisplayPrefix, .showSingleAmount = true, .showAnimation = showAnimation});
}

void MainDialog::RefreshAllCurrencies(bool showAnimation) {
    for (const auto& [type, display] : currencyDisplays) ShowBalance(type, *display, showAnimation);
}

void MainDialog::RefreshCurrency(CurrencyType type) {
    globalContext->rootUI->NotifyDialogsOfCurrencyChange(type);
    if (CurrencyDisplay* display = GetCurrencyDisplay(type)) ShowBalance(type, *display, true);
}

void MainDialog::AddCurrency(CurrencyType type, int64_t amountToAdd) {
    CurrencyDisplay* display = GetCurrencyDisplay(type);
    if (!display) return;
    const auto balance =
        globalContext->playerCurrencyService->GetTotalAvailableCurrencyAmount(*globalContext->player->coreInfo, type);
    auto shown = protobuf::Make<CurrencyAmount>();
    shown->currencyTemplateId = CurrencyHelper::CurrencyTemplateId(type);
    shown->amount = std::min(display->Value() + amountToAdd, balance);
    display->ShowCurrency(*shown,
                          {.iconPrefix = kCurrencyDisplayPrefix, .showSingleAmount = true, .showAnimation = true});
}

void MainDialog::AddCurrencyShowParticles(const CurrencyAmount& currency, Object* particleSource) {
    const CurrencyTemplate* known = globalContext->Config().currencies.Find(currency.currencyTemplateId);
    if (!known || currency.amount <= 0) return;
    const CurrencyType type = known->currencyType;
    const Action arrived(this, [this, type, amount = currency.amount] { AddCurrency(type, amount); });
    CurrencyDisplay* target = GetCurrencyDisplay(type);
    if (!target) target = GetCurrencyDisplay(CurrencyType::Standard);
    const int particles = static_cast<int>(std::min<int64_t>(currency.amount + 1, MaxParticlesToDisplay));
    if (!target || !globalContext->particleCurrencyAnimator->AddCurrency(particleSource, target->Icon(), type,
                                                                         particles, arrived)) {
        arrived();
    }
}
