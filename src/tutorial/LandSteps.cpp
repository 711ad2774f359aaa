// Steps on the player's own land.
#include "engine/ui/Button.h"
#include "game/lands/LandViewPage.h"
#include "tutorial/TutorialSteps.h"
#include "tutorial/TutorialUIDialog.h"
#include "ui/MainDialog.h"

Routine TutorialSteps::Build(std::string landFeatureId, std::string words) {
    if (!co_await GoTo(MainDialogPageType::Land)) co_await GiveUp();
    const Ref<LandViewPage> land = Main().GetPage<LandViewPage>();
    const LandBuildButton* button = land->GetBuildButtonForLandFeature(landFeatureId);
    if (!button) co_await GiveUp();
    land->ShowBuildButtonPopups();  // or the first tap only shows the prices
    if (!co_await Press(&button->GetBuildButton(), std::move(words))) co_await GiveUp();
    while (land && land->View() && land->View()->IsUpgrading()) co_await NextFrame{};
}
