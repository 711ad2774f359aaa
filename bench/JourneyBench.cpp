// The Snow Trail where most moves at once: a jump over several floes with prizes, and three hits on the dragon.

#include "Bench.h"
#include "NewGame.h"
#include "app/GlobalContext.h"
#include "config/GameConfigHandler.h"
#include "devtools/GameRun.h"
#include "devtools/Look.h"
#include "events/base/EventRun.h"
#include "events/journey/PlatformGameDialog.h"
#include "offline/NextResults.h"
#include "schema/event_games.h"
#include "schema/land_progress.h"
#include "schema/progress.h"
#include "schema/schedule.h"
#include "start/MockGameRpcService.h"

namespace {

double SlowestFrameOfTurn(GameRun& run, int32_t from, int32_t amount) {
    constexpr double kFrame = 1.0 / 60, kTurnSeconds = 8;
    GlobalContext& context = run.Context();
    const auto& event = dynamic_cast<const PlatformActions::Game&>(*context.Config().GetMetaGameById("Christmas"));
    MetaGameProgress& progress = ProgressOf(context, event);
    progress.lastClaimedLevel = from;
    progress.roundsProgress.clear();
    context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, event.associatedCurrency, 1);
    dynamic_cast<MockGameRpcService&>(*context.gameRpcService).memory.Of<NextResults>().platformSteps = {amount};
    LaunchPlatformGame(context, event, {});
    run.Advance(4);
    if (const std::string wrong = run.Tap("spinWheelButton"); !wrong.empty()) throw std::runtime_error(wrong);
    double slowest = 0;
    for (int frame = 0; frame < kTurnSeconds / kFrame; ++frame) {
        slowest = std::max(slowest, Milliseconds([&] { run.GetApp().Step(kFrame); }));
    }
    EndPlatformGame(context);
    run.Advance(2);
    return slowest;
}

void Journey() {
    GameRun run(NewGame());
    if (const std::string wrong = OpenScreen(run, "UI/Pages/LandPage"); !wrong.empty()) throw std::runtime_error(wrong);
    run.Context().player->coreInfo->landProgress->landNumber = 12;
    run.Context().player->coreInfo->timeStartMetaGames = 1;
    Shared<GameConfig> config = run.Context().Config().Clone();
    auto always = protobuf::Make<Schedule>();
    always->startTime = "01/01/2000 00:00:00";
    always->endTime = "01/01/2100 00:00:00";
    config->metaGames.Find("Christmas")->schedule = always;
    run.Context().gameConfigHandler->Use(config);
    Report("journey.jump.slowest_frame", SlowestFrameOfTurn(run, 1, 6), "ms", 4);
    Report("journey.hit.slowest_frame", SlowestFrameOfTurn(run, 20, 3), "ms", 4);
}
const BenchGroup group("journey", Journey);

}  // namespace
