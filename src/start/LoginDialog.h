// The first screen: a progress bar while the first sprite sheets load, then the ways to log in.
#pragma once

#include "engine/template/Fields.h"
#include "ui/UIDialog.h"

class Animator;
class CustomButton;
class Slider;
class Text;

class LoginDialog : public GameUIDialog {
    UI_COMPONENT(LoginDialog, GameUIDialog)
public:
    std::string GetDialogID() const override { return "LoginDialog"; }
    void InitDependencies(GlobalContext& context) override;
    void Close() override;

    void UpdateLoadingProgress(float progressValue);  // 1: the buttons come
    void UpdateLoadingLabel(const std::string& labelID);

protected:
    void OnCreated() override;

private:
    Ref<Object> buttonsParent, loadingBarParent;
    Ref<CustomButton> btnMockLogin;
    Ref<Slider> loadingBar;
    Ref<Text> loadingBarLabel;
    Ref<Animator> animator;

    void ShowLoginButtons();
    void MockLogin();

    Ref<GlobalContext> globalContext;
};
