#include "start/LoginDialog.h"

#include "app/EnvBuildConfig.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/SecureStorage.h"
#include "codec/Codec.h"
#include "devtools/console/DebugServer.h"
#include "engine/device/Preferences.h"
#include "engine/device/Time.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Widgets.h"
#include "model/CurrencyHelper.h"
#include "schema/config.h"
#include "social/base/FacebookService.h"
#include "start/GuestLoginConfirmationPopup.h"
#include "start/MockLoginSequence.h"
#include "start/NetLoginSequence.h"
#include "ui/DialogQueue.h"
#include "ui/LanguageSelectionPopup.h"
#include "ui/RootUI.h"
#include "ui/currency/PassingBalances.h"
#include "ui/effects/Faders.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(LoginDialog, idText, loadingBarLabel, facebookLoginRewardAmountText, childCanvas, fader, buttonsParent,
            loadingBarParent, guestIdParent, facebookReward, btnLanguage, loadingBar, hostTxt, guestIdTxt,
            productionGraphicChanger, networkGraphicChanger, animator, loadingTimeSecs)
UI_CALLS(LoginDialog, MockLogin, OnNetworkClicked, GuestLogin, FacebookLogin, ClearGuestIdText, OnLanguageClicked)
UI_TRIGGERS(LoginDialog, animator, {"ShowButtons", {}})

namespace {
constexpr const char* kHost = "host";  // what a developer typed last

// Anybody who knows a guest's id can log in with it: only a developer sees it whole.
std::string ShownId(const std::string& id, bool isDeveloper) {
    constexpr size_t kShown = 6;
    return isDeveloper || id.size() <= kShown ? id : id.substr(0, kShown) + "...";
}
}  // namespace

void LoginDialog::InitDependencies(GlobalContext& context) {
    globalContext = &context;
    ShowTexts();
    ShowIds();
    if (purpose == Purpose::Reload) return Reload();
    if (purpose == Purpose::Background) return loadingBarParent->SetActive(false);
    loginStraightAway = context.secureStorage->HasAccount() && !HasDeveloperInput();
}

LoginDialog& LoginDialog::Reopen(GlobalContext& context, Purpose purpose) {
    RootUI& rootUI = *context.rootUI;
    auto* open = rootUI.GetDialog<LoginDialog>();
    // Only the message comes again: the dialog behind it is there.
    if (open && purpose == Purpose::Background && open->purpose == purpose) return *open;
    context.dialogQueue->SetQueueEnabled(false);
    context.dialogQueue->Clear();
    rootUI.CloseAll();
    for (const auto& balance : rootUI.passingBalances().All()) balance->object->SetActive(false);
    auto* dialog = rootUI.ShowDialog<LoginDialog>(kTemplate);
    if (!dialog) throw std::runtime_error("no login dialog");
    dialog->purpose = purpose;
    dialog->InitDependencies(context);
    dialog->object->MoveToBack();  // what closes fades out above it
    return *dialog;
}

void LoginDialog::ResetDialog() {
    purpose = Purpose::Login;
    InitDependencies(*globalContext);
    if (loaded) ShowLoginButtons();
}

void LoginDialog::Reload() {
    loaded = true;  // the bar shows how far the login is
    globalContext->CacheAssets({}, {});
    LoginSequence::OfPlayer(*globalContext).ReloadPlayer();
}

bool LoginDialog::HasDeveloperInput() const {
    return globalContext->IsEnableDebugLoginHostAndGuestInput();
}

void LoginDialog::ShowTexts() {
    const CurrencyAmount* reward = FacebookService::FirstLoginReward(*globalContext);
    facebookReward->SetActive(reward != nullptr);
    facebookLoginRewardAmountText->SetText("+" + CurrencyHelper::FormatCurrencyAmount(reward ? reward->amount : 0));
    const std::string language = protobuf::NameOf(globalContext->localisation->GetLanguage());
    const auto* shown = globalContext->Config().root->translationDisplayItems.Find(language);
    btnLanguage->SetLabelText(shown ? shown->displayName.str() : language);
    hostTxt->SetText(Preferences::GetString(kHost));
}

void LoginDialog::ShowIds() {
    const SecureStorage& accounts = *globalContext->secureStorage;
    std::string lines;
    const auto add = [&](const char* kind, const std::string& id) {
        if (!id.empty()) lines += (lines.empty() ? "" : "\n") + (kind + ShownId(id, globalContext->IsDebug()));
    };
    add("g:", accounts.GetGuestUserId());
    add("f:", accounts.GetFacebookId());
    add("a:", accounts.GetAppleId());
    idText->object->SetActive(!lines.empty());
    idText->SetText(lines);
}

void LoginDialog::OnLanguageClicked() {
    globalContext->rootUI->Open<LanguageSelectionPopup>(LanguageSelectionPopup::Offered(*globalContext));
}

// ---- Buttons

void LoginDialog::OnNetworkClicked() {
    networkGraphicChanger->SetActive(!networkGraphicChanger->IsActive());
}

void LoginDialog::ShowLoginButtons() {
    if (loginStraightAway) {
        Login();
    } else {
        EnableLoginButtons();
    }
}

void LoginDialog::EnableLoginButtons() {
    loadingBarParent->SetActive(false);
    guestIdParent->SetActive(HasDeveloperInput());
    productionGraphicChanger->SetActive(!HasDeveloperInput());
    networkGraphicChanger->SetActive(!HasDeveloperInput());
    SetButtonsActive(true);
    animator->SetTrigger("ShowButtons");
}
void LoginDialog::SetButtonsActive(bool areActive) {
    buttonsParent->SetActive(areActive);
    btnLanguage->object->SetActive(areActive);  // a choice starts the login anew
}

void LoginDialog::HandleCancelledLogin() {
    loaded = true;
    loginStraightAway = false;
    EnableLoginButtons();
}

// ---- Ways to log in

void LoginDialog::SetHosts() {
    const std::string& typed = hostTxt->GetText();
    Preferences::SetString(kHost, typed);
    if (typed.empty()) return;
    const auto& shortCuts = globalContext->buildConfig->hostShortCuts;
    const auto known = shortCuts.find(typed);
    globalContext->buildConfig->SetServer(known == shortCuts.end() ? typed : known->second);
#ifndef FOR_PLAYERS
    const NetworkConfig& server = globalContext->buildConfig->netConfig;
    DebugServer::Choose(server.host, DebugServer::PortBeside(server.port));
#endif
}

void LoginDialog::BeginLogin(const LoginWay& way) {
    if (HasDeveloperInput()) SetHosts();
    loaded = true;
    SetButtonsActive(false);
    loadingBar->SetValue(0);
    UpdateLoadingLabel("Login_Loading");
    NetLoginSequence::GetInstance(*globalContext).Login(way);
}

void LoginDialog::Login() {
    const SecureStorage& accounts = *globalContext->secureStorage;
    BeginLogin({.tryFacebook = !accounts.GetFacebookId().empty(), .tryApple = !accounts.GetAppleId().empty()});
}
void LoginDialog::FacebookLogin() {
    BeginLogin({.tryFacebook = true});
}
// Players who have a game on this device go back to it, and are not asked to connect first.
void LoginDialog::GuestLogin() {
    const bool hasGame = !globalContext->secureStorage->GetGuestUserId().empty();
    if (hasGame && !HasDeveloperInput()) return ProceedGuestLogin();
    globalContext->rootUI->Open<GuestLoginConfirmationPopup>(Action::To<&LoginDialog::ProceedGuestLogin>(this),
                                                             Action::To<&LoginDialog::FacebookLogin>(this));
}
void LoginDialog::ProceedGuestLogin() {
    BeginLogin({.guestID = guestIdTxt->GetText()});
}
void LoginDialog::ClearGuestIdText() {
    guestIdTxt->SetText({});
}
void LoginDialog::MockLogin() {
    SetButtonsActive(false);
    MockLoginSequence::GetInstance(*globalContext).Login({});
}

// ---- Progress

void LoginDialog::UpdateLoadingProgress(float progressValue) {
    loadingBar->SetValue(progressValue);
    if (progressValue < 1 || loaded) return;
    loaded = true;
    if (purpose == Purpose::Login) ShowLoginButtons();
}

void LoginDialog::UpdateLoadingLabel(const std::string& labelID) {
    UploadLoadingText(Translate(labelID));
    loadingBarParent->SetActive(true);
}
void LoginDialog::UploadLoadingText(const std::string& text) {
    loadingBarLabel->SetText(text);
}

void LoginDialog::StartLoadingContent(Action onFinished) {
    onContentFinished = std::move(onFinished);
    buttonsParent->SetActive(false);
    UpdateLoadingLabel("DownloadConfig_Message");
    StartRoutine(LoadingTask());
}
Routine LoginDialog::LoadingTask() {
    for (float progress = 0; progress < 1;) {
        progress += Time::FramePart(loadingTimeSecs);
        loadingBar->SetValue(std::min(progress, 1.f));
        co_await NextFrame{};
    }
}

void LoginDialog::FinishedContentLoading() {
    StopAllRoutines();
    StartRoutine(FinishContentTask());
}
Routine LoginDialog::FinishContentTask() {
    constexpr double kReadingSeconds = 0.5;
    loadingBar->SetValue(1);
    UpdateLoadingLabel("DownloadingNewConfig_Finished");
    co_await Wait{kReadingSeconds};
    UpdateLoadingLabel("StartInit");
    co_await Wait{kReadingSeconds};
    std::exchange(onContentFinished, {})();
}

// ---- The end: it fades out above what has opened behind it

void LoginDialog::Close() {
    if (closing) return;
    closing = true;
    childCanvas->overrideSorting = true;
    fader->SetVisible(false, Action::To<&LoginDialog::CloseImmediate>(this));
}
