#include "game/maps/LevelUIOnMap.h"

#include "config/GameConfig.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "schema/lands.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(LevelUIOnMap, levelId, animator, completedGraphicChanger, lockedGraphicChanger, currentLandObject,
            repairSign, numberHolder, numberTexts, levelButton)
UI_CALLS(LevelUIOnMap, ChangeToCompletedGraphic, OnLevelCompleteAnimationFinished)
UI_TRIGGERS(LevelUIOnMap, animator, {"Appear", {}}, {"Start", {}},
            {"Complete", {"ChangeToCompletedGraphic", "OnLevelCompleteAnimationFinished"}})

void LevelUIOnMap::Init(const GameConfig& config, State state, Callback<LevelUIOnMap&> onPressed) {
    const auto& lands = config.GetSortedLandTemplates();
    const auto land =
        std::find_if(lands.begin(), lands.end(), [this](const auto* each) { return each->id == levelId; });
    object->SetActive(land != lands.end());
    if (land == lands.end()) return;
    landNumber = (*land)->order;
    currentLandNumber = state.currentLandNumber;
    completedGraphicChanger->SetActive(landNumber < currentLandNumber);
    lockedGraphicChanger->SetActive(!isUnlockedLevel());
    currentLandObject->SetActive(landNumber == currentLandNumber);
    SetDamaged(false);
    hasNumberLabel = landNumber <= currentLandNumber + state.nextLandsToShow;
    for (const auto& text : numberTexts) text->SetText(std::to_string(landNumber));
    SetNumberLabelActive(false);
    levelButton->SetAction({this, [this, onPressed] { onPressed(*this); }});
    SetInteractable(state.isInteractable);
}

void LevelUIOnMap::Hide() {
    landNumber = 0;
    object->SetActive(false);
}

void LevelUIOnMap::SetNumberLabelActive(bool on) {
    numberHolder->SetActive(on && hasNumberLabel);
}
void LevelUIOnMap::SetInteractable(bool on) {
    levelButton->object->SetActive(on && isUnlockedLevel());
}
void LevelUIOnMap::SetDamaged(bool on) {
    repairSign->SetActive(on);
}

void LevelUIOnMap::Appear() {
    animator->SetTrigger("Appear");
}
void LevelUIOnMap::StartConstruction() {
    animator->SetTrigger("Start");
    completedGraphicChanger->SetActive(false);
    lockedGraphicChanger->SetActive(false);
    currentLandObject->SetActive(true);
}
void LevelUIOnMap::CompleteConstruction(Action whenFinished) {
    onLevelCompleteAnimationFinished = std::move(whenFinished);
    animator->SetTrigger("Complete");
}
void LevelUIOnMap::ChangeToCompletedGraphic() {
    completedGraphicChanger->SetActive(true);
    currentLandObject->SetActive(false);
}
void LevelUIOnMap::OnLevelCompleteAnimationFinished() {
    std::exchange(onLevelCompleteAnimationFinished, {})();
}
