// A land on a map: done, being built, or still to come.
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "schema/forward/config.h"

class GraphicChanger;

class LevelUIOnMap final : public Component {
    UI_COMPONENT(LevelUIOnMap, Component)
public:
    struct State {
        int32_t currentLandNumber = 1;
        bool isInteractable = false;
        int nextLandsToShow = 1;  // lands to come that show their number already
    };
    void Init(const GameConfig& config, State state, Callback<LevelUIOnMap&> onPressed);  // hides it if it has no land
    void Hide();
    void SetNumberLabelActive(bool on);
    void SetInteractable(bool on);
    void SetDamaged(bool on);  // something on it is to be repaired

    void Appear();
    void StartConstruction();
    void CompleteConstruction(Action whenFinished);
    void ChangeToCompletedGraphic();  // these two are called by the clips
    void OnLevelCompleteAnimationFinished();

    const std::string& LandId() const { return levelId; }
    int32_t LandNumber() const { return landNumber; }
    bool isUnlockedLevel() const { return landNumber <= currentLandNumber; }

private:
    std::string levelId;  // of its land
    Ref<Animator> animator;
    Ref<GraphicChanger> completedGraphicChanger, lockedGraphicChanger;
    Ref<Object> currentLandObject, repairSign, numberHolder;
    std::vector<Ref<Text>> numberTexts;
    Ref<CustomButton> levelButton;

    int32_t landNumber = 0, currentLandNumber = 0;
    bool hasNumberLabel = false;
    Action onLevelCompleteAnimationFinished;
};
