// The first time that the player sees the own map, the builder tells what it is for, and a hand shows the numbers.
#include "config/GameConfigConstants.h"
#include "engine/ui/Toggle.h"
#include "game/maps/WorldMapDialog.h"
#include "model/PlayerService.h"
#include "tutorial/TutorialProgress.h"
#include "tutorial/TutorialSteps.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

namespace {

class WorldMapLesson final : public TutorialSteps {
public:
    explicit WorldMapLesson(GlobalContext& context) : TutorialSteps(context) {}
    ~WorldMapLesson() { LetPlay(); }  // also when the map closes in the middle of it

    Routine Run(Ref<CustomButton> numbers) {
        constexpr double kSecondsToLook = 0.7;
        co_await Pause(kSecondsToLook);
        co_await Talk("Tutorial_WorldMap_Intro", "Tutorial_WorldMap_Explanation");
        for (int tap = 0; tap < 2; ++tap) {
            if (!co_await Press(numbers, "Tutorial_WorldMap_ViewProgress")) co_return;
        }
    }
};

}  // namespace

void WorldMapDialog::MayExplain() {
    const PlayerGameDataTO& player = *globalContext->player->gameData;
    const bool isKnown =
        PlayerService::HasCompletedTutorialFlag(player, GameConfigConstants::UseWorldMapTutorialFlag) ||
        PlayerService::DidPlayerSkipTutorial(player);
    if (!isKnown && !isLevelUpScene && !otherPlayerData) StartRoutine(Explain());
}

Routine WorldMapDialog::Explain() {
    const auto mayBegin = [this] {  // what greets the player after a login comes first
        const RootUI& rootUI = *globalContext->rootUI;
        if (!isOnLandPage) return rootUI.IsTopDialog(GetDialogID()) && rootUI.IsPlayerFree();
        return rootUI.GetMainDialog()->CurrentPageType() == MainDialogPageType::Land &&
               TutorialSteps::MayLessonBegin(*globalContext);
    };
    constexpr double kSecondsBetween = 0.2;  // not at the very moment in which something else ends
    co_await Until(std::ref(mayBegin), kSecondsBetween);
    if (closing) co_return;
    isExplaining = true;
    WorldMapLesson lesson(*globalContext);
    co_await lesson.Run(viewNumbersButton);
    EndExplanation();
}

// The lesson does not come again, even if the player closes the map in the middle of it.
void WorldMapDialog::EndExplanation() {
    if (!std::exchange(isExplaining, false)) return;
    TutorialProgress::CompleteTutorialFlag(
        *globalContext->player->gameData, GameConfigConstants::UseWorldMapTutorialFlag, *globalContext->gameRpcService);
}
