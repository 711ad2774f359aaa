#include "app/GameReloader.h"
#include "config/GameConfig.h"
#include "devtools/console/DebugConsole.h"
#include "game/lands/LandViewPage.h"
#include "schema/land_progress.h"
#include "ui/MainDialog.h"

namespace {

void GoToNextLand(DebugConsole& console) {
    const int32_t land = console.Player().coreInfo->landProgress->landNumber;
    if (const LandTemplate* next = console.Context().Config().GetNextLandTemplate(land)) console.MoveToLand(*next);
    console.Tell("player/MoveToNextLand");
}

void DestroyLand(DebugConsole& console) {
    LandProgressTO& progress = *console.Player().coreInfo->landProgress;
    const LandTemplate* land = console.Context().Config().GetLandById(progress.landNumber);
    const MainDialog* main = console.Main();
    auto* page = main ? main->GetPage<LandViewPage>() : nullptr;
    for (LandFeatureProgressTO& built : progress.featureProgress) {
        if (built.levelNumber < 0) continue;
        built.destroyed = true;
        const LandFeatureTemplate* feature = land ? land->GetLandFeatureByOrder(built.featureOrderNumber) : nullptr;
        if (page && feature) page->ReceiveAttack(feature->id.str());
    }
    console.SaveMockPlayer();
    console.Tell("player/DestroyAllBuildings");
}

// The server builds them in its own record, which comes with a new login.
void UpgradeFeatures(DebugConsole& console) {
    console.SaveMockPlayer();
    console.Tell("player/upgradeLandFeatures");
    console.Context().gameReloader->ReloadGame(
        "",
        {.causedByRequest = GameRequestType::Poll, .lastRequestSent = GameRequestType::Poll, .closeAllDialogs = false});
}

constexpr ConsoleEntry kLandEntries[] = {
    {"Land/UpgradeLand", GoToNextLand},
    {"Land/UpgradeLand x10", [](DebugConsole& console) { console.JumpLand(10); }},
    {"Land/UpgradeLand x50", [](DebugConsole& console) { console.JumpLand(50); }},
    {"Land/DestroyLand", DestroyLand},
    {"Land/UpgradeFeatures", UpgradeFeatures},
};

}  // namespace

void AddLandEntries(DebugConsole& console) {
    console.Add(kLandEntries);
}
