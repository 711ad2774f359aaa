#include "devtools/Samples.h"

#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"

UI_TEMPLATE(SamplePopup, title)

UI_TEMPLATE(SampleScreen, animator, confirmButton)
UI_CALLS(SampleScreen, OnConfirmed)
UI_TRIGGERS(SampleScreen, animator, {"Confirm", {"OnConfirmed"}})

void SampleScreen::OnCreated() {
    confirmButton->SetAction<&SampleScreen::OnConfirmClicked>(this);
}

void SampleScreen::OnConfirmClicked() {
    confirmButton->SetInteractable(false);
    animator->SetTrigger("Confirm");
}

void SampleScreen::OnConfirmed() {
    object->Destroy();
}
