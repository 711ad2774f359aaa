// What moves costs a little each frame: thousands of particles, a hundred elements with clips that never end.
#include <filesystem>

#include "Bench.h"
#include "engine/App.h"
#include "engine/motion/Particles.h"
#include "engine/template/Templates.h"

namespace {

constexpr double kFrame = 1.0 / 60;

constexpr const char* kParticles = R"(particles at=center sprites=paper,dot colors=gold,red burst=5000 maxParticles=5000
  life=1000 speed=0,900 drag=3 size=20 flutter=1 sway=20 sizeOverLife=0:0,.1:1,1:0 alphaOverLife=0:1,1:0
)";

std::string Loops() {
    std::string text = "grid columns=10 gap=4\n";
    for (int i = 0; i < 100; ++i) {
        text += R"(  image sprite=coin 48x48
    animator start=Idle
      clip Idle loop
        self y=0:0,.6:9,1.2:0 scale=0:1,.2:1.2,.5:1 rotate=0:0,3:360 alpha=0:1,.6:.5,1.2:1
)";
    }
    return text;
}

Object* Show(App& app, const std::string& text) {
    std::vector<std::string> mistakes;
    const std::shared_ptr<Object> built = Templates::Build("bench", text, mistakes);
    if (!built) throw std::runtime_error(mistakes.at(0));
    return Instantiate(*built, &app.GetScene().Root());
}

void Measure(App& app, const std::string& name, const std::string& text, double limit) {
    Object* shown = Show(app, text);
    if (auto* particles = shown->Get<Particles>()) particles->Play();
    app.Step(kFrame);
    app.Draw();
    Report("motion." + name, Median(101, [&] { return Milliseconds([&] { app.Step(kFrame); }); }), "ms", limit);
    const auto picture = [&] {
        app.Step(kFrame);
        return Milliseconds([&] { app.Draw(); });
    };
    Report("motion." + name + "_picture", Median(51, picture), "ms");
    shown->Destroy();
    app.Step(kFrame);
}

void Run() {
    const std::string data = std::filesystem::temp_directory_path() / "tallowbay-bench";
    App app(
        {.assetsFolder = ASSETS_FOLDER, .dataFolder = data, .width = 108, .height = 192, .pictures = true, .seed = 1});
    Measure(app, "5000_particles", kParticles, 0.5);
    Measure(app, "100_loops", Loops(), 0.2);
}
const BenchGroup group("motion", Run);

}  // namespace
