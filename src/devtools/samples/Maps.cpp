#include "config/GameConfig.h"
#include "devtools/LookSamples.h"
#include "game/lands/PlayerLandDialog.h"
#include "game/maps/ExplorationMapDialog.h"
#include "game/maps/WorldMapDialog.h"
#include "schema/land_progress.h"

LOOK_SAMPLE(WorldMap, "UI/MapDialog/WorldMapDialog_1",
            [](GlobalContext& context, const std::string&) { WorldMapDialog::ShowMap(context); })
LOOK_SAMPLE(FriendsMap, "Samples/Adventure/FriendsMap", [](GlobalContext& context, const std::string&) {
    auto friendly = protobuf::Make<PlayerTO>();
    friendly->playerId = "captain-rust";
    friendly->coreInfo = protobuf::Make<PlayerCoreTO>();
    friendly->coreInfo->playerName = "Captain Rust";
    friendly->coreInfo->playerIcon = "portrait_03";
    friendly->coreInfo->landProgress = protobuf::Make<LandProgressTO>();
    LandProgressTO& progress = *friendly->coreInfo->landProgress;
    progress.landNumber = 17;
    for (int building = 0; building < 5; ++building) {
        progress.GetOrCreateLandFeatureProgress(building).levelNumber = building;
    }
    WorldMapDialog::ShowMapOf(context, friendly);
})
LOOK_SAMPLE(ExplorationMap, "UI/ExplorationMap/ExplorationMap", [](GlobalContext& context, const std::string&) {
    const auto view = [&context](int32_t land) {
        context.rootUI->Open<PlayerLandDialog>(Known(context.Config().GetLandById(land)));
    };
    context.rootUI->Open<ExplorationMapDialog>(
        ExplorationMapDialog::Opening{.landNumber = 48, .onViewLevelClicked = {&context, view}});
})
