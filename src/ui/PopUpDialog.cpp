#include "ui/PopUpDialog.h"

#include "analytics/AnalyticsHelper.h"
#include "app/Pools.h"
#include "config/GameConfigConstants.h"
#include "engine/core/Assured.h"
#include "engine/device/Log.h"
#include "engine/device/System.h"
#include "engine/device/Time.h"
#include "engine/motion/Tweens.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/ScrollView.h"
#include "ui/RootUI.h"
#include "ui/widgets/controls/UIEventTrackers.h"
#include "ui/widgets/layout/SafeArea.h"

UI_TEMPLATE(PopUpDialog, popupParent, popupFrame, childPopupDialogParent, bgDarkener, belowPopupAreaRoot,
            belowPopupObjectParent, abovePopupAreaRoot, abovePopupObjectParent, titleRibbon, titleObjectParent,
            titleText, backgroundImage, closeButton, btnBehindPopup, popupBackground, animator, popupOpenSound,
            popupCloseSound, verticalPopupCenter)
UI_TRIGGERS(PopUpDialog, animator, {"open", {}}, {"!open", {"CloseImmediate"}})

namespace {

constexpr float kDarkenSeconds = 0.16f;
constexpr float kScreenMargin = 12;  // kept free beside the close button
VoiceHandle closeSound;              // stops when another popup opens

// The second of two quick taps does not close what the first has opened.
bool IsTooSoon(double openedSeconds) {
    return Time::Seconds() - openedSeconds < GameConfigConstants::MinTimeBeforeDialogClose;
}

// On a longer screen a list shows more rows and a scene more of itself; anything else would only get holes.
bool HasUseForHeight(const UIPopup& popup) {
    std::vector<ScrollView*> lists;
    popup.object->CollectInChildren(lists, true);  // a tab may open later
    return popup.BackgroundImage() || std::ranges::any_of(lists, [](const ScrollView* list) {
               return list->vertical && !list->object->GetInParents<Dropdown>();
           });
}

void Fill(Object& object, Object& parent) {
    object.SetParent(parent);
    object.FillParent();
    object.SetActive(true);
}

// Reports that the popup has opened and, however it closes, for how long it was open.
void Report(GlobalContext& context, UIPopup& popup) {
    const std::string name = ReportedName(popup);
    context.analyticsHelper->LogUIPopupOpen(name);
    const auto closed = [&context, name, opened = Time::Seconds()] {
        const auto seconds = static_cast<int32_t>(Time::Seconds() - opened);
        if (context.analyticsHelper) context.analyticsHelper->LogUIPopupClosed(name, seconds * 1000);
    };
    popup.AddCloseAction(Assured({&context, closed}));
}

}  // namespace

PopUpDialog::~PopUpDialog() {
    std::erase(there, this);
}

void PopUpDialog::OnCreated() {
    there.push_back(this);
    RestoreUserClose();
    System::OnScreenChanged().Add<&PopUpDialog::Place>(this);
    closeSound.Stop();
    Sounds::Play(popupOpenSound);
    timeDialogOpened = Time::Seconds();
    closeButtonOverhang = closeButton->object->GetPlacement().position.x;
    SetDarkness(0);
}

// ---- Opening

const Object* PopUpDialog::FindPopup(const GlobalContext& context, const std::string& path,
                                     std::string_view className) {
    const Object* prefab = context.prefabPool->LoadPrefab(path);
    const UIPopup* prototype = prefab ? prefab->Get<UIPopup>() : nullptr;
    if (prototype && prototype->IsA(className)) return prefab;
    Log::Write(Log::Error,
               (prototype ? path + " is no " : "no popup template " + path + " for ") + std::string(className));
    return nullptr;
}

UIPopup* PopUpDialog::OpenPopupImmediate(const Object& popupPrefab, bool withoutBackground) {
    if (opening.Running()) FadeContent(1, 0);
    opening.Stop();
    if (HasBackground() == withoutBackground) {
        bgDarkener->object->SetActive(!withoutBackground);
        globalContext->rootUI->DarkenOnce();
    }
    UIPopup* opened = PutIn(popupPrefab);
    const double age = Time::Seconds() - timeDialogOpened;
    if (opened && opened->AppearsAfterFrame() && age < PopupOpeningDelayTime) {
        opening = StartLastingRoutine(ShowContentAfterFrame(static_cast<float>(PopupOpeningDelayTime - age)));
    }
    return opened;
}

Routine PopUpDialog::ShowContentAfterFrame(float delaySeconds) {
    FadeContent(0, 0);
    co_await Wait{delaySeconds};
    FadeContent(1, popupFadeInTime);
}

UIPopup* PopUpDialog::PutIn(const Object& popupPrefab) {
    if (popup) RemovePopup();
    if (object->IsDestroyed()) return nullptr;  // the popup that closed has opened another frame instead
    UIPopup* opened = Instantiate<UIPopup>(popupPrefab, popupParent.get());
    if (!opened) return nullptr;
    popup = opened;
    opened->AddCloseAction(Action::To<&PopUpDialog::Close>(this));
    opened->InitDependencies(*globalContext);
    opened->SetUpdateTitleCallback(Action::To<&PopUpDialog::UpdateTitle>(this));
    if (globalContext->analyticsHelper) Report(*globalContext, *opened);
    FitTo(*opened);
    UpdateTitle();
    SetBackgroundImage();
    const auto place = [](Object* content, Object* parent) {
        if (content && parent) Fill(*content, *parent);
    };
    place(opened->GetTitleObjects(), titleObjectParent.get());
    place(opened->GetBelowPopupObjects(), belowPopupObjectParent.get());
    place(opened->GetAbovePopupObjects(), abovePopupObjectParent.get());
    return opened;
}

// Another one takes its place in this frame, so the frame stays open.
void PopUpDialog::RemovePopup() {
    popup->RemoveCloseAction(Action::To<&PopUpDialog::Close>(this));
    popup->Close();
    if (popup) popup->object->Destroy();
    popup = nullptr;
    for (const auto& parent : {titleObjectParent, belowPopupObjectParent, abovePopupObjectParent}) {
        if (parent) parent.get()->DestroyChildren();
    }
    if (backgroundImage) backgroundImage.get()->object->DestroyChildren();
}

// ---- Look

void PopUpDialog::FitTo(const UIPopup& shown) {
    size = shown.Size();
    if (size.center < 0) size.center = verticalPopupCenter;
    Place();
    closeButton->object->SetActive(shown.HasCloseButton());
    btnBehindPopup->SetInteractable(shown.CloseOnClickBehindPopup());
}

static Vec2 RoomOn(const Object& screen) {
    const Rect safe = SafeAreaSetter::GetScreenAreaNormalized();
    return screen.Size() * (safe.max - safe.min);
}
float PopUpDialog::Height() const {
    const bool grows = popup && HasUseForHeight(*popup);
    return size.height * (grows ? 1 : std::min(1.f, Scene::ReferenceResolution.y / RoomOn(*object).y));
}

bool PopUpDialog::LeavesBalances() const {
    return UIDialog::LeavesBalances() || Height() <= GameConfigConstants::MetaGamePopupHeight;
}

// Of the free height, the part `size.center` lies below the popup and the rest above.
void PopUpDialog::Place() {
    const float height = Height();
    const float side = (1 - size.width) / 2, free = 1 - height;
    const float bottom = free * size.center, top = 1 - free * (1 - size.center);
    popupFrame->SetAnchors({side, bottom}, {1 - side, top});
    if (Object* below = belowPopupAreaRoot.get()) below->SetAnchors({0, 0}, {1, bottom});
    if (Object* above = abovePopupAreaRoot.get()) above->SetAnchors({0, top}, {1, 1});
    KeepOnScreen(RoomOn(*object).x);
}

// Border, title and close button stand out beyond the popup's sides. Where there is no room, border and close button
// move inwards, and the title runs on past the screen.
void PopUpDialog::KeepOnScreen(float width) {
    const float free = popupFrame->GetPlacement().anchorMin.x * width;
    const float room = std::max(free, popupBackground->object->GetPlacement().beyond.x / 2);
    Placement frame = popupFrame->GetPlacement();
    frame.beyond = {2 * (free - room), 0};
    popupFrame->SetPlacement(frame);
    Object& close = *closeButton->object;
    close.SetPosition({std::min(closeButtonOverhang, room - kScreenMargin), close.GetPlacement().position.y});
}

void PopUpDialog::UpdateTitle() {
    if (!popup || !titleText) return;
    const std::string title = popup->GetTitleText();
    titleText.get()->SetText(title);
    if (titleRibbon) titleRibbon.get()->SetActive(!title.empty());
}

void PopUpDialog::SetBackgroundImage() {
    if (!popup || !backgroundImage) return;
    Image& image = *backgroundImage.get();
    image.SetSprite(popup->BackgroundImage());
    image.object->SetActive(bool(popup->BackgroundImage()));
    if (Object* graphics = popup->MaskedBackgroundGraphics()) Fill(*graphics, *image.object);
}

void PopUpDialog::FadeContent(float alpha, float seconds) {
    Tweens::Alpha(*popupParent, alpha, seconds);
    for (const auto& parent : {abovePopupObjectParent, belowPopupObjectParent}) {
        if (parent) Tweens::Alpha(*parent.get(), alpha, seconds);
    }
}

bool PopUpDialog::HasBackground() const {
    return bgDarkener->object->IsActive();
}
float PopUpDialog::Darkness() const {
    return HasBackground() ? bgDarkener->alpha : 0;
}
void PopUpDialog::SetDarkness(float darkness) {
    Tweens::StopAllOf(*bgDarkener->object);
    bgDarkener->alpha = darkness;
}
void PopUpDialog::Darken(bool on) {
    Tweens::Alpha(*bgDarkener->object, on ? 1.f : 0.f, kDarkenSeconds);
}

// ---- Closing

void PopUpDialog::Close() {
    if (closing) return;
    closing = true;
    opening.Stop();
    object->AddChild("closing")->Add<TouchBlocker>();  // above all of it: what it still shows takes no taps
    std::vector<PopUpDialog*> above;
    childPopupDialogParent->CollectInChildren(above);
    for (PopUpDialog* child : above) child->Close();
    closeSound = Sounds::Play(popupCloseSound);
    animator->SetBool("open", false);
    globalContext->rootUI->DarkenOnce();
}

void PopUpDialog::OnDestroyed() {
    closing = true;
    if (globalContext && globalContext->rootUI) globalContext->rootUI->DarkenOnce();
}

void PopUpDialog::DisableUserClose() {
    for (const auto& button : {closeButton, btnBehindPopup, popupBackground}) button->onClick.Clear();
}
void PopUpDialog::RestoreUserClose() {
    closeButton->SetAction<&PopUpDialog::OnCloseClicked>(this);
    btnBehindPopup->SetAction<&PopUpDialog::OnBehindPopupClicked>(this);
    popupBackground->SetAction<&PopUpDialog::OnPopupBackgroundClicked>(this);
}

void PopUpDialog::OnCloseClicked() {
    if (popup && !popup->CanBeClosed()) return;
    if (popup) {  // the popup takes the frame with it, unless it has a question first
        popup->Close();
    } else {
        Close();
    }
}
void PopUpDialog::OnBehindPopupClicked() {
    if (popup && !IsTooSoon(timeDialogOpened)) popup->OnBehindPopupClicked();
}
void PopUpDialog::OnPopupBackgroundClicked() {
    if (popup && popup->CanBeClosed() && !IsTooSoon(timeDialogOpened)) popup->OnBackgroundClicked();
}
