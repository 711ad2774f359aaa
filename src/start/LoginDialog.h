// The first screen: a progress bar while the first sprite sheets load, then the login with the account that this device
// knows, or the ways to log in. After a reload it only shows how far that is.
//
// A developer's build offers the offline game, and behind a button the accounts of any server. With a server named at
// the start (--server) it looks and acts as the players' own.
#pragma once

#include "engine/template/Fields.h"
#include "ui/LoginDialogBase.h"

class GUIFader;
class GraphicChanger;
class Slider;
class SubCanvas;
class TextInput;
struct LoginWay;

class LoginDialog final : public LoginDialogBase {
    UI_COMPONENT(LoginDialog, LoginDialogBase)
public:
    static constexpr const char* kTemplate = "UI/LoginDialog";

    enum class Purpose {
        Login,
        Reload,      // goes back into the game with the ticket that is there
        Background,  // behind a message, when there is no game to go back to
    };
    // Closes every screen and opens a new one. For a login it has its buttons once CacheAssets has filled its bar.
    static LoginDialog& Reopen(GlobalContext& context, Purpose purpose);

    void InitDependencies(GlobalContext& context) override;
    void ResetDialog();  // as after the start
    bool IsLoadingContent() const { return bool(onContentFinished); }

    void StartLoadingContent(Action onFinished) override;
    void FinishedContentLoading() override;
    void UpdateLoadingLabel(const std::string& labelID) override;
    void UploadLoadingText(const std::string& text) override;
    void UpdateLoadingProgress(float progressValue) override;
    void HandleCancelledLogin() override;

    void FacebookLogin();
    void Close() override;

private:
    Ref<Text> idText, loadingBarLabel, facebookLoginRewardAmountText;
    Ref<SubCanvas> childCanvas;
    Ref<GUIFader> fader;
    Ref<Object> buttonsParent, loadingBarParent, guestIdParent, facebookReward;
    Ref<CustomButton> btnLanguage;
    Ref<Slider> loadingBar;
    Ref<TextInput> hostTxt, guestIdTxt;
    Ref<GraphicChanger> productionGraphicChanger, networkGraphicChanger;
    Ref<Animator> animator;
    float loadingTimeSecs = 2;

    void OnNetworkClicked();
    void OnLanguageClicked();
    void Login();  // with the account that is known
    void GuestLogin();
    void ProceedGuestLogin();
    void ClearGuestIdText();
    void MockLogin();

    void ShowTexts();
    void ShowIds();
    void Reload();
    void ShowLoginButtons();
    void EnableLoginButtons();
    void SetButtonsActive(bool areActive);
    void BeginLogin(const LoginWay& way);
    void SetHosts();
    bool HasDeveloperInput() const;
    Routine LoadingTask();
    Routine FinishContentTask();

    Purpose purpose = Purpose::Login;
    Action onContentFinished;
    bool loaded = false;  // the first sprite sheets are here, or the wait for them is over
    bool loginStraightAway = false;
};
