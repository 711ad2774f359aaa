#include "ui/UIPopup.h"

#include "app/LocalisationRepository.h"
#include "engine/scene/Scene.h"
#include "engine/template/Fields.h"

UI_TEMPLATE(UIPopup)
UI_CALLS(UIPopup, Close)

std::string UIPopup::Translate(const std::string& key) const {
    return globalContext->localisation->GetTranslation(key);
}

void UIPopup::OnBehindPopupClicked() {
    if (CanBeClosed()) Close();
}

void UIPopup::Close() {
    const std::vector<Action> actions = std::move(onClosedActions);
    onClosedActions.clear();
    for (const Action& action : actions) RunGuarded("close action", this, [&] { action(); });
    StopAllRoutines();
}
