// The land page while nobody touches it: decorations move, buildings stand, on the land that costs most.

#include "Bench.h"
#include "NewGame.h"
#include "app/GlobalContext.h"
#include "devtools/GameRun.h"
#include "devtools/Look.h"
#include "game/lands/LandDecorations.h"
#include "game/lands/LandViewPage.h"
#include "schema/config.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

namespace {

constexpr double kFrame = 1.0 / 60;

// Builds all but one building up to their last level.
void BuildLand(GlobalContext& context, const LandTemplate& land) {
    LandProgressTO& progress = *context.player->coreInfo->landProgress;
    progress.landNumber = land.order;
    progress.featureProgress.clear();
    for (const LandFeatureTemplate& feature : land.landFeatures) {
        progress.GetOrCreateLandFeatureProgress(feature.featureOrder).levelNumber = feature.featureOrder == 0 ? 3 : 4;
    }
}

void QuietPage() {
    GameRun run(NewGame());
    OpenScreen(run, "UI/Pages/LandPage");
    GlobalContext& context = run.Context();
    auto* page = context.rootUI->GetMainDialog()->GetPage<LandViewPage>();
    const Object& cloud = *page->object->GetInChildren<CloudAnimator>()->object;
    const float before = cloud.pose.move.x;
    run.GetApp().Step(kFrame);
    if (cloud.pose.move.x == before) throw std::runtime_error("nothing moves on the land page");
    double slowest = 0;
    std::string where;
    for (const LandTemplate& land : context.Config().lands) {
        BuildLand(context, land);
        page->RefreshLandView(true);
        run.Advance(1);
        const double frame = Median(101, [&] { return Milliseconds([&] { run.GetApp().Step(kFrame); }); });
        if (frame <= slowest) continue;
        slowest = frame;
        where = land.prefab.str();
    }
    Report("lands.quiet_page." + where, slowest, "ms", 0.2);
}
const BenchGroup group("lands", QuietPage);

}  // namespace
