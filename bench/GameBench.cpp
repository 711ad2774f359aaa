// How long a player waits, and what the screens cost.
#include <fstream>

#include "Bench.h"
#include "NewGame.h"
#include "app/GlobalContext.h"
#include "codec/Codec.h"
#include "devtools/GameRun.h"
#include "devtools/Look.h"
#include "engine/device/Memory.h"
#include "engine/device/Threads.h"
#include "engine/draw/Font.h"
#include "engine/template/Templates.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

namespace {

constexpr double kFrame = 1.0 / 60;

void WaitAndDraw(GameRun& run, const char* field) {
    if (!run.WaitFor(field)) throw std::runtime_error(std::string(field) + " did not come");
    run.GetApp().Draw();
}

void Start() {
    std::unique_ptr<GameRun> run;
    const AppSettings settings = NewGame(true);
    double main = 0;
    const double login = Median(5, [&] {
        run.reset();
        Templates::Clear();  // as in a program that starts
        const double start = Milliseconds([&] {
            run = std::make_unique<GameRun>(settings);
            WaitAndDraw(*run, "LoginDialog");
        });
        run->WaitFor("btnMockLogin");
        main = Milliseconds([&] {
            run->Tap("btnMockLogin");
            WaitAndDraw(*run, "MainDialog");
        });
        return start;
    });
    Report("start.login_dialog", login / 1000, "s", 0.5);
    Report("start.main_screen", (login + main) / 1000, "s", 1);
    run->Advance(3);
    MainDialog& dialog = *run->Context().rootUI->GetMainDialog();
    double slowest = 0;
    for (int type = 0; type < 10; ++type) {
        if (!dialog.GetPage(static_cast<MainDialogPageType>(type))) continue;
        dialog.SetPageImmediate(static_cast<MainDialogPageType>(type));
        run->Advance(3);
        slowest = std::max(slowest, Median(101, [&] { return Milliseconds([&] { run->GetApp().Step(kFrame); }); }));
    }
    Report("game.quiet_frame", slowest, "ms", 0.2);
}
const BenchGroup start("start", Start);

double MemoryInUse() {  // megabytes
    std::ifstream pages("/proc/self/statm");
    size_t all = 0, resident = 0;
    pages >> all >> resident;
    return static_cast<double>(resident) * 4096 / 1e6;
}

// Every screen in turn, templates built as they are soon after the start.
void Screens() {
    Memory::KeepLittle();  // as players have it
    GameRun run(NewGame(true));
    while (Templates::BuildNext()) continue;
    while (Fonts::OpenNext()) {
        Background::Finish();
        run.GetApp().Step(kFrame);
    }
    OpenScreen(run, "UI/MainDialog");
    std::vector<std::pair<double, std::string>> times;
    double memory = 0;
    for (const std::string& path : Templates::Paths()) {
        if (path == "UI/FirstScene" || path == "UI/LoginDialog" || path == "UI/MainDialog") continue;
        if (path.starts_with("Samples/Sheets/")) continue;  // all pictures at once, for those who draw them
        Templates::Find(path);                              // samples too
        const double start = ScreenMs();
        const std::string wrong = OpenScreen(run, path);
        if (!wrong.empty()) throw std::runtime_error(wrong);
        run.GetApp().Step(kFrame);
        times.push_back({ScreenMs() - start, path});
        run.GetApp().Draw();
        memory = std::max(memory, MemoryInUse());
        Object& layer = run.Context().rootUI->DialogLayer();
        if (layer.Children().size() > 1) layer.Children().back()->Destroy();
        run.Advance(0.1);
    }
    std::sort(times.begin(), times.end());
    Report("screens.count", static_cast<double>(times.size()), "count");
    Report("screens.open", times[times.size() / 2].first, "ms", 2);
    Report("screens.open_slowest " + times.back().second, times.back().first, "ms", 20);
    Report("screens.memory", memory, "MB", 450);
}
const BenchGroup screens("screens", Screens);

}  // namespace
