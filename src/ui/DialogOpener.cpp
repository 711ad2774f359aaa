#include "ui/DialogOpener.h"

#include "app/GlobalContext.h"
#include "engine/ui/Button.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

UI_TEMPLATE(DialogOpener, button)

void DialogOpener::InitDependencies(GlobalContext& context) {
    if (globalContext) return;  // its page has done it
    globalContext = &context;
    InitDialogOpener();
}

void DialogOpener::InitDialogOpener(Action whatToOpen) {
    openDialog = std::move(whatToOpen);
    mainDialog = globalContext->rootUI->GetMainDialog();
    button.get()->SetAction<&DialogOpener::OnClicked>(this);
}

// Does nothing while the main screen moves to another page, or its page is in the middle of something.
void DialogOpener::OnClicked() {
    if (!mainDialog || mainDialog->isChangingPage()) return;
    const MainDialogPage* page = mainDialog->GetPage(mainDialog->CurrentPageType());
    if (page && page->CanChangePage()) openDialog();
}
