#include "ui/widgets/controls/Spinners.h"

#include "engine/ui/Button.h"

UI_TEMPLATE(PointerEventTrigger)
UI_TEMPLATE(IntSpinner, reduceValueButton, increaseValueButton, valueDisplay, m_MinValue, m_MaxValue, m_Value,
            increment, loop)
UI_TEMPLATE(TextSpinner)

void IntSpinner::OnCreated() {
    auto* reduce = reduceValueButton->object->Add<PointerEventTrigger>();
    reduce->onPointerDown.Add<&IntSpinner::OnReduceButtonPointerDown>(this);
    reduce->onPointerUp.Add<&IntSpinner::OnReduceButtonPointerUp>(this);
    auto* increase = increaseValueButton->object->Add<PointerEventTrigger>();
    increase->onPointerDown.Add<&IntSpinner::OnIncreaseButtonPointerDown>(this);
    increase->onPointerUp.Add<&IntSpinner::OnIncreaseButtonPointerUp>(this);
}
void IntSpinner::OnStart() {
    m_Value = std::clamp(m_Value, m_MinValue, std::max(m_MinValue, m_MaxValue));
    DisplayValue();
    RefreshButtons();
}
void IntSpinner::OnDisabled() {
    EndScrolling();
}

bool IntSpinner::SetValue(int newValue, bool invokeCallbacks) {
    if (newValue == m_Value || newValue < m_MinValue || newValue > m_MaxValue) return false;
    Change(newValue, invokeCallbacks);
    return true;
}
void IntSpinner::Change(int newValue, bool invokeCallbacks) {
    m_Value = newValue;
    DisplayValue();
    RefreshButtons();
    if (invokeCallbacks) onValueChanged(m_Value);
}

void IntSpinner::SetMinValue(int minValue) {
    m_MinValue = minValue;
    if (m_Value < minValue) Change(minValue, true);
    RefreshButtons();
}
void IntSpinner::SetMaxValue(int maxValue) {
    m_MaxValue = maxValue;
    if (m_Value > maxValue) Change(maxValue, true);
    RefreshButtons();
}

void IntSpinner::DisplayValue() {
    ShowText(std::to_string(m_Value));
}
void IntSpinner::ShowText(const std::string& text) const {
    if (Text* label = valueDisplay.get()) label->SetText(text);
}

void IntSpinner::ToggleInteractable(bool on) {
    run.isEditable = on;
    RefreshButtons();
}
void IntSpinner::RefreshButtons() {
    reduceValueButton->SetInteractable(run.isEditable && (m_Value > m_MinValue || loop));
    increaseValueButton->SetInteractable(run.isEditable && (m_Value < m_MaxValue || loop));
}

// ---- Held buttons

void IntSpinner::BeginHold(int direction) {
    run.scrolling.Stop();
    if (!loop && run.isEditable) run.scrolling = StartRoutine(Scroll(direction));
}

Routine IntSpinner::Scroll(int direction) {
    co_await Wait{ScrollDelay};
    run.isScrolling = true;
    while (run.isEditable && SetValue(m_Value + direction)) co_await Wait{1 / MaxChangesPerSecond};
}

void IntSpinner::EndHold(const PointerEvent& event, int direction) {
    const bool isTap = run.isEditable && !run.isScrolling && !event.dragging;
    EndScrolling();
    if (!isTap) return;
    const int next = m_Value + direction * increment;
    if (next >= m_MinValue && next <= m_MaxValue) {
        SetValue(next);
    } else if (loop) {
        SetValue(direction > 0 ? m_MinValue : m_MaxValue);
    }
}

void IntSpinner::EndScrolling() {
    run.scrolling.Stop();
    run.isScrolling = false;
}

// ---- Texts

void TextSpinner::SetStringValues(std::vector<std::string> newValues) {
    stringValues = std::move(newValues);
    SetMaxValue(std::max(0, static_cast<int>(stringValues.size()) - 1));
    SetMinValue(0);
    increment = 1;
    DisplayValue();
}

std::string TextSpinner::StringValue() const {
    const auto index = static_cast<size_t>(Value());
    return index < stringValues.size() ? stringValues[index] : "";
}
