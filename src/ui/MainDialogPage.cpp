#include "ui/MainDialogPage.h"

#include "engine/template/Fields.h"
#include "engine/ui/Widgets.h"
#include "ui/MainDialog.h"

UI_TEMPLATE(MainDialogPage, pageActiveCanvasGroup)

void MainDialogPage::InitDependencies(GlobalContext& context, MainDialog& dialog) {
    globalContext = &context;
    mainDialog = &dialog;
}

void MainDialogPage::SetPageActiveState(bool active) {
    isPageActive = active;
    if (!active) return OnPageInactive();
    SetPageVisibility(true);
    OnPageActive();
}

void MainDialogPage::SetPageVisibility(bool visible) {
    pageActiveCanvasGroup->alpha = visible ? 1.f : 0.f;
}
