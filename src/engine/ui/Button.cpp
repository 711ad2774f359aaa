#include "engine/ui/Button.h"

#include "engine/template/Fields.h"

UI_TEMPLATE(CustomButton, label, interactable)

void CustomButton::SetText(std::string text) {
    if (Text* shown = label.get()) shown->SetText(std::move(text));
}

bool CustomButton::IsInteractable() const {
    if (!interactable) return false;
    for (const Object* above = object; above; above = above->Parent()) {
        if (above->group && !above->group->interactable) return false;
    }
    return true;
}

// Pressed buttons give way a little. The press stays beside what clips do, as those write the pose.
void CustomButton::OnPointerDown(const PointerEvent&) {
    if (pressed || !IsInteractable()) return;
    pressed = true;
    object->SetScale(object->GetPlacement().scale * kPressedScale);
}
void CustomButton::OnPointerUp(const PointerEvent&) {
    if (!pressed) return;
    pressed = false;
    object->SetScale(object->GetPlacement().scale / kPressedScale);
}
void CustomButton::OnPointerClick(const PointerEvent&) {
    if (IsInteractable()) {
        onClick();
    } else {
        onClickWhileDisabled();
    }
}
