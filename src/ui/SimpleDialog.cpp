#include "ui/SimpleDialog.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "engine/device/Device.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"

UI_TEMPLATE(SimpleDialog, animator, closeButton, titleText, dialogText)
UI_TRIGGERS(SimpleDialog, animator, {"Close", {"CloseImmediate"}})

namespace {
constexpr double kDeafSeconds = 0.5;  // a tap that was meant for what was there before does not close it
}

void SimpleDialog::OnCreated() {
    dialogOpenTime = Time::Seconds();
}

void SimpleDialog::Init(const std::string& title, const std::string& dialogTextString) {
    closeButton->SetAction<&SimpleDialog::OnCloseClicked>(this);
    if (useDefaultButtonLabel) {
        closeButton->SetLabelText(globalContext->localisation->GetTranslation("MetaGame_ConfirmButton"));
    }
    if (titleText) titleText.get()->SetText(title);
    if (dialogText) dialogText.get()->SetText(dialogTextString);
    OnInit();
}

void SimpleDialog::SetButtonLabel(const std::string& labelText) {
    closeButton->SetLabelText(labelText);
    useDefaultButtonLabel = false;
}

void SimpleDialog::SetCloseButtonInteractable(bool on) {
    closeButton->SetInteractable(on);
}

void SimpleDialog::OnCloseClicked() {
    if (Time::Seconds() - dialogOpenTime < kDeafSeconds) return;
    SetCloseButtonInteractable(false);
    Close();
}

void SimpleDialog::Close() {
    closing = true;
    animator->SetTrigger("Close");
}
