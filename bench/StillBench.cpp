// Whether a screen that nobody touches stops being drawn. Only clocks may change it, once a second.
#include <filesystem>
#include <map>

#include "Bench.h"
#include "app/GlobalContext.h"
#include "devtools/GameRun.h"
#include "devtools/Look.h"
#include "engine/motion/Particles.h"
#include "engine/ui/Widgets.h"
#include "ui/RootUI.h"

namespace {

constexpr const char* kScreens[] = {"UI/Pages/MergePage"};
// Where each element was drawn last, to name what moves.
class Movers {
public:
    std::string Find(Object& object, const std::string& path = {}) {
        std::string found;
        const Rect place = object.WorldRect();
        std::string look = std::to_string(place.min.x) + " " + std::to_string(place.min.y) + " " +
                           std::to_string(place.max.x) + " " + std::to_string(place.max.y) + " " +
                           std::to_string(object.pose.alpha) + " " + std::to_string(object.pose.rotation);
        if (const auto* particles = object.Get<Particles>()) {
            for (const Particle& one : const_cast<Particles*>(particles)->Live())
                look += std::to_string(one.position.x);
        }
        if (const auto* text = object.Get<Text>()) look += text->GetText();
        std::string& before = looks[&object];
        if (before != look) {
            std::string name = path + "/" + object.name;
            for (const auto& component : object.Components()) name += std::string(":") + component->TypeName();
            ++all[name.size() > 110 ? name.substr(name.size() - 110) : name];
        }
        before = look;
        for (const auto& child : object.Children()) {
            if (!child->IsActive()) continue;
            const std::string below = Find(*child, path + "/" + object.name);
            if (found.empty()) found = below;
        }
        return found;
    }

    std::map<std::string, int> all;
private:
    std::map<const Object*, std::string> looks;
};

void Still() {
    const std::string data = std::filesystem::temp_directory_path() / "tallowbay-bench";
    std::filesystem::remove_all(data);
    GameRun run(
        {.assetsFolder = ASSETS_FOLDER, .dataFolder = data, .width = 270, .height = 480, .pictures = true, .seed = 1});
    for (const char* screen : kScreens) {
        if (const std::string wrong = OpenScreen(run, screen); !wrong.empty()) throw std::runtime_error(wrong);
        run.Advance(20);
        int drawn = 0;
        std::map<std::string, int> moved;
        Movers movers;
        movers.Find(run.GetApp().GetScene().Root());
        run.GetApp().Draw();
        for (int frame = 0; frame < 120; ++frame) {
            run.Advance(1.0 / 60);
            if (!run.GetApp().Draw()) continue;
            ++drawn;
            movers.Find(run.GetApp().GetScene().Root());
        }
        Report(std::string("still.") + screen, drawn, "frames", 4);
        for (const auto& [path, count] : movers.all) std::printf("  %d %s\n", count, path.c_str());
    }
}
const BenchGroup group("still", Still);

}  // namespace
