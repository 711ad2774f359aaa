#include "start/LoginDialog.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Widgets.h"
#include "start/MockLoginSequence.h"

UI_TEMPLATE(LoginDialog, buttonsParent, loadingBarParent, btnMockLogin, loadingBar, loadingBarLabel, animator)
UI_TRIGGERS(LoginDialog, animator, {"ShowButtons", {}}, {"Close", {"CloseImmediate"}})

void LoginDialog::OnCreated() {
    buttonsParent->SetActive(false);
    loadingBarParent->SetActive(true);
    loadingBar->SetValue(0);
}

void LoginDialog::InitDependencies(GlobalContext& context) {
    globalContext = &context;
    btnMockLogin->SetAction<&LoginDialog::MockLogin>(this);
}

void LoginDialog::UpdateLoadingProgress(float progressValue) {
    loadingBar->SetValue(progressValue);
    if (progressValue >= 1) ShowLoginButtons();
}

void LoginDialog::UpdateLoadingLabel(const std::string& labelID) {
    loadingBarLabel->SetText(globalContext->localisation->GetTranslation(labelID));
}

void LoginDialog::ShowLoginButtons() {
    if (buttonsParent->IsActive() || !btnMockLogin->IsInteractable()) return;  // the end is reported twice
    loadingBarParent->SetActive(false);
    buttonsParent->SetActive(true);
    animator->SetTrigger("ShowButtons");
}

void LoginDialog::MockLogin() {
    btnMockLogin->SetInteractable(false);
    buttonsParent->SetActive(false);
    LoginOffline(*globalContext);
}

void LoginDialog::Close() {
    animator->SetTrigger("Close");
}
