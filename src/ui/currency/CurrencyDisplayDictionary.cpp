#include "ui/currency/CurrencyDisplayDictionary.h"

#include "app/GlobalContext.h"
#include "codec/Codec.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerCurrencyService.h"
#include "ui/currency/CurrencyDisplay.h"

UI_TEMPLATE(CurrencyDisplayType, currencyType, currencyDisplay)

CurrencyType CurrencyDisplayType::Type() const {
    const auto type = protobuf::Parse<CurrencyType>(currencyType);
    if (!type) throw std::runtime_error("a screen shows an unknown currency: " + currencyType);
    return *type;
}

void CurrencyDisplayDictionary::Init(GlobalContext& context, const std::vector<Ref<CurrencyDisplayType>>& list) {
    globalContext = &context;
    for (const auto& entry : list) {
        entry->Display().InitDependencies(context);
        currencyDisplays[entry->Type()] = &entry->Display();
    }
}

CurrencyDisplay* CurrencyDisplayDictionary::GetCurrencyDisplay(CurrencyType type) const {
    const auto found = currencyDisplays.find(type);
    return found == currencyDisplays.end() ? nullptr : found->second.get();
}
void CurrencyDisplayDictionary::AddListener(const Callback<CurrencyType>& onClick) const {
    for (const auto& [type, display] : currencyDisplays) {
        display->AddListenerOnButton({display.get(), [onClick, type = type] { onClick(type); }});
    }
}

int64_t CurrencyDisplayDictionary::Balance(CurrencyType type) const {
    PlayerCoreTO& core = *globalContext->player->coreInfo;
    return globalContext->playerCurrencyService->GetCurrencyIncludingPending(core, type)->amount;
}
void CurrencyDisplayDictionary::Show(CurrencyType type, int64_t amount, bool showAnimation) const {
    CurrencyDisplay* display = GetCurrencyDisplay(type);
    if (!display) return;
    const auto shown = protobuf::Make<CurrencyAmount>(CurrencyHelper::CurrencyTemplateId(type), amount);
    display->ShowCurrency(*shown,
                          {.iconPrefix = "inventory_", .showSingleAmount = true, .showAnimation = showAnimation});
}

void CurrencyDisplayDictionary::RefreshAll(bool showAnimation) const {
    for (const auto& [type, display] : currencyDisplays) RefreshCurrency(type, showAnimation);
}
void CurrencyDisplayDictionary::RefreshCurrency(CurrencyType type, bool showAnimation) const {
    Show(type, Balance(type), showAnimation);
}
void CurrencyDisplayDictionary::AddCurrency(CurrencyType type, int64_t amountToAdd) const {
    const CurrencyDisplay* display = GetCurrencyDisplay(type);
    if (display) Show(type, std::min(display->Value() + amountToAdd, Balance(type)), true);
}
