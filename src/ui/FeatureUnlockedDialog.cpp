#include "ui/FeatureUnlockedDialog.h"

#include "app/GlobalContext.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "ui/FeatureDialogOpener.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/effects/SpecialIcon.h"
#include "ui/main/MainMenu.h"

UI_TEMPLATE(FeatureUnlockedDialog, iconAnimator, openAudioClip, iconMoveAudioClip)
UI_TRIGGERS(FeatureUnlockedDialog, animator, {"HideWithBG", {}})

FeatureDialogOpener* FeatureUnlockedDialog::VisibleOpener() const {
    FeatureDialogOpener* opener = NewButton();
    const MainDialogPage* page = opener ? opener->object->GetInParents<MainDialogPage>() : nullptr;
    return page && page == globalContext->rootUI->GetMainDialog()->GetCurrentPage() ? opener : nullptr;
}

void FeatureUnlockedDialog::OnInit() {
    Sounds::Play(openAudioClip);
    if (FeatureDialogOpener* opener = VisibleOpener()) opener->Hide();
}

Object* FeatureUnlockedDialog::FeatureButton() const {
    if (FeatureDialogOpener* opener = VisibleOpener()) {
        opener->Refresh();
        return opener->object;
    }
    const MainDialog* main = globalContext->rootUI->GetMainDialog();
    return main ? main->mainMenu().OpenMenuButton().object : nullptr;
}

void FeatureUnlockedDialog::Close() {
    Object* button = FeatureButton();
    if (!button) return CloseImmediate();
    closing = true;
    SetCloseButtonInteractable(false);
    animator->SetTrigger("HideWithBG");
    iconAnimator->object->SetParent(*object, KeepPlace::World);  // the clip hides what was around the icon
    Sounds::Play(iconMoveAudioClip);
    iconAnimator->Disappear(button, Action::To<&FeatureUnlockedDialog::End>(this));
}
void FeatureUnlockedDialog::End() {
    OnIconArrived();
    CloseImmediate();
}
