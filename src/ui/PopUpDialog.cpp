#include "ui/PopUpDialog.h"

#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "ui/UIPopup.h"

UI_TEMPLATE(PopUpDialog, popupParent, popupFrame, titleText, closeButton, btnBehindPopup, popupBackground, animator,
            popupOpenSound, popupCloseSound, verticalPopupCenter)
UI_TRIGGERS(PopUpDialog, animator, {"open", {}}, {"!open", {"CloseImmediate"}})

void PopUpDialog::OnCreated() {
    closeButton->SetAction<&PopUpDialog::OnCloseClicked>(this);
    btnBehindPopup->SetAction<&PopUpDialog::OnBehindPopupClicked>(this);
    popupBackground->SetAction<&PopUpDialog::OnPopupBackgroundClicked>(this);
    Sounds::Play(popupOpenSound);
}

void PopUpDialog::InitDependencies(GlobalContext& context) {
    globalContext = &context;
}

UIPopup* PopUpDialog::GetCurrentPopup() const {
    return currentPopup.get();
}

UIPopup* PopUpDialog::OpenPopupImmediate(const Object& popupPrefab) {
    if (currentPopup) currentPopup->object->Destroy();
    UIPopup* popup = Instantiate<UIPopup>(popupPrefab, popupParent.get());
    if (!popup) return nullptr;
    currentPopup = popup;
    popup->AddCloseAction(Action::To<&PopUpDialog::Close>(this));
    popup->InitDependencies(*globalContext);
    const float center = popup->verticalPopupCenter();
    SetPopupSize(popup->width(), popup->height(), center >= 0 ? center : verticalPopupCenter);
    UpdateTitle();
    closeButton->object->SetActive(popup->HasCloseButton());
    btnBehindPopup->SetInteractable(popup->CloseOnClickBehindPopup());
    return popup;
}

// The free height is split: that part of it below the popup, the rest above.
void PopUpDialog::SetPopupSize(float width, float height, float verticalCenter) {
    const float side = (1 - width) / 2, free = 1 - height;
    popupFrame->SetAnchors({side, free * verticalCenter}, {1 - side, 1 - free * (1 - verticalCenter)});
}

void PopUpDialog::UpdateTitle() {
    if (currentPopup) titleText->SetText(currentPopup->GetTitleText());
}

void PopUpDialog::Close() {
    Sounds::Play(popupCloseSound);
    animator->SetBool("open", false);
}

void PopUpDialog::OnCloseClicked() {
    if (!currentPopup) return Close();
    if (currentPopup->CanBeClosed()) currentPopup->Close();
}
void PopUpDialog::OnBehindPopupClicked() {
    if (currentPopup) currentPopup->OnBehindPopupClicked();
}
void PopUpDialog::OnPopupBackgroundClicked() {
    if (currentPopup) currentPopup->OnBackgroundClicked();
}
