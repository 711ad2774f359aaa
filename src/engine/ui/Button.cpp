#include "engine/ui/Button.h"

#include "engine/device/Device.h"
#include "engine/template/Fields.h"
#include "engine/ui/Curve.h"

UI_TEMPLATE(Control, interactable)
UI_TEMPLATE(CustomButton, label, pressedScale, clickSound)

void Control::SetInteractable(bool on) {
    if (on == interactable) return;
    interactable = on;
    OnInteractableChanged();
}

bool Control::IsInteractable() const {
    if (!interactable) return false;
    for (const Object* above = object; above; above = above->Parent()) {
        if (above->group && !above->group->interactable) return false;
    }
    return true;
}

void CustomButton::SetLabelText(std::string text) {
    if (Text* shown = label.get()) shown->SetText(std::move(text));
}
void CustomButton::SetSelected(bool on) {
    run.selected = on;
    UpdateState(false);
}

void CustomButton::OnPointerDown(PointerEvent& event) {
    run.pressedBy = event.pointer;
    run.pressLeft = false;
    if (IsInteractable()) {
        UpdateState(false);
    } else {
        onStateChanged(ButtonSelectionState::DisabledPressed);
    }
}
void CustomButton::OnPointerUp(PointerEvent& event) {
    if (event.pointer != run.pressedBy) return;
    run.pressedBy = -1;
    if (IsInteractable()) {
        UpdateState(false);
    } else {
        run.state = ButtonState::Disabled;
        ChangeState(run.state, false);  // again: what has seen it pressed sees it released
    }
}
void CustomButton::OnPointerClick(PointerEvent&) {
    if (IsInteractable()) {
        Sounds::Play(clickSound);
        onClick();
    } else {
        onDisabledClick();
    }
}
void CustomButton::OnPointerEnter(PointerEvent& event) {
    run.over = true;
    if (event.pointer == run.pressedBy) run.pressLeft = false;
    UpdateState(false);
}
void CustomButton::OnPointerExit(PointerEvent& event) {
    run.over = false;
    if (event.pointer == run.pressedBy) run.pressLeft = true;
    UpdateState(false);
}

// ---- States

void CustomButton::OnEnabled() {
    UpdateState(true);
}
void CustomButton::OnDisabled() {
    run.pressedBy = -1;
    run.over = false;
    run.state = ButtonState::Normal;
    if (run.scale != 1) Scale(1);
}

void CustomButton::UpdateState(bool instant) {
    const bool pressed = run.pressedBy >= 0 && !run.pressLeft;
    const ButtonState now = !IsInteractable() ? ButtonState::Disabled
                            : pressed         ? ButtonState::Pressed
                            : run.selected    ? ButtonState::Selected
                            : run.over        ? ButtonState::Highlighted
                                              : ButtonState::Normal;
    if (now == run.state) return;
    run.state = now;
    ChangeState(now, instant);
}

void CustomButton::ChangeState(ButtonState state, bool instant) {
    const float scale = state == ButtonState::Pressed ? pressedScale : 1;
    run.moving.Stop();
    if (instant || !AcceptsRoutines()) {
        if (scale != run.scale) Scale(scale);
    } else if (scale != run.scale) {
        run.moving = StartRoutine(GiveWay(scale));
    }
    constexpr ButtonSelectionState kReported[] = {ButtonSelectionState::Normal, ButtonSelectionState::Highlighted,
                                                  ButtonSelectionState::Pressed, ButtonSelectionState::Normal,
                                                  ButtonSelectionState::Disabled};
    onStateChanged(kReported[static_cast<int>(state)]);
}

// Down at once, back with a little swing.
Routine CustomButton::GiveWay(float scale) {
    const float from = run.scale, seconds = scale < from ? 0.05f : 0.18f;
    const Ease ease = scale < from ? Ease::Linear : Ease::Back;
    for (float time = 0; time < seconds;) {
        time += static_cast<float>(Time::FrameSeconds());
        Scale(from + (scale - from) * Eased(ease, std::min(1.f, time / seconds)));
        co_await NextFrame{};
    }
}

// Beside what clips do, as those write the pose, and on top of the scale that the screen gives it.
void CustomButton::Scale(float scale) {
    const Vec2 now = object->GetPlacement().scale;
    if (now != run.shown || run.scale == 1) run.rest = now;
    run.scale = scale;
    run.shown = run.rest * scale;
    object->SetScale(run.shown);
}
