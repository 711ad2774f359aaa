#include "ui/widgets/controls/UIEventTrackers.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "engine/device/Time.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Toggle.h"
#include "ui/RootUI.h"

UI_TEMPLATE(ButtonPressEventTracker, buttonName, attributes, limitFrequency, reportDisabledPress)
UI_TEMPLATE(UIEventTracker, eventName)

namespace {

// Null: nobody has logged in yet.
const AnalyticsHelper* Analytics(const Object& object) {
    const RootUI* rootUI = object.GetInParents<RootUI>();
    return rootUI && rootUI->Context() ? rootUI->Context()->analyticsHelper.get() : nullptr;
}

}  // namespace

std::string ReportedName(const Component& screen) {
    return screen.object->name.empty() ? screen.TypeName() : screen.object->name;
}

void ButtonPressEventTracker::OnPointerClick(PointerEvent&) {
    constexpr double kMinEventFrequency = 0.5;
    const auto* button = object->Get<Control>();
    if (!button || buttonName.empty() || (!reportDisabledPress && !button->IsInteractable())) return;
    const double now = Time::Seconds();
    if (limitFrequency && lastPressTime >= 0 && now < lastPressTime + kMinEventFrequency) return;
    lastPressTime = now;
    if (const AnalyticsHelper* analytics = Analytics(*object)) {
        analytics->LogUIButtonPress(buttonName, button->IsInteractable(), attributes);
    }
}

void UIEventTracker::OnStart() {
    if (auto* toggle = object->Get<Toggle>()) toggle->onChanged.Add<&UIEventTracker::ReportSwitch>(this);
    if (auto* dropdown = object->Get<Dropdown>()) dropdown->onChanged.Add<&UIEventTracker::ReportChoice>(this);
}
void UIEventTracker::OnPointerClick(PointerEvent&) {
    const auto* button = object->Get<CustomButton>();
    const bool hasValue = object->Get<Toggle>() || object->Get<Dropdown>();
    if (button && button->IsInteractable() && !hasValue) ReportUIEvent({});
}
void UIEventTracker::ReportUIEvent(const std::optional<EventValue>& value) const {
    const AnalyticsHelper* analytics = Analytics(*object);
    if (analytics && !eventName.empty()) analytics->LogUIEvent(eventName, value);
}
