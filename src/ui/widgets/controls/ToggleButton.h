// Two-state buttons, groups of which one member is on, and the pages that they open. Tabs need no code:
//
//     filters: ToggleButtonGroup+column
//       row
//         toggleButtons: tabButton title=@Standard_All m_IsOn
//         toggleButtons: tabButton title=@Standard_Free
//       tabs: UITab                                  # shown while the first button is on; may be left out
//       tabs: UITab
//
//     filters->onMemberChanged.Add<&BuildPopup::OnFilterChanged>(this);   // its number, or -1 when none is on
#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Fresh.h"
#include "engine/draw/Sprite.h"
#include "engine/template/Fields.h"

class GlobalContext;
class ToggleButtonGroup;

enum class ToggleButtonMode { View, Sprite };  // two views, or one whose picture changes
bool ParseValue(ToggleButtonMode& value, std::string_view text);

class ToggleButton : public Component {
    UI_COMPONENT(ToggleButton, Component)
public:
    Event<bool> onValueChanged;

    bool IsOn() const { return m_IsOn; }
    void Set(bool value, bool sendEvents = true);  // its group may keep it on
    bool IsInteractable() const;
    void SetInteractable(bool on);
    ToggleButtonGroup* Group() const { return m_Group.get(); }
    void SetGroup(ToggleButtonGroup* group);  // tells neither group, even when it is on
    virtual void SetLabels(const std::string& onLabel, const std::string& offLabel);
    virtual void SetAllLabels(const std::string& labelText) { SetLabels(labelText, labelText); }

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    virtual void ShowState();

    Optional<Object> selectedView, deselectedView;

private:
    friend class ToggleButtonGroup;
    void Flip();
    void SetQuietly(bool value);  // its group does not hear of it

    ToggleButtonMode toggleButtonMode = ToggleButtonMode::View;
    Sprite selectedSprite;
    Optional<Image> spriteModeImage;
    std::string selectedLabelText, deselectedLabelText;
    bool m_IsOn = false;

    Ref<ToggleButtonGroup> m_Group;
    struct Parts {
        Ref<CustomButton> selectedButton, deselectedButton;
        Ref<Text> selectedLabel, deselectedLabel;
    };
    Fresh<Parts> parts;
};

// While it is locked, only its lock is seen, and it is off.
class LockableToggleButton : public ToggleButton {
    UI_COMPONENT(LockableToggleButton, ToggleButton)
public:
    bool IsLocked() const { return m_Locked; }
    void SetLocked(bool value);
    void SetLabels(const std::string& onLabel, const std::string& offLabel) override;

protected:
    void OnCreated() override;
    void ShowState() override;

private:
    Optional<Object> lockedObject;
    bool m_Locked = false;
};

// A page that is shown while its button is on.
class UITab : public Component {
    UI_COMPONENT(UITab, Component)
public:
    Event<> onActivated;  // each time it is shown or hidden

    virtual void InitDependencies(GlobalContext&) {}
    void SetOpenTabButton(ToggleButton* button);
    ToggleButton* OpenTabButton() const { return run.openTabButton.get(); }
    virtual void OnTabChangedState(bool newState);
    virtual void UpdateActiveState();

protected:
    void OnStart() override;
    void OnEnabled() override;

private:
    friend class ToggleButtonGroup;
    void Listen(ToggleButton* button);
    void FollowButton();

    struct Running {
        Ref<ToggleButton> openTabButton;
        bool initialized = false, shouldBeActive = false;
    };
    Fresh<Running> run;
};

// Members are numbered in the order in which they stand; those that are hidden are left out.
class ToggleButtonGroup : public Component {
    UI_COMPONENT(ToggleButtonGroup, Component)
public:
    Event<int> onMemberChanged;

    bool AllowSwitchOff() const { return m_AllowSwitchOff; }
    int ToggleCount() const { return static_cast<int>(run.toggles.size()); }
    const std::vector<Ref<ToggleButton>>& ActiveToggles() const { return run.toggles; }  // on and off alike
    ToggleButton* GetToggleButtonByIndex(int index) const;                               // null beyond the ends
    bool AnyTogglesOn() const;

    void SetAllTogglesOff();
    void SetToggleOn(int toggleIndex, bool sendEvents = true);
    void HideAllToggles();
    void HideUninteractableToggles();
    void SetToggleAllLabels(int toggleIndex, const std::string& labelText);

    // Called by the members.
    void RegisterToggle(ToggleButton& toggle);
    void UnregisterToggle(ToggleButton& toggle);
    void NotifyToggleOn(ToggleButton& toggle);
    void NotifyToggleOff(ToggleButton& toggle);

protected:
    void OnCreated() override;
    void OnStart() override;

private:
    void Sort();

    std::vector<Optional<ToggleButton>> toggleButtons;  // more can be added with SetGroup
    std::vector<Optional<UITab>> tabs;                  // each opened by the toggle of the same place
    bool m_AllowSwitchOff = false;

    struct Running {
        std::vector<Ref<ToggleButton>> toggles;  // those that are active
    };
    Fresh<Running> run;
};
