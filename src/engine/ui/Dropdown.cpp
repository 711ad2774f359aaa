#include "engine/ui/Dropdown.h"

#include "engine/template/Lists.h"

UI_TEMPLATE(DropdownOption, mark)
UI_TEMPLATE(Dropdown, list, outside, panel, rows, option, options, value, shortest, longest, panelPad)

bool ParseValue(OptionTexts& value, std::string_view text) {
    ParseList(value.all, text);
    return true;
}

void DropdownOption::Show(const std::string& text, bool chosen) {
    SetLabelText(text);
    SetSelected(chosen);
    if (Object* shown = mark.get()) shown->SetActive(chosen);
}

void Dropdown::OnCreated() {
    outside->SetAction<&Dropdown::Close>(this);
    SetValueSilently(value);
}

void Dropdown::SetOptions(std::vector<std::string> texts) {
    Close();
    options.all = std::move(texts);
    SetValueSilently(value);
}
void Dropdown::SetValueSilently(int index) {
    value = std::clamp(index, 0, std::max(0, static_cast<int>(options.all.size()) - 1));
    SetLabelText(options.all.empty() ? "" : options.all[static_cast<size_t>(value)]);
}
void Dropdown::SetValue(int index) {
    const int before = value;
    SetValueSilently(index);
    if (value != before) onChanged(value);
}

void Dropdown::OnPointerClick(PointerEvent& event) {
    if (IsOpen()) return;  // a tap between two rows
    CustomButton::OnPointerClick(event);
    if (IsInteractable() && !event.dragging) Open();
}

void Dropdown::Open() {
    if (IsOpen() || options.all.empty()) return;
    list->SetActive(true);
    for (int i = 0; i < static_cast<int>(options.all.size()); ++i) {
        DropdownOption* row = option.Instantiate(rows.get());
        ShowOption(*row, i);
        row->SetAction({this, [this, i] { ChooseOption(i); }});
    }
    PlacePanel();
}

void Dropdown::ShowOption(DropdownOption& row, int index) {
    row.Show(options.all[static_cast<size_t>(index)], index == value);
}
void Dropdown::ChooseOption(int index) {
    Close();
    SetValue(index);
}

void Dropdown::Close() {
    if (!IsOpen()) return;
    rows->DestroyChildren();
    list->SetActive(false);
}
void Dropdown::OnDisabled() {
    Close();
    CustomButton::OnDisabled();
}

// Below the field, or above it where the screen ends.
void Dropdown::PlacePanel() {
    const float height = std::clamp(rows->Size().y + panelPad.top + panelPad.bottom, shortest, longest);
    Placement place = panel->GetPlacement();
    const float gap = std::abs(place.position.y);
    place.anchorMin.y = place.anchorMax.y = 0;
    place.pivot.y = 1;
    place.position.y = -gap;
    panel->SetHeight(height);
    panel->SetPlacement(place);
    if (panel->WorldRect().min.y >= 0) return;
    place.anchorMin.y = place.anchorMax.y = 1;
    place.pivot.y = 0;
    place.position.y = gap;
    panel->SetPlacement(place);
}
