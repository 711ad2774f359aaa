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
        Refresh(entry->Type());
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

void CurrencyDisplayDictionary::Refresh(CurrencyType type) const {
    CurrencyDisplay* display = GetCurrencyDisplay(type);
    if (!display) return;
    const std::string id = CurrencyHelper::CurrencyTemplateId(type);
    const int64_t shown = globalContext->playerCurrencyService->GetShownAmount(*globalContext->player->coreInfo, id);
    display->ShowCurrency(*protobuf::Make<CurrencyAmount>(id, shown),
                          {.iconPrefix = "inventory_", .showSingleAmount = true, .showAnimation = true});
}
