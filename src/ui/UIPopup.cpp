#include "ui/UIPopup.h"

#include "app/LocalisationRepository.h"
#include "engine/scene/Scene.h"
#include "engine/template/Values.h"

UI_TEMPLATE(UIPopup, titleObjects, belowPopupObjects, abovePopupObjects, maskedBackgroundGraphics, backgroundImage)
UI_CALLS(UIPopup, Close)

std::string UIPopup::Translate(const std::string& key) const {
    return globalContext->localisation->GetTranslation(key);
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
    for (const Action& action : actions) RunGuarded("close action", this, [&] { action(); });
    StopAllRoutines();
}
