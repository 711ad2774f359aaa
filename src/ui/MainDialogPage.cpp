#include "ui/MainDialogPage.h"

#include "codec/Codec.h"
#include "engine/scene/Scene.h"
#include "engine/template/Fields.h"
#include "engine/ui/Widgets.h"
#include "ui/MainDialog.h"

UI_TEMPLATE(MainDialogPage, pageActiveCanvasGroup, objectOverNavigationBarButton, currencyTypesToShow)

bool ParseValue(ShownCurrencies& value, std::string_view text) {
    value.types.clear();
    while (!text.empty()) {
        const size_t end = std::min(text.find(','), text.size());
        const auto type = protobuf::Parse<CurrencyType>(text.substr(0, end));
        if (!type) return false;
        value.types.push_back(*type);
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return true;
}

void MainDialogPage::InitDependencies(GlobalContext& context, MainDialog& dialog) {
    globalContext = &context;
    mainDialog = &dialog;
}

void MainDialogPage::SetPageActiveState(bool active) {
    isPageActive = active;
    pageActiveCanvasGroup->catchesTouches = active;
    if (!active) return RunGuarded("OnPageInactive", this, [this] { OnPageInactive(); });
    SetPageVisibility(true);
    RunGuarded("OnPageActive", this, [this] { OnPageActive(); });
    RunGuarded("onPageActivated", this, [this] { onPageActivated(); });
}

// Pages that slide past, or out, take no taps: what a tap begins there would go on unseen.
void MainDialogPage::SetPageVisibility(bool visible) {
    pageActiveCanvasGroup->SetVisible(visible);
    pageActiveCanvasGroup->catchesTouches = visible && isPageActive;
}
