// How long a player waits.
#include <filesystem>

#include "Bench.h"
#include "devtools/GameRun.h"

namespace {

void Run() {
    const std::string data = std::filesystem::temp_directory_path() / "tallowbay-bench";
    std::filesystem::remove_all(data);
    const AppSettings settings{.assetsFolder = ASSETS_FOLDER, .dataFolder = data, .pictures = true, .seed = 1};
    std::unique_ptr<GameRun> run;
    const auto wait = [&](const char* field) {
        if (!run->WaitFor(field)) throw std::runtime_error(std::string(field) + " did not come");
        run->GetApp().Draw();
    };
    const auto start = [&] {
        run.reset();
        return Milliseconds([&] {
            run = std::make_unique<GameRun>(settings);
            wait("LoginDialog");
        });
    };
    start();
    run->WaitFor("btnMockLogin");
    const double login = Milliseconds([&] {
        run->Tap("btnMockLogin");
        wait("MainDialog");
    });
    Report("game.main_screen", (start() + login) / 1000, "s", 2);
    run->WaitFor("btnMockLogin");
    run->Tap("btnMockLogin");
    wait("MainDialog");
    run->Advance(3);
    Report("game.quiet_frame", Median(201, [&] { return Milliseconds([&] { run->GetApp().Step(1.0 / 60); }); }), "ms",
           0.2);
}
const BenchGroup group("game", Run);

}  // namespace
