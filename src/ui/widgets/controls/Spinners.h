// Picks a number, or one of several texts, with a button on either side. A tap goes one increment on, a held button
// runs.
//
//     amount: IntSpinner m_MinValue=1 m_MaxValue=20        # the theme has it as `spinner`
//
//     amount->onValueChanged.Add<&PurchasePopup::OnAmountChanged>(this);
#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Fresh.h"
#include "engine/template/Fields.h"
#include "engine/ui/Pointer.h"

// Tells a widget of presses on one of its parts.
class PointerEventTrigger : public Component, public PointerHandler {
    UI_COMPONENT(PointerEventTrigger, Component)
public:
    Event<PointerEvent&> onPointerDown, onPointerUp;
    void OnPointerDown(PointerEvent& event) override { onPointerDown(event); }
    void OnPointerUp(PointerEvent& event) override { onPointerUp(event); }
};

class IntSpinner : public Component {
    UI_COMPONENT(IntSpinner, Component)
public:
    Event<int> onValueChanged;

    int Value() const { return m_Value; }
    virtual bool SetValue(int newValue, bool invokeCallbacks = true);  // false: it is the same or beyond the ends
    int MinValue() const { return m_MinValue; }
    int MaxValue() const { return m_MaxValue; }
    void SetMinValue(int minValue);
    void SetMaxValue(int maxValue);
    void EndScrolling();
    void EnableEditing() { ToggleInteractable(true); }
    void DisableEditing() { ToggleInteractable(false); }

    static constexpr double ScrollDelay = 1, MaxChangesPerSecond = 9;

protected:
    void OnCreated() override;
    void OnStart() override;
    void OnDisabled() override;
    virtual void DisplayValue();
    void ShowText(const std::string& text) const;

    int increment = 1;

private:
    void OnReduceButtonPointerDown(PointerEvent&) { BeginHold(-1); }
    void OnReduceButtonPointerUp(PointerEvent& event) { EndHold(event, -1); }
    void OnIncreaseButtonPointerDown(PointerEvent&) { BeginHold(1); }
    void OnIncreaseButtonPointerUp(PointerEvent& event) { EndHold(event, 1); }
    void Change(int newValue, bool invokeCallbacks);
    void BeginHold(int direction);
    void EndHold(const PointerEvent& event, int direction);
    Routine Scroll(int direction);
    void ToggleInteractable(bool on);
    void RefreshButtons();

    Ref<CustomButton> reduceValueButton, increaseValueButton;
    Optional<Text> valueDisplay;
    int m_MinValue = 0, m_MaxValue = 10, m_Value = 0;
    bool loop = false;  // beyond one end comes the other; a held button does not run then

    struct Running {
        RoutineHandle scrolling;
        bool isScrolling = false, isEditable = true;
    };
    Fresh<Running> run;
};

class TextSpinner : public IntSpinner {
    UI_COMPONENT(TextSpinner, IntSpinner)
public:
    void SetStringValues(std::vector<std::string> newValues);
    std::string StringValue() const;

protected:
    void DisplayValue() override { ShowText(StringValue()); }

private:
    std::vector<std::string> stringValues;
};
