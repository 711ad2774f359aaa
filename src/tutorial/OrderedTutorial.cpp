#include "tutorial/OrderedTutorial.h"

#include "app/FlagService.h"
#include "model/PlayerHelper.h"
#include "tutorial/TutorialProgress.h"

int32_t OrderedUITutorialStage::NumCompleted() const {
    const PlayerTutorialStage* record =
        PlayerHelper::GetPlayerTutorialStage(*globalContext.player->gameData, tutorialId());
    return record ? record->stageNumber : 0;
}
bool OrderedUITutorialStage::ShouldLaunch() const {
    return NumCompleted() == initialStage() && !globalContext.flagService->GetFlag(FlagService::Flag::SkipTutorial);
}
bool OrderedUITutorialStage::IsCompleted() const {
    return NumCompleted() > initialStage();
}
void OrderedUITutorialStage::CompleteTutorialStage() {
    TutorialProgress::SetPlayerTutorialStage(*globalContext.player->gameData, tutorialId(), initialStage() + 1,
                                             *globalContext.gameRpcService);
}
