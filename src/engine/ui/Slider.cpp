#include "engine/ui/Slider.h"

#include "engine/template/Fields.h"

UI_TEMPLATE(Slider, fillArea, handle, value, minValue, maxValue, wholeNumbers)
UI_TEMPLATE(DragSlider)

void Slider::OnCreated() {
    ShowValue();
}

void Slider::Set(float newValue, bool notify) {
    if (wholeNumbers) newValue = std::round(newValue);
    newValue = std::clamp(newValue, minValue, std::max(minValue, maxValue));
    if (newValue == value) return;
    value = newValue;
    ShowValue();
    if (notify) onChanged(value);
}

void Slider::SetRange(float newMin, float newMax) {
    minValue = newMin;
    maxValue = newMax;
    Set(value, true);
    ShowValue();
}

float Slider::NormalizedValue() const {
    return maxValue > minValue ? (value - minValue) / (maxValue - minValue) : 0;
}

void Slider::ShowValue() {
    const float part = NormalizedValue();
    Placement placement = fillArea->GetPlacement();
    placement.anchorMax.x = placement.anchorMin.x + part * (1 - placement.anchorMin.x);
    fillArea->SetPlacement(placement);
    fillArea->SetActive(part > 0);
    if (Object* shown = handle.get()) {
        placement = shown->GetPlacement();
        shown->SetAnchors({part, placement.anchorMin.y}, {part, placement.anchorMax.y});
    }
}

// ---- Set by the player

void DragSlider::Follow(const PointerEvent& event) {
    if (!IsInteractable()) return;
    const Object& track = *FillArea().Parent();
    const float part = track.ToWorld().Inverse()(event.position).x / std::max(1.f, track.Size().x);
    Set(MinValue() + std::clamp(part, 0.f, 1.f) * (MaxValue() - MinValue()), true);
}

void DragSlider::OnPointerClick(PointerEvent& event) {
    if (!event.dragging) Follow(event);
}
void DragSlider::OnPotentialDrag(PointerEvent& event) {
    PointerInput::Tell(PointerInput::HandlerOf<DragHandler>(object->Parent()), &DragHandler::OnPotentialDrag, event);
}
void DragSlider::OnDragStart(PointerEvent& event) {  // a list that it is part of can still be scrolled
    const Vec2 way = event.position - event.pressPosition;
    if (std::abs(way.y) > std::abs(way.x)) PointerInput::HandDragOver(*object, event);
}
void DragSlider::OnDrag(PointerEvent& event) {
    Follow(event);
}
