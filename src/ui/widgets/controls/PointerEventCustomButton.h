// A button that also tells when it goes down and up, such as one that can be held.
//
//     spinButton->onPointerDown.Add<&SlotPage::OnSpinHeld>(this);
#pragma once

#include "engine/ui/Button.h"

class PointerEventCustomButton : public CustomButton {
    UI_COMPONENT(PointerEventCustomButton, CustomButton)
public:
    Event<> onPointerDown;  // only while it is interactable
    Event<> onPointerUp;    // also when it was switched off under the finger

    void SpendPress() { isPressSpent = true; }  // it has done its work already: letting go is no click

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;

private:
    bool isPressSpent = false;
};

// Tells of clicks on any element; a drag is none.
class ClickEventTrigger : public Component, public PointerHandler {
    UI_COMPONENT(ClickEventTrigger, Component)
public:
    Event<> onPointerClick;
    void OnPointerClick(PointerEvent& event) override;
};

// Tells when the size of its element changes.
class UIBehaviourEventTrigger : public Component {
    UI_COMPONENT(UIBehaviourEventTrigger, Component)
public:
    Event<> onSizeChanged;

protected:
    void OnRectChanged() override { onSizeChanged(); }
};
