#include "ui/SimpleDialog.h"

#include "app/GlobalContext.h"
#include "engine/device/Time.h"
#include "engine/ui/Button.h"

UI_TEMPLATE(SimpleDialog, closeButton, titleText, dialogText)

void SimpleDialog::OnCreated() {
    dialogOpenTime = Time::Seconds();
}

void SimpleDialog::Init(const std::string& title, const std::string& dialogTextString) {
    closeButton->SetAction<&SimpleDialog::OnCloseClicked>(this);
    if (useDefaultButtonLabel) {
        closeButton->SetLabelText(Translate("MetaGame_ConfirmButton"));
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

bool SimpleDialog::HasJustOpened() const {
    constexpr double kDeafSeconds = 0.5;
    return Time::Seconds() - dialogOpenTime < kDeafSeconds;
}
void SimpleDialog::OnCloseClicked() {
    if (!HasJustOpened()) Close();
}
