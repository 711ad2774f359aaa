// What a page costs that nobody touches: hardly anything, and after a few seconds it is not even drawn again. Only
// clocks may still change it, and now and then two items of the merge board that lean towards each other.

#include "Bench.h"
#include "NewGame.h"
#include "app/GlobalContext.h"
#include "codec/Codec.h"
#include "devtools/GameRun.h"
#include "devtools/Robot.h"
#include "game/board/view/MergeSuggestionAnimator.h"
#include "game/maps/WorldMapDialog.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

namespace {

constexpr double kFrame = 1.0 / 60, kSecondsToRest = 10;

bool IsHinting(GameRun& run) {
    std::vector<MergeSuggestionAnimator*> items;
    run.Context().rootUI->GetMainDialog()->object->CollectInChildren(items);
    return std::ranges::any_of(items, [](const MergeSuggestionAnimator* item) { return item->IsAnimating(); });
}

void Measure(GameRun& run, const std::string& page) {
    run.Advance(3);
    double slowest = 0;
    for (double time = 0; time < kSecondsToRest; time += kFrame) {
        const double start = ThreadMs();
        run.GetApp().Step(kFrame);
        slowest = std::max(slowest, ThreadMs() - start);
    }
    Report("still." + page + ".slowest_frame", slowest, "ms", 3);
    run.GetApp().Draw();
    int drawn = 0;
    for (int frame = 0; frame < 120; ++frame) {
        run.Advance(kFrame);
        drawn += run.GetApp().Draw() && !IsHinting(run);
    }
    Report("still." + page + ".drawn_of_120", drawn, "frames", 4);
}

void Run() {
    AppSettings settings = NewGame(true);
    settings.width = 270;
    settings.height = 480;
    GameRun run(settings);
    if (const std::string wrong = PlayScript(run, "bench/still.txt", settings.dataFolder); !wrong.empty()) {
        throw std::runtime_error(wrong);
    }
    MainDialog& dialog = *run.Context().rootUI->GetMainDialog();
    for (const MainDialogPageType page :
         {MainDialogPageType::Shop, MainDialogPageType::SlotMachine, MainDialogPageType::Land,
          MainDialogPageType::Merge, MainDialogPageType::Tribe}) {
        dialog.SetPageImmediate(page);
        Measure(run, protobuf::NameOf(page));
    }
    WorldMapDialog::ShowMap(run.Context());
    Measure(run, "Map");
}
const BenchGroup group("still", Run);

}  // namespace
