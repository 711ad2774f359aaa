#include "ui/UIPopup.h"

#include "engine/scene/Scene.h"
#include "engine/template/Values.h"

UI_TEMPLATE(UIPopup, title, size, frame, hasCloseButton, closesOnClickBehind, appearsAfterFrame, titleObjects,
            belowPopupObjects, abovePopupObjects, maskedBackgroundGraphics, backgroundImage)
UI_CALLS(UIPopup, Close)

bool ParseValue(PopupSize& value, std::string_view text) {
    constexpr std::pair<std::string_view, PopupSize> kNamed[] = {{"standard", UIPopup::kStandard},
                                                                 {"small", UIPopup::kSmall},
                                                                 {"large", UIPopup::kLarge},
                                                                 {"event", UIPopup::kOfEvents}};
    for (const auto& [name, size] : kNamed) {
        if (text == name) return value = size, true;
    }
    float n[3];
    const bool hasCenter = std::count(text.begin(), text.end(), ',') == 2;
    if (!ParseNumbers(text, n, hasCenter ? 3 : 2)) return false;
    value = {n[0], n[1], hasCenter ? n[2] : -1};
    return true;
}

void UIPopup::InitDependencies(GlobalContext& context) {
    ContextUser::InitDependencies(context);
    if (title.starts_with('@')) title = Translate(title.substr(1));
}

void UIPopup::OnBehindPopupClicked() {
    if (CanBeClosed()) Close();
}

void UIPopup::AddCloseAction(Action onClosed) {
    if (hasClosed) return onClosed();
    onClosedActions.push_back(std::move(onClosed));
}
void UIPopup::RemoveCloseAction(const Action& action) {
    const auto found = std::find(onClosedActions.begin(), onClosedActions.end(), action);
    if (found != onClosedActions.end()) onClosedActions.erase(found);
}

void UIPopup::Close() {
    hasClosed = true;
    const std::vector<Action> actions = std::exchange(onClosedActions, {});  // a second Close finds none
    const auto words = [this] { return std::string("Could not execute close action on popup : ") + TypeName() + ": "; };
    for (const Action& action : actions) RunGuarded(words, [&] { action(); });
    StopAllRoutines();
}
