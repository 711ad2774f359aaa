// The maps while a finger moves them, on a map that shows all it can: every island awake.

#include "Bench.h"
#include "NewGame.h"
#include "app/GlobalContext.h"
#include "devtools/GameRun.h"
#include "devtools/Look.h"
#include "engine/ui/ScrollView.h"
#include "game/maps/ExplorationMapDialog.h"
#include "game/maps/WorldMapDialog.h"
#include "schema/land_progress.h"
#include "schema/player.h"
#include "ui/RootUI.h"

namespace {

constexpr double kFrame = 1.0 / 60;

struct Frames {
    double median = 0, slowest = 0;
};
// Moves the map to and fro over its whole length.
Frames Pan(GameRun& run, ScrollView& map, float length) {
    constexpr int kFrames = 240;
    std::vector<double> frames;
    for (int frame = 0; frame < kFrames; ++frame) {
        const float part = static_cast<float>(std::abs(frame - kFrames / 2)) / (kFrames / 2);
        map.SetContentPosition({map.ContentPosition().x, -length * part});
        frames.push_back(Milliseconds([&] { run.GetApp().Step(kFrame); }));
    }
    std::sort(frames.begin(), frames.end());
    return {frames[frames.size() / 2], frames.back()};
}

void Maps() {
    GameRun run(NewGame());
    if (const std::string wrong = OpenScreen(run, "UI/Pages/LandPage"); !wrong.empty()) throw std::runtime_error(wrong);
    GlobalContext& context = run.Context();
    context.player->coreInfo->landProgress->landNumber = 53;
    WorldMapDialog* map = WorldMapDialog::ShowMap(context);
    if (!map) throw std::runtime_error("no map");
    run.Advance(2);
    Report("maps.quiet_frame", Median(101, [&] { return Milliseconds([&] { run.GetApp().Step(kFrame); }); }), "ms",
           0.4);
    const Frames bay = Pan(run, *map->object->GetInChildren<ScrollView>(), 1900);
    Report("maps.bay.panning", bay.median, "ms", 0.2);
    Report("maps.bay.slowest_frame", bay.slowest, "ms", 4);

    OpenScreen(run, "UI/ExplorationMap/ExplorationMap");
    run.Advance(1);
    auto* isles = context.rootUI->GetDialog<ExplorationMapDialog>("ExplorationMapDialog");
    if (!isles) throw std::runtime_error("no exploration map");
    const Frames sky = Pan(run, *isles->object->GetInChildren<ScrollView>(), 6000);
    Report("maps.isles.panning", sky.median, "ms", 0.2);
    Report("maps.isles.slowest_frame", sky.slowest, "ms", 4);
}
const BenchGroup group("maps", Maps);

}  // namespace
