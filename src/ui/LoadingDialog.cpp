#include "ui/LoadingDialog.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "engine/motion/Tweens.h"
#include "engine/ui/Widgets.h"

UI_TEMPLATE(LoadingDialog, loadingText)
UI_TEMPLATE(ImageLoadingDialog, childCanvas, titleObject, titleText)

namespace {
constexpr float kFadeSeconds = 0.2f;
}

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
    childCanvas->overrideSorting = true;
    Tweens::Alpha(*childCanvas->object, 0, kFadeSeconds,
                  {.whenDone = Action::To<&ImageLoadingDialog::CloseImmediate>(this)});
}
