#include "ui/LoadingDialog.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "engine/motion/Tweens.h"
#include "engine/ui/Widgets.h"
#include "ui/effects/Faders.h"

UI_TEMPLATE(LoadingDialog, picture, loadingText)
UI_TEMPLATE(ImageLoadingDialog, childCanvas, fader, titleObject, titleText)

void LoadingDialog::InitDependencies(GlobalContext& context) {
    if (loadingText) loadingText.get()->SetText(context.localisation->GetTranslation("Standard_Loading"));
}

// Its picture goes out slowly, above what opens now: between two dark screens the one below would flash.
void LoadingDialog::Leave() {
    if (object->IsDestroyed()) return;
    const Ref left = picture.get();
    left->object->SetParent(*object->Parent()->Parent());
    Tweens::Alpha(*left->object, 0, .2f,
                  {.ease = Ease::In, .whenDone = {left.get(), [left] { left->object->Destroy(); }}});
    object->Destroy();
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
