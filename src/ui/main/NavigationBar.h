// The bar at the bottom of the main screen, a button for each page. The selected one is wider, its picture stands out,
// and a panel slides under it. Pressing one asks the main screen, which may refuse.
#pragma once

#include <map>

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "schema/config_types.h"

class TransformAnimationPlayer;
class UIPositionAnimator;

class NavigationBarButton : public Component {
    UI_COMPONENT(NavigationBarButton, Component)
public:
    struct Sizes {
        float active = 400, inactive = 170;
    };
    void Init(bool selected, Sizes buttonSizes, Callback<NavigationBarButton&> onClick);
    void SetActive(bool selected);
    bool Active() const { return active; }
    MainDialogPageType PageType() const;
    CustomButton& Button() const { return *button; }  // lessons point at it

    // An element of the page that stands in the icon's place while the button is selected. The one before goes.
    void SetPageObjectsOnButton(Object& pageObjects, bool show);
    void SetShowPageObjectsOnButton(bool show);

private:
    void RefreshIconVisibility();

    std::string mainDialogPageType;  // a member name of MainDialogPageType
    Ref<CustomButton> button;
    Ref<Object> pageObjectParent, iconObject;
    Ref<TransformAnimationPlayer> animationPlayer;
    int activeAnimIndex = 0, inactiveAnimIndex = 1;

    Sizes sizes;
    Ref<Object> pageObject;
    bool active = false, showPageObjectsOnButton = false;
};

class NavigationBar : public Component {
    UI_COMPONENT(NavigationBar, Component)
public:
    using Clicked = std::function<bool(MainDialogPageType)>;  // whether the page has changed

    // Pressed, selected before, and whether the page has changed.
    Event<MainDialogPageType, MainDialogPageType, bool> onNavigationButtonClicked;

    void Init(MainDialogPageType defaultPageType, Clicked onClick);
    void SetPageWithoutCallbacks(MainDialogPageType pageType);
    // Returns the page that was asked for while the current one could not be left, or None. It no longer opens by
    // itself.
    MainDialogPageType TakeAwaited();
    NavigationBarButton* GetButtonByType(MainDialogPageType pageType) const;

private:
    void OnButtonClicked(NavigationBarButton& clickedButton);
    bool Go(MainDialogPageType wanted);
    Routine GoWhenFree();
    void Select(int index);
    void MoveIndicator(bool animated);

    std::vector<Ref<NavigationBarButton>> navigationButtons;  // from left to right, as the pages lie
    Ref<UIPositionAnimator> selectionIndicatorPositioner;
    float activeSize = 400, inactiveSize = 170;

    Clicked onClick;
    int selectedButtonIndex = -1;
    MainDialogPageType awaited = MainDialogPageType::None;
    RoutineHandle waiting;
};
