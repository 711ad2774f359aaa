#include "devtools/LookSamples.h"
#include "game/maps/WorldMapDialog.h"

LOOK_SAMPLE(WorldMap, "UI/MapDialog/WorldMapDialog_1",
            [](GlobalContext& context, const std::string&) { WorldMapDialog::ShowMap(context); })
