#include "ui/LoadingDialog.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "engine/ui/Widgets.h"
#include "ui/effects/Faders.h"

UI_TEMPLATE(LoadingDialog, loadingText)
UI_TEMPLATE(ImageLoadingDialog, childCanvas, fader, titleObject, titleText)

void LoadingDialog::InitDependencies(GlobalContext& context) {
    if (loadingText) loadingText.get()->SetText(context.localisation->GetTranslation("Standard_Loading"));
}

void ImageLoadingDialog::InitDependencies(GlobalContext& context) {
    LoadingDialog::InitDependencies(context);
    childCanvas->overrideSorting = false;
    titleObject->SetActive(false);
}

void ImageLoadingDialog::SetTitle(const std::string& title) {
    titleObject->SetActive(!title.empty());
    titleText->SetText(title);
}

void ImageLoadingDialog::Close() {
    closing = true;
    childCanvas->overrideSorting = true;
    fader->SetVisible(false, Action::To<&ImageLoadingDialog::CloseImmediate>(this));
}
