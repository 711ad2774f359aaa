#include "devtools/LookSamples.h"
#include "game/maps/ExplorationMapDialog.h"
#include "game/maps/WorldMapDialog.h"

LOOK_SAMPLE(WorldMap, "UI/MapDialog/WorldMapDialog_1",
            [](GlobalContext& context, const std::string&) { WorldMapDialog::ShowMap(context); })
LOOK_SAMPLE(ExplorationMap, "UI/ExplorationMap/ExplorationMap", [](GlobalContext& context, const std::string& path) {
    context.rootUI->ShowDialogByDefault<ExplorationMapDialog>(path)->Init({.landNumber = 48});
})
