// The first screen, for those who have something to load while it is open:
//
//     auto* login = rootUI->GetDialog<LoginDialogBase>(LoginDialogBase::DialogID);
//     if (login) login->UpdateLoadingProgress(.5f);
#pragma once

#include "ui/UIDialog.h"

class LoginDialogBase : public GameUIDialog {
    UI_COMPONENT(LoginDialogBase, GameUIDialog)
public:
    static constexpr const char* DialogID = "LoginDialog";
    std::string GetDialogID() const override { return DialogID; }

    // Another configuration is on its way: the bar fills by itself. Once it has come, a text says so, and then the
    // action runs.
    virtual void StartLoadingContent(Action onFinished) = 0;
    virtual void FinishedContentLoading() = 0;

    virtual void UpdateLoadingLabel(const std::string& labelID) = 0;  // the key of a text
    virtual void UploadLoadingText(const std::string& text) = 0;      // a text as it stands
    virtual void UpdateLoadingProgress(float progressValue) = 0;      // 0 to 1

    virtual void HandleCancelledLogin() = 0;  // the buttons come back
};
