// What it costs to ask which events run. Screens do so whenever something has changed.

#include "Bench.h"
#include "NewGame.h"
#include "app/GlobalContext.h"
#include "devtools/GameRun.h"
#include "model/MetaGameService.h"
#include "schema/land_progress.h"

static void Events() {
    GameRun run(NewGame());
    const GameConfig& config = run.Context().Config();
    PlayerTO player;
    player.coreInfo.Ensure().landProgress.Ensure().landNumber = 30;
    player.coreInfo->timeStartMetaGames = 1;
    constexpr int64_t kMonday = 1'893'801'600'000, kHour = 3'600'000;
    size_t running = 0;
    int hour = 0;
    const double cost = Median(2001, [&] {
        const int64_t nowMs = kMonday + ++hour % 168 * kHour;
        return Milliseconds(
            [&] { running += MetaGameService::GetAllInProgressMetaGames(player, config, nowMs).size(); });
    });
    if (!running) throw std::runtime_error("no event ran in a whole week");
    Report("rules.all_events", cost * 1000, "us", 20);
}
static const BenchGroup events("rules", Events);
