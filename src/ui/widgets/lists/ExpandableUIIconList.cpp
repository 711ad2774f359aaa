#include "ui/widgets/lists/ExpandableUIIconList.h"

#include "engine/device/Time.h"
#include "engine/motion/Interpolator.h"
#include "engine/template/Fields.h"
#include "engine/ui/Button.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(ExpandableUIIconList, container, expandButton, buttonCanvasGroup, expandButtonIconOverrider, expandArrow,
            graphicChanger, maxNumIconsHiddenList, numIconsWhenCollapsed, animationDuration, pendingCloseDelay,
            alphaWithoutMore)

void ExpandableUIIconList::OnStart() {
    expandButton->SetAction<&ExpandableUIIconList::ToggleExpansion>(this);
}

Object& ExpandableUIIconList::ButtonParent() const {
    return *buttonCanvasGroup->object;
}

void ExpandableUIIconList::OnEnabled() {
    if (std::exchange(isToBeMeasured, false)) RefreshSize();
}

float ExpandableUIIconList::HeightOf(int icons) const {
    const LayoutGroup& column = *container->Get<LayoutGroup>();
    const float icon = container->Children().front()->Height().value, count = static_cast<float>(icons);
    return icon * count + expandButton->object->Size().y + column.Gap() * (count - 1) + column.Padding().top +
           column.Padding().bottom;
}
void ExpandableUIIconList::SetHeight(float height) {
    object->SetHeight(height);
}

void ExpandableUIIconList::RefreshSize() {
    const auto& icons = container->Children();
    const int active =
        static_cast<int>(std::count_if(icons.begin(), icons.end(), [](const auto& icon) { return icon->IsActive(); }));
    resizing.Stop();
    AllowClosing(true);
    isClosePending = false;
    object->SetActive(active > 0);
    if (active == 0) return;
    isToBeMeasured = !object->IsActiveInTree();

    isListHidden = active <= maxNumIconsHiddenList;
    if (graphicChanger) graphicChanger.get()->SetActive(!isListHidden);
    closedHeight = HeightOf(std::min(iconsToShowWhenClosed(), active));
    openHeight = HeightOf(active);
    ShowExpanded(false);
    SetHeight(closedHeight);

    const bool expands = active > iconsToShowWhenClosed();
    buttonCanvasGroup->alpha = expands ? 1 : alphaWithoutMore;
    buttonCanvasGroup->catchesTouches = expands;
    buttonCanvasGroup->SetInteractable(expands);
    expandButton->SetInteractable(true);
}

void ExpandableUIIconList::ToggleExpansion() {
    if (!isExpanded) {
        Expand();
    } else if (allowClosing) {
        Close();
    }
}
void ExpandableUIIconList::Expand() {
    StartResize(openHeight, true);
}
void ExpandableUIIconList::Close() {
    StartResize(closedHeight, false);
    AllowClosing(true);
}
void ExpandableUIIconList::AllowClosing(bool on) {
    allowClosing = on;
    buttonCanvasGroup->catchesTouches = on;
    const auto& icons = container->Children();
    for (int i = 0; i < static_cast<int>(icons.size()); ++i) {
        const bool catches = on || !IsIconIndexHidden(i);
        auto* group = icons[i]->Get<Group>();
        if (!group && !catches) group = icons[i]->Add<Group>();
        if (group) group->catchesTouches = catches;
    }
}

void ExpandableUIIconList::StartResize(float targetHeight, bool expands) {
    resizing.Stop();
    ShowExpanded(expands);
    if (!AcceptsRoutines()) return SetHeight(targetHeight);
    expandButton->SetInteractable(false);
    resizing = StartRoutine(Resize(targetHeight));
}
void ExpandableUIIconList::ShowExpanded(bool on) {
    const bool toggles = isExpanded != on;
    isExpanded = on;
    if (expandButtonIconOverrider) expandButtonIconOverrider.get()->SetUseOverrideSprite(on);
    if (expandArrow) expandArrow.get()->SetRotation(on ? 180 : 0);
    if (toggles) onToggled();
}

bool ExpandableUIIconList::IsIconPressed() const {
    std::vector<CustomButton*> buttons;
    container->CollectInChildren(buttons);
    return std::ranges::any_of(buttons, [](const auto* button) { return button->State() == ButtonState::Pressed; });
}
Routine ExpandableUIIconList::Resize(float targetHeight) {
    const float start = object->Height().value;
    for (float progress = 0; progress < 1;) {
        while (targetHeight < start && IsIconPressed()) co_await NextFrame{};  // a pressed icon stays below the finger
        progress += Time::FramePart(animationDuration);
        SetHeight(
            Interpolator::Interpolate(start, targetHeight, std::min(progress, 1.f), InterpolationMode::EaseInOut));
        co_await NextFrame{};
    }
    expandButton->SetInteractable(true);
}

void ExpandableUIIconList::AddPendingClose() {
    isClosePending = true;
    StartRoutine(CloseLater());
}
Routine ExpandableUIIconList::CloseLater() {
    co_await Wait{pendingCloseDelay};
    if (CancelClose()) Close();
}

// Its routines have ended, so it goes at once to where they would have led.
void ExpandableUIIconList::OnDisabled() {
    if (CancelClose() || !allowClosing) {
        ShowExpanded(false);
        AllowClosing(true);
    }
    if (closedHeight > 0) SetHeight(isExpanded ? openHeight : closedHeight);
    expandButton->SetInteractable(true);
}
