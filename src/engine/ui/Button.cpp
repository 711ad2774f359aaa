#include "engine/ui/Button.h"

#include "engine/device/Time.h"
#include "engine/template/Fields.h"
#include "engine/ui/Curve.h"

UI_TEMPLATE(Control, interactable)
UI_TEMPLATE(CustomButton, label, pressedScale, clickSound, click, receiver)

void Control::SetInteractable(bool on) {
    if (on == interactable) return;
    interactable = on;
    OnInteractableChanged();
}

bool Control::IsInteractable() const {
    if (!interactable) return false;
    for (const Object* above = object; above; above = above->Parent()) {
        if (above->group && !above->group->IsInteractable()) return false;
    }
    return true;
}

void Group::SetInteractable(bool on) {
    if (on == interactable) return;
    interactable = on;
    TellControls();
}
void Group::OnEnabled() {
    if (!interactable) TellControls();
}
void Group::OnDisabled() {
    if (!interactable) TellControls();
}
void Group::TellControls() {
    std::vector<Control*> below;
    object->CollectInChildren(below, true);
    for (const Ref<Control>& control : std::vector<Ref<Control>>(below.begin(), below.end())) {
        if (control) control->OnInteractableChanged();
    }
}

void CustomButton::SetLabelText(std::string text) {
    if (Text* shown = label.get()) shown->SetText(std::move(text));
}
void CustomButton::SetSelected(bool on) {
    run.selected = on;
    UpdateState(false);
}

void CustomButton::OnPointerDown(PointerEvent& event) {
    run.presses.push_back({event.pointer});
    if (IsInteractable()) {
        UpdateState(false);
    } else {
        onStateChanged(ButtonSelectionState::DisabledPressed);
    }
}
void CustomButton::OnPointerUp(PointerEvent& event) {
    if (std::erase_if(run.presses, [&](Press& press) { return press.pointer == event.pointer; }) == 0) return;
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
    if (Press* press = PressOf(event.pointer)) press->hasLeft = false;
    UpdateState(false);
}
void CustomButton::OnPointerExit(PointerEvent& event) {
    run.over = false;
    if (Press* press = PressOf(event.pointer)) press->hasLeft = true;
    UpdateState(false);
}

CustomButton::Press* CustomButton::PressOf(int pointer) {
    const auto isIt = [pointer](const Press& press) { return press.pointer == pointer; };
    const auto found = std::find_if(run.presses.begin(), run.presses.end(), isIt);
    return found == run.presses.end() ? nullptr : &*found;
}

// ---- States

void CustomButton::OnCreated() {
    if (Component* above = receiver.get()) {
        SetAction({above, [this, above] { Operations::Find(*above, click)(*above); }});
    }
}
void CustomButton::OnEnabled() {
    UpdateState(true);
}
void CustomButton::OnDisabled() {
    run.presses.clear();
    run.over = false;
    run.state = ButtonState::Normal;
    object->pressScale = 1;
}

void CustomButton::UpdateState(bool instant) {
    const auto isOver = [](const Press& press) { return !press.hasLeft; };
    const bool pressed = std::any_of(run.presses.begin(), run.presses.end(), isOver);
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
        object->pressScale = scale;
    } else if (scale != object->pressScale) {
        run.moving = StartRoutine(GiveWay(scale));
    }
    constexpr ButtonSelectionState kReported[] = {ButtonSelectionState::Normal, ButtonSelectionState::Highlighted,
                                                  ButtonSelectionState::Pressed, ButtonSelectionState::Normal,
                                                  ButtonSelectionState::Disabled};
    onStateChanged(kReported[static_cast<int>(state)]);
}

// Down at once, back with a little swing.
Routine CustomButton::GiveWay(float scale) {
    const float from = object->pressScale, seconds = scale < from ? 0.05f : 0.18f;
    const Ease ease = scale < from ? Ease::Linear : Ease::Back;
    for (float time = 0; time < seconds;) {
        time += static_cast<float>(Time::FrameSeconds());
        object->pressScale = from + (scale - from) * Eased(ease, std::min(1.f, time / seconds));
        co_await NextFrame{};
    }
}
