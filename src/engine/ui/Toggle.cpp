#include "engine/ui/Toggle.h"

#include "engine/device/Time.h"
#include "engine/template/Fields.h"

UI_TEMPLATE(Toggle, knob, onLook, on)

void Toggle::SetOnSilently(bool value) {
    if (value == on) return;
    on = value;
    run.sliding.Stop();
    if (AcceptsRoutines()) run.sliding = StartRoutine(Slide());  // else OnEnabled shows it as it is
}
void Toggle::SetOn(bool value) {
    if (value == on) return;
    SetOnSilently(value);
    onChanged(on);
}

void Toggle::OnPointerClick(PointerEvent& event) {
    if (IsInteractable()) SetOn(!on);  // before its sound, as it may be the switch of all sounds
    CustomButton::OnPointerClick(event);
}

void Toggle::OnEnabled() {
    CustomButton::OnEnabled();
    Show(on ? 1 : 0);
}

Routine Toggle::Slide() {
    constexpr float kSeconds = 0.25f;
    const float target = on ? 1 : 0;
    while (run.shown != target) {
        const float step = Time::FramePart(kSeconds);
        Show(std::clamp(target, run.shown - step, run.shown + step));
        co_await NextFrame{};
    }
}

void Toggle::Show(float part) {
    run.shown = part;
    const float eased = part * part * (3 - 2 * part);
    if (Object* look = onLook.get()) look->pose.alpha = eased;
    if (Object* moved = knob.get()) {  // the pivot moves with the anchor, so the knob stays within the track
        Placement place = moved->GetPlacement();
        place.anchorMin.x = place.anchorMax.x = place.pivot.x = eased;
        moved->SetPlacement(place);
    }
}
