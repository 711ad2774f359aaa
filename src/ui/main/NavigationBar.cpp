#include "ui/main/NavigationBar.h"

#include "codec/Codec.h"
#include "engine/ui/Button.h"
#include "ui/effects/TransformAnimationPlayer.h"
#include "ui/effects/UIPositionAnimator.h"
#include "ui/widgets/lists/ListItemAnimator.h"

UI_TEMPLATE(NavigationBarButton, mainDialogPageType, button, pageObjectParent, iconObject, animationPlayer,
            activeAnimIndex, inactiveAnimIndex)
UI_TEMPLATE(NavigationBar, navigationButtons, selectionIndicatorPositioner, activeSize, inactiveSize)

// ---- A button

MainDialogPageType NavigationBarButton::PageType() const {
    return protobuf::Parse<MainDialogPageType>(mainDialogPageType).value_or(MainDialogPageType::None);
}

void NavigationBarButton::Init(bool selected, Sizes buttonSizes, Callback<NavigationBarButton&> onClick) {
    sizes = buttonSizes;
    active = selected;
    object->SetWidth(selected ? sizes.active : sizes.inactive);
    if (selected) {
        animationPlayer->Play(activeAnimIndex);
    } else {
        animationPlayer->Stop();
    }
    button->SetAction({this, [this, onClick = std::move(onClick)] { onClick(*this); }});
    RefreshIconVisibility();
}

void NavigationBarButton::SetActive(bool selected) {
    object->Get<ListItemAnimator>()->SetSize(selected ? sizes.active : sizes.inactive);
    if (selected != active) animationPlayer->Play(selected ? activeAnimIndex : inactiveAnimIndex);
    active = selected;
    RefreshIconVisibility();
}

void NavigationBarButton::SetPageObjectsOnButton(Object& pageObjects, bool show) {
    if (pageObject) pageObject->Destroy();
    pageObject = &pageObjects;
    pageObjects.SetParent(*pageObjectParent);
    SetShowPageObjectsOnButton(show);
}
void NavigationBarButton::SetShowPageObjectsOnButton(bool show) {
    showPageObjectsOnButton = show;
    RefreshIconVisibility();
}
void NavigationBarButton::RefreshIconVisibility() {
    const bool replaced = active && pageObject && showPageObjectsOnButton;
    iconObject->SetActive(!replaced);
    pageObjectParent->SetActive(replaced);
}

// ---- The bar

void NavigationBar::Init(MainDialogPageType defaultPageType, Clicked whenClicked) {
    onClick = std::move(whenClicked);
    selectedButtonIndex = -1;
    for (size_t i = 0; i < navigationButtons.size(); ++i) {
        NavigationBarButton& button = *navigationButtons[i];
        const bool selected = selectedButtonIndex < 0 && button.PageType() == defaultPageType;
        if (selected) selectedButtonIndex = static_cast<int>(i);
        button.Init(
            selected, {activeSize, inactiveSize},
            Callback<NavigationBarButton&>(this, [this](NavigationBarButton& clicked) { OnButtonClicked(clicked); }));
    }
    MoveIndicator(false);
}

NavigationBarButton* NavigationBar::GetButtonByType(MainDialogPageType pageType) const {
    for (const auto& button : navigationButtons) {
        if (button->PageType() == pageType) return button.get();
    }
    return nullptr;
}

// The buttons before the selected one are all narrow.
void NavigationBar::MoveIndicator(bool animated) {
    Object& indicator = *selectionIndicatorPositioner->object;
    indicator.SetActive(selectedButtonIndex >= 0);
    indicator.SetWidth(activeSize);
    const Vec2 place{inactiveSize * static_cast<float>(std::max(selectedButtonIndex, 0)),
                     indicator.GetPlacement().position.y};
    selectionIndicatorPositioner->Stop(false);
    if (animated) {
        selectionIndicatorPositioner->AnimatePosition(place, {}, true);
    } else {
        selectionIndicatorPositioner->SetPositionLocal(place);
    }
}

void NavigationBar::Select(int index) {
    selectedButtonIndex = index;
    for (size_t i = 0; i < navigationButtons.size(); ++i) {
        navigationButtons[i]->SetActive(static_cast<int>(i) == index);
    }
    MoveIndicator(true);
}

// A page that spins or builds is left as soon as it lets go: nobody has to tap twice.
void NavigationBar::OnButtonClicked(NavigationBarButton& clickedButton) {
    const MainDialogPageType wanted = clickedButton.PageType();
    TakeAwaited();
    if (Go(wanted)) return;
    awaited = wanted;
    waiting = StartRoutine(GoWhenFree());
}
MainDialogPageType NavigationBar::TakeAwaited() {
    waiting.Stop();
    return std::exchange(awaited, MainDialogPageType::None);
}
bool NavigationBar::Go(MainDialogPageType wanted) {
    const MainDialogPageType previous =
        selectedButtonIndex < 0 ? MainDialogPageType::None : navigationButtons[selectedButtonIndex]->PageType();
    const bool changed = onClick(wanted);
    if (changed) SetPageWithoutCallbacks(wanted);
    onNavigationButtonClicked(wanted, previous, changed);
    return changed || wanted == previous;
}
Routine NavigationBar::GoWhenFree() {
    constexpr double kPatienceSeconds = 10;  // reels may wait for a late answer
    if (co_await Until([this] { return onClick(awaited); }, 0, kPatienceSeconds)) SetPageWithoutCallbacks(awaited);
    awaited = MainDialogPageType::None;
}

void NavigationBar::SetPageWithoutCallbacks(MainDialogPageType pageType) {
    for (size_t i = 0; i < navigationButtons.size(); ++i) {
        if (navigationButtons[i]->PageType() != pageType) continue;
        if (static_cast<int>(i) != selectedButtonIndex) Select(static_cast<int>(i));
        return;
    }
}
