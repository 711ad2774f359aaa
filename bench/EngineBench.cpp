// What a screen costs: loading, opening, laying out, doing nothing, changing texts.
#include <filesystem>
#include <numeric>

#include "Bench.h"
#include "app/GlobalContext.h"
#include "devtools/GameRun.h"
#include "engine/App.h"
#include "engine/template/Templates.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Widgets.h"
#include "ui/ComingSoonPopup.h"
#include "ui/RootUI.h"
#include "ui/widgets/lists/LongList.h"

namespace {

// A hundred rows with an icon, a name, an amount and a button's worth of objects: 500 in all.
constexpr const char* kList = R"(box
  column gap=4
%ROWS%)";
constexpr const char* kRow = R"(    row *x60 gap=8
      image sprite=coin 48x48
      text "A player's name" *x48
      text "12,345"
      image sprite=btn_green 120x48
)";

Object* ShowList(App& app) {
    std::string rows, text = kList;
    for (int i = 0; i < 100; ++i) rows += kRow;
    text.replace(text.find("%ROWS%"), 6, rows);
    std::vector<std::string> mistakes;
    const std::shared_ptr<Object> list = Templates::Build("list", text, mistakes);
    if (!list) throw std::runtime_error(mistakes.at(0));
    return Instantiate(*list, &app.GetScene().Root());
}

void Step(App& app) {
    app.Step(1.0 / 60);
}

// Opens a popup with the frame around it, up to the first picture that could be drawn.
void OpenPopups(const std::string& data) {
    GameRun run({.assetsFolder = ASSETS_FOLDER, .dataFolder = data, .pictures = true, .seed = 1});
    run.WaitFor("btnMockLogin");
    const auto open = [&] {
        const double time = Milliseconds([&] {
            if (!run.Context().rootUI->Open<ComingSoonPopup>()) throw std::runtime_error("the popup did not open");
            Step(run.GetApp());
        });
        run.Advance(0.2);
        return time;
    };
    Report("engine.open_popup", Median(51, open), "ms", 2);
}

constexpr const char* kLongList = R"(  LongList gap=4
    rowTemplate: template
      row *x60 gap=8
        image sprite=coin 48x48
        text "A player's name" *x48
        text "12,345"
        image sprite=btn_green 120x48
)";

// A list of 1,000 rows that a finger has thrown: all of them there, or only those in view.
void MeasureScrolling(App& app, const std::string& name, const std::string& rows, double limit) {
    std::vector<std::string> mistakes;
    const std::shared_ptr<Object> built = Templates::Build("scroll", "scroll\n" + rows, mistakes);
    if (!built) throw std::runtime_error(mistakes.at(0));
    Object* shown = Instantiate(*built, &app.GetScene().Root());
    if (auto* list = shown->GetInChildren<LongList>()) {
        const auto fill = [](Object& row, int index) { row.GetInChildren<Text>()->SetText(std::to_string(index)); };
        list->Show(1000, {list, fill});
    }
    Step(app);
    app.Draw();
    auto* scroll = shown->Get<ScrollView>();
    const auto frame = [&](bool draws) {
        scroll->SetVelocity({0, 8000});
        if (scroll->NormalizedPosition().y < 0.1f) scroll->SetNormalizedPosition({0, 1});
        if (!draws) return Milliseconds([&] { Step(app); });
        Step(app);
        return Milliseconds([&] { app.Draw(); });
    };
    Report("engine." + name, Median(201, [&] { return frame(false); }), "ms", limit);
    Report("engine." + name + "_picture", Median(51, [&] { return frame(true); }), "ms");
    shown->Destroy();
    Step(app);
}

// One template a frame is built soon after the start, while somebody plays.
void MeasureBuildingAhead() {
    std::vector<double> fastest;
    for (int run = 0; run < 7; ++run) {
        Templates::Clear();
        Templates::Load("ui");
        for (size_t i = 0;; ++i) {
            const double start = ThreadMs();
            if (!Templates::BuildNext()) break;
            if (i == fastest.size()) fastest.push_back(1e9);
            fastest[i] = std::min(fastest[i], ThreadMs() - start);
        }
    }
    Report("engine.build_templates", std::accumulate(fastest.begin(), fastest.end(), 0.0), "ms");
    Report("engine.build_slowest_template", *std::max_element(fastest.begin(), fastest.end()), "ms", 3);
}

void Run() {
    const std::string data = std::filesystem::temp_directory_path() / "tallowbay-bench";
    OpenPopups(data);
    App app({.assetsFolder = ASSETS_FOLDER, .dataFolder = data, .pictures = true, .seed = 1});

    Report("engine.templates", static_cast<double>(Templates::Paths().size()), "count");
    MeasureBuildingAhead();

    const Object* screen = Templates::Find("UI/MainDialog");
    Report("engine.instantiate", Median(51, [&] { return Milliseconds([&] { CopyTree(*screen); }); }), "ms");

    Object* list = ShowList(app);
    std::vector<Text*> texts;
    list->CollectInChildren(texts);
    Step(app);
    app.Draw();
    int number = 0;
    const auto change = [&](int count) {
        for (int i = 0; i < count; ++i)
            texts[static_cast<size_t>(i * 2 + 1)]->SetText(++number % 2 ? "7" : std::to_string(number * 370));
    };
    Report("engine.layout_idle", Median(101, [&] { return Milliseconds([&] { list->LayOutNow(); }); }) * 1000, "us");
    Report("engine.layout_one_change",
           Median(101,
                  [&] {
                      change(1);
                      return Milliseconds([&] { list->LayOutNow(); });
                  }) *
               1000,
           "us");
    Report("engine.quiet_frame", Median(101, [&] { return Milliseconds([&] { Step(app); }); }), "ms", 0.2);
    Report("engine.quiet_picture", Median(51, [&] { return Milliseconds([&] { app.Draw(); }); }), "ms");
    Report("engine.60_labels",
           Median(101,
                  [&] {
                      change(60);
                      return Milliseconds([&] {
                          Step(app);
                          for (Text* text : texts) text->Layout();
                      });
                  }),
           "ms");
    list->Destroy();
    Step(app);

    std::string all = "  column gap=4\n";
    for (int i = 0; i < 1000; ++i) all += kRow;
    MeasureScrolling(app, "1000_rows", kLongList, 0.2);
    MeasureScrolling(app, "1000_rows_all_there", all, 0.2);
}
const BenchGroup group("engine", Run);

}  // namespace
