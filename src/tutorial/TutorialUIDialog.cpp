#include "tutorial/TutorialUIDialog.h"

#include "app/GlobalContext.h"
#include "engine/device/Time.h"
#include "engine/ui/Button.h"
#include "engine/ui/TouchFilter.h"
#include "game/board/MergePage.h"
#include "game/board/MergeSuggestionAnimationController.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"
#include "ui/widgets/guides/CharacterMessageBubble.h"
#include "ui/widgets/guides/HighlightWindow.h"
#include "ui/widgets/guides/SolutionDirectionIndicator.h"
#include "ui/widgets/guides/TutorialPointer.h"
#include "ui/widgets/layout/SafeArea.h"

UI_TEMPLATE(TutorialUIDialog, clickBlocker, highlightWindow, circularHighlightWindow, directionIndicator, carriedItem,
            pointer, doubleClickPointer)

void TutorialUIDialog::InitDependencies(GlobalContext& context) {
    globalContext = &context;
    messageBubble = CharacterMessageBubble::Create(context, *object);
    messageBubble->object->Get<SubCanvas>()->overrideSorting = false;  // popups that open later lie above it
    clickBlocker->onRefused.Add<&TutorialUIDialog::OnTapRefused>(this);
    MainDialog* main = context.rootUI->GetMainDialog();
    MergePage* board = main ? main->GetPage<MergePage>() : nullptr;
    if (board) mergeSuggestionController = board->object->GetInChildren<MergeSuggestionAnimationController>(true);
}

// ---- What lessons ask for

void TutorialUIDialog::ShowGuide(Guide shown) {
    constexpr double kSecondsToLook = 0.5;  // at what the last merge has made, before the hand hides it
    HideGuide();
    guide = std::move(shown);
    isGuiding = true;
    handDue = Time::Seconds() + (guide.gesture == Guide::Drag ? kSecondsToLook : 0);
    Rise();
    clickBlocker->SetOpen(guide.gesture == Guide::Look ? std::vector<Ref<Object>>() : guide.targets);
    if (!guide.carried.empty()) globalContext->uiService->SetMergeItemSprite(guide.carried, *carriedItem);
    Follow();
}

// Above the screens that it shows something of, but not above a popup that has come between: that is closed first.
void TutorialUIDialog::Rise() {
    int above = -1;
    for (const auto* shown : {&guide.targets, &guide.area}) {
        for (const Ref<Object>& element : *shown) {
            const Object* screen = element.get();
            while (screen && screen->Parent() != object->Parent()) screen = screen->Parent();
            if (screen) above = std::max(above, screen->SiblingIndex());
        }
    }
    if (above < 0) return object->MoveToFront();
    object->SetSiblingIndex(object->SiblingIndex() < above ? above : above + 1);
}

void TutorialUIDialog::HideGuide() {
    Show();
    const MainDialog* main = globalContext->rootUI->GetMainDialog();
    if (main) object->SetSiblingIndex(main->object->SiblingIndex() + 1);  // what the step has opened can be closed
    guide = {};
    isGuiding = false;
    secondsOutOfReach = 0;
    clickBlocker->object->SetActive(true);
    clickBlocker->SetOpen({});
    highlightWindow->SetVisible(false);
    circularHighlightWindow->SetVisible(false);
    directionIndicator->Hide();
    pointer->HidePointer();
    doubleClickPointer->HidePointer();
    messageBubble->HideMessage();
    isTappedAway = false;
    if (mergeSuggestionController) mergeSuggestionController->SetEnabled(false);
}

void TutorialUIDialog::HideAll() {
    if (!clickBlocker->object->IsActive()) return;
    HideGuide();
    clickBlocker->object->SetActive(false);
    if (mergeSuggestionController) mergeSuggestionController->SetEnabled(true);
}

void TutorialUIDialog::HideAll(const GlobalContext& context) {
    if (auto* overlay = context.rootUI->GetDialog<TutorialUIDialog>()) overlay->HideAll();
}

void TutorialUIDialog::Speak(std::vector<std::string> texts, const std::string& speaker, bool tappedAway) {
    constexpr float kHeight = 430;  // canvas units that it takes at the top, below a notch
    const Rect lit = LitArea(), screen = object->WorldRect();
    const float scale = std::max(0.001f, object->ToWorld().ScaleFactor());
    const float top = screen.min.y + screen.Size().y * SafeAreaSetter::GetScreenAreaNormalized().max.y;
    const float above = (top - lit.max.y) / scale, below = (lit.min.y - screen.min.y) / scale;
    const bool isLit = lit.Size().x > 0;
    const bool atBottom = isLit && above < kHeight && below > above;
    isTappedAway = tappedAway;
    messageBubble->ShowMessages(std::move(texts), speaker,
                                {.bubblePosition = atBottom ? BubblePosition::Bottom : BubblePosition::Top,
                                 .showBackground = tappedAway && !isLit});
    messageBubble->SetManualCloseEnabled(tappedAway);
}
bool TutorialUIDialog::IsSpeaking() const {
    return messageBubble->IsSpeaking();
}
void TutorialUIDialog::OnTapRefused() {
    if (isTappedAway) messageBubble->OnClick();
}

// ---- Where its targets are

static bool IsShown(const Ref<Object>& element) {
    return element && element->IsActiveInTree();
}

Rect TutorialUIDialog::LitArea() const {
    Rect lit;
    const auto add = [&](const Ref<Object>& element) {
        if (!IsShown(element)) return;
        const Rect rect = element->WorldRect();
        const bool isFirst = lit.Size().x <= 0;
        lit = isFirst ? rect
                      : Rect{{std::min(lit.min.x, rect.min.x), std::min(lit.min.y, rect.min.y)},
                             {std::max(lit.max.x, rect.max.x), std::max(lit.max.y, rect.max.y)}};
    };
    for (const Ref<Object>& element : guide.area) add(element);
    if (guide.gesture != Guide::Drag || guide.area.empty()) {
        for (const Ref<Object>& element : guide.targets) add(element);
    }
    return lit;
}

// An active target may be out of reach: pages that are not shown, and what has been scrolled away, count as active.
bool TutorialUIDialog::IsReachable(const Object& target) const {
    const auto* control = target.Get<Control>();
    if (control && !control->IsInteractable()) return false;
    const Vec2 place = target.WorldRect().Center();
    for (const Object* above = &target; above; above = above->Parent()) {
        const auto* group = above->Get<Group>();
        if (group && group->IsEnabled() && !group->catchesTouches) return false;
        if (above->Get<Mask>() && !above->WorldRect().Contains(place)) return false;
    }
    return object->WorldRect().Contains(place);
}

bool TutorialUIDialog::HasPopupAbove() const {
    for (const auto& sibling : object->Parent()->Children()) {
        if (sibling->SiblingIndex() > object->SiblingIndex() && sibling->IsActive() && sibling->Get<UIDialog>())
            return true;
    }
    return false;
}

bool TutorialUIDialog::IsOutOfReach() const {
    constexpr float kPatience = 1.5f;  // seconds: buttons are off and pages move for a moment
    return secondsOutOfReach > kPatience || !std::all_of(guide.targets.begin(), guide.targets.end(), IsShown);
}

// ---- Each frame

void TutorialUIDialog::OnFrame(float seconds) {
    const bool isFree = !clickBlocker->object->IsActive();
    const bool hasFaded = highlightWindow->HasFaded() && circularHighlightWindow->HasFaded();
    if (isFree && hasFaded && !messageBubble->IsSpeaking()) return Hide();
    const auto isReachable = [this](const Ref<Object>& target) { return IsShown(target) && IsReachable(*target); };
    const bool isReached = std::all_of(guide.targets.begin(), guide.targets.end(), isReachable) &&
                           (!guide.isPossible || guide.isPossible());
    secondsOutOfReach = isReached || HasPopupAbove() ? 0 : secondsOutOfReach + seconds;
}
void TutorialUIDialog::OnLateFrame(float) {
    if (isGuiding) Follow();
}

void TutorialUIDialog::Follow() {
    constexpr float kRound = 1.3f;  // what is longer than that is lit by a rectangle
    const Rect lit = LitArea();
    const Vec2 size = lit.Size();
    if (size.x <= 0 || size.y <= 0) return;
    const bool isRound = guide.area.empty() && size.x < size.y * kRound && size.y < size.x * kRound;
    (isRound ? circularHighlightWindow : highlightWindow)->HighlightArea(lit, isRound);
    const bool isHandDue = guide.gesture != Guide::Look && Time::Seconds() >= handDue;
    if (!isHandDue || !std::all_of(guide.targets.begin(), guide.targets.end(), IsShown)) return;
    Object& target = *guide.targets.front();
    if (guide.gesture == Guide::Drag) {
        return directionIndicator->Follow(target.WorldRect().Center(), guide.targets.back()->WorldRect().Center());
    }
    const Ref<TutorialPointer>& hand = guide.gesture == Guide::Tap ? pointer : doubleClickPointer;
    hand->ShowPointer(target);
    hand->UpdatePointerPosition(target);
}
