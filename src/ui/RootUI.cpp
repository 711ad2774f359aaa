#include "ui/RootUI.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/Pools.h"
#include "engine/core/Assured.h"
#include "engine/device/Log.h"
#include "ui/ConfirmationPopup.h"
#include "ui/LoadingDialog.h"
#include "ui/MainDialog.h"
#include "ui/ScreenTransitionDialog.h"
#include "ui/currency/PassingBalances.h"
#include "ui/main/EventLists.h"
#include "ui/main/MainMenu.h"
#include "ui/rewards/ShowRewards.h"
#include "ui/widgets/controls/UIEventTrackers.h"
#include "ui/widgets/displays/MessageDisplayer.h"
#include "ui/widgets/guides/CharacterMessageBubble.h"

UI_TEMPLATE(RootUI, lastingPopups, topMessageDisplayer, balances)

void RootUI::InitDependencies(GlobalContext& context) {
    globalContext = &context;
    balances->InitDependencies(context);
}

const PrefabPool& RootUI::GetPrefabPool() const {
    return *globalContext->prefabPool;
}

// ---- Dialogs

UIDialog* RootUI::ShowDialogByDefault(const std::string& prefabName) {
    const auto [dialog, isNew] = OpenDialog(prefabName);
    auto* gameDialog = dynamic_cast<GameUIDialog*>(dialog);
    if (isNew && gameDialog) gameDialog->InitDependencies(*globalContext);
    const bool isReported = isNew && globalContext->analyticsHelper && !dynamic_cast<PopUpDialog*>(dialog);
    if (isReported) globalContext->analyticsHelper->LogUIDialogOpen(ReportedName(*dialog));
    return dialog;
}

void RootUI::BindDialog(UIDialog& dialog) {
    if (!IsDialogOpen(dialog.GetDialogID())) dialogs[dialog.GetDialogID()] = &dialog;
    dialog.object->SetParent(DialogLayer());
}

MainDialog* RootUI::GetMainDialog() const {
    return GetDialog<MainDialog>();
}
MainDialog* RootUI::ShowMainDialog() {
    return Open<MainDialog>();
}
bool RootUI::IsLessonShown() const {
    const UIDialog* lesson = GetDialog(GameConfigConstants::TutorialUIDialogID);
    return lesson && !lesson->IsHidden();
}
bool RootUI::IsPlayerListening() const {
    const auto speaks = [](const auto& one) {
        const auto* bubble = one->template Get<CharacterMessageBubble>();
        return bubble && bubble->IsSpeaking();
    };
    return IsLessonShown() || std::ranges::any_of(DialogLayer().Children(), speaks);
}
bool RootUI::IsPlayerFree() const {
    const MainDialog* main = GetMainDialog();
    return !IsPopupOpen() && !(main && (main->mainMenu().isOpen() || main->metaGameManager().AreTokensFlying())) &&
           !IsPlayerListening() && !AreRewardsShown(*globalContext);
}

// ---- Popups

UIPopup* RootUI::ShowPopupImmediate(Place place, const std::string& path, std::string_view className) {
    const Object* popup = PopUpDialog::FindPopup(*globalContext, path, className);
    PopUpDialog* frame = popup ? OpenFrame(place, popup->Get<UIPopup>()->popupDialogPrefabPath()) : nullptr;
    return frame ? frame->OpenPopupImmediate(*popup) : nullptr;
}

PopUpDialog* RootUI::OpenFrame(Place place, const std::string& popupDialogPrefabName) {
    if (place == Place::Lasting) return OpenPopupDialogIn(*lastingPopups, popupDialogPrefabName);
    const auto open = PopupFrames();
    const auto top =
        std::find_if(open.rbegin(), open.rend(), [](const PopUpDialog* frame) { return !frame->isClosing(); });
    if (place == Place::Instead || top == open.rend()) return GetOrOpenPopupDialog(popupDialogPrefabName);
    PopUpDialog& below = **top;
    // A dialog may have been opened over that popup: the new one belongs above both.
    const Object* last = nullptr;
    for (const auto& dialog : DialogLayer().Children()) {
        if (dialog->IsActive() && !dialog->IsDestroyed()) last = &*dialog;
    }
    const bool isCovered = last && below.object != last && !below.object->IsBelow(*last);
    return OpenPopupDialogIn(isCovered ? DialogLayer() : below.ChildLayer(), popupDialogPrefabName);
}

void RootUI::Say(const std::string& message, Action whenRead) {
    OpenAbove<ConfirmationPopup>(message, globalContext->localisation->GetTranslation("Standard_OK"), whenRead);
}

PopUpDialog* RootUI::GetOrOpenPopupDialog(const std::string& popupDialogPrefabName) {
    float darkness = 0;
    const auto open = PopupFrames();
    const std::vector<Ref<PopUpDialog>> replaced(open.begin(), open.end());
    for (const auto& frame : replaced) {
        if (!frame || frame->object->IsDestroyed()) continue;  // it was destroyed with the one below it
        darkness = std::max(darkness, frame->Darkness());
        frame->CloseImmediate();
    }
    auto* frame = dynamic_cast<PopUpDialog*>(ShowDialogByDefault(popupDialogPrefabName));
    if (!frame) return nullptr;
    frame->SetDarkness(darkness);  // no flash of light between the two
    DarkenOnce();
    return frame;
}

PopUpDialog* RootUI::OpenPopupDialogIn(Object& layer, const std::string& popupDialogPrefabName) {
    const Object* prefab = GetPrefabPool().LoadPrefab(popupDialogPrefabName);
    if (!prefab || !prefab->Get<PopUpDialog>()) {
        Log::Write(Log::Error, "no popup frame " + popupDialogPrefabName);
        return nullptr;
    }
    auto* frame = Instantiate<PopUpDialog>(*prefab, &layer);
    frame->InitDependencies(*globalContext);
    DarkenOnce();
    return frame;
}

void RootUI::ShowTopNotification(const std::string& message) {
    topMessageDisplayer->ShowMessage(message);
}
void RootUI::ShowTopSuccess(const std::string& message) {
    topMessageDisplayer->ShowSuccess(message);
}

std::vector<PopUpDialog*> RootUI::PopupFrames() const {
    std::vector<PopUpDialog*> open = PopUpDialog::AllThere();
    std::erase_if(open, [this](const PopUpDialog* frame) {
        const Object& object = *frame->object;
        return object.IsDestroyed() || !object.IsActiveInTree() || !object.IsBelow(DialogLayer());
    });
    if (open.size() < 2) return open;  // asked in each frame: only the order needs a look through the whole tree
    open.clear();
    DialogLayer().CollectInChildren(open);
    std::erase_if(open, [](const PopUpDialog* frame) { return frame->object->IsDestroyed(); });
    return open;
}
std::vector<PopUpDialog*> RootUI::OpenPopupDialogs() const {
    std::vector<PopUpDialog*> open = PopupFrames();
    lastingPopups->CollectInChildren(open);
    return open;
}
bool RootUI::IsPopupOpen() const {
    return !PopupFrames().empty();
}

void RootUI::DarkenOnce() {
    const auto open = OpenPopupDialogs();
    const auto darkens = [](const PopUpDialog* frame) { return !frame->isClosing() && frame->HasBackground(); };
    const auto top = std::find_if(open.rbegin(), open.rend(), darkens);
    for (PopUpDialog* frame : open) frame->Darken(top != open.rend() && frame == *top);
}

void RootUI::NotifyDialogsOfCurrencyChange(CurrencyType currencyType) {
    std::vector<Ref<Component>> listeners;  // hearing of it, one may close others
    for (const auto& [id, dialog] : dialogs) listeners.push_back(dialog);
    for (const PopUpDialog* frame : OpenPopupDialogs()) listeners.push_back(frame->currentPopup());
    for (const auto& component : listeners) {
        if (auto* listener = dynamic_cast<ICurrencyChangeListener*>(component.get())) {
            listener->PlayerCurrencyChanged(currencyType);
        }
    }
}

// ---- What covers the screen for a while

LoadingScreen::LoadingScreen(LoadingDialog* dialog) : dialog(dialog) {
    if (dialog) ++dialog->waiting;
}
bool LoadingScreen::Close() {
    const Ref<LoadingDialog> closed = std::exchange(dialog, nullptr);
    if (closed && --closed->waiting == 0) closed->Leave();
    return closed != nullptr;
}
std::shared_ptr<LoadingScreen> RootUI::ShowLoadingScreen() {
    return std::make_shared<LoadingScreen>(Open<LoadingDialog>());
}

ScreenTransitionDialog* RootUI::ShowScreenTransition(UIDialog* parent) {
    auto* transition = ShowDialog<ScreenTransitionDialog>(ScreenTransitionDialog::kTemplate);
    if (transition && parent) transition->object->SetParent(*parent->object);
    return transition;
}

// ---- Waiting for a screen

Routine UntilClosed(UIPopup* popup) {
    if (!popup) co_return;
    Answer<bool> closed;
    popup->AddCloseAction(AssuredAnswer(closed));
    co_await closed;
}
Routine UntilClosed(UIDialog* dialog) {
    if (!dialog) co_return;
    Answer<bool> closed;
    dialog->Closed.Add(Unowned([tell = AssuredAnswer(closed)](const std::string&) { tell(); }));
    co_await closed;
}
