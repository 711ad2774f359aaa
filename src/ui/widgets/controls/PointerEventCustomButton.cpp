#include "ui/widgets/controls/PointerEventCustomButton.h"

#include "engine/template/Fields.h"

UI_TEMPLATE(PointerEventCustomButton)
UI_TEMPLATE(ClickEventTrigger)
UI_TEMPLATE(UIBehaviourEventTrigger)

void PointerEventCustomButton::OnPointerDown(PointerEvent& event) {
    isPressSpent = false;
    if (!IsInteractable()) return;
    CustomButton::OnPointerDown(event);
    onPointerDown();
}
void PointerEventCustomButton::OnPointerUp(PointerEvent& event) {
    CustomButton::OnPointerUp(event);
    onPointerUp();
}
void PointerEventCustomButton::OnPointerClick(PointerEvent& event) {
    if (!std::exchange(isPressSpent, false)) CustomButton::OnPointerClick(event);
}

void ClickEventTrigger::OnPointerClick(PointerEvent& event) {
    if (!event.dragging) onPointerClick();
}
