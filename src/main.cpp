// The program: plays in a window, or does one thing without a display and ends.
#include <SDL_messagebox.h>

#include <cstdio>
#include <cstdlib>

#include "app/EnvBuildConfig.h"
#include "devtools/GameRun.h"
#include "devtools/Look.h"
#include "devtools/Monkey.h"
#include "devtools/Robot.h"
#include "engine/device/Device.h"
#include "engine/device/FolderLock.h"
#include "engine/device/Memory.h"
#include "engine/device/System.h"
#include "engine/scene/Scene.h"

namespace {

constexpr const char* kUsage =
    "tallowbay [--data FOLDER] [--assets FOLDER] [--size WIDTHxHEIGHT] [--silent] [--link ADDRESS]\n"
    "          [--server HOST:PORT] [--look TEMPLATE FILE.png | --robot SCRIPT PICTURE_FOLDER |\n"
    "          --monkey SECONDS SEED [--fights]]\n";

std::string DataFolder() {
    if (const char* home = std::getenv("XDG_DATA_HOME")) return std::string(home) + "/tallowbay";
    if (const char* home = std::getenv("HOME")) return std::string(home) + "/.local/share/tallowbay";
    return "data";
}

int Run(int argc, char** argv) {
    AppSettings settings{.assetsFolder = System::ProgramFolder() + "/assets",
                         .dataFolder = DataFolder(),
                         .width = 0,
                         .height = 0,
                         .window = true,
                         .icon = "app_icon",
                         .sound = true};
    std::string look, robot, monkey, output;
    bool hasServer = false, onlyFights = false;
    for (int i = 1; i < argc; ++i) {
        const std::string option = argv[i];
        const auto next = [&]() -> std::string {
            if (++i >= argc) throw std::invalid_argument(option + " needs a value\n" + kUsage);
            return argv[i];
        };
        if (option == "--data") {
            settings.dataFolder = next();
        } else if (option == "--assets") {
            settings.assetsFolder = next();
        } else if (option == "--silent") {
            settings.sound = false;
        } else if (option == "--size") {
            if (std::sscanf(next().c_str(), "%dx%d", &settings.width, &settings.height) != 2) {
                throw std::invalid_argument(kUsage);
            }
        } else if (option == "--link") {
            System::SetLaunchLink(next());
        } else if (option == "--server") {
            EnvBuildConfig::ChooseServer(next());
            hasServer = true;
        } else if (option == "--look") {
            look = next();
            output = next();
        } else if (option == "--robot") {
            robot = next();
            output = next();
        } else if (option == "--monkey") {
            monkey = next();
            output = next();
        } else if (option == "--fights") {
            onlyFights = true;
        } else {
            throw std::invalid_argument(kUsage);
        }
    }
    const bool plays = look.empty() && robot.empty() && monkey.empty();
    std::optional<FolderLock> lock;
    try {
        lock.emplace(settings.dataFolder);
    } catch (const FolderInUse& error) {
        if (!plays) throw;
        if (const std::string link = System::LaunchLink(); !link.empty()) {  // it is for the game that runs
            DeviceFiles::Write(settings.dataFolder + "/link", link);
            return 0;
        }
        SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, "Tallowbay", "The game is running already.", nullptr);
        throw;
    }
    if (plays) {
        Memory::KeepLittle();
        return GameRun(settings).GetApp().Run();
    }

    if (settings.width == 0) {
        settings.width = 540;
        settings.height = 960;
    }
    settings.window = settings.sound = false;
    settings.pictures = monkey.empty();
    settings.seed = 1;
    GameRun run(settings);
    run.keepsRealTime = hasServer;
    if (hasServer) {
        Time::SetDeviceClock({});
    } else {
        run.SetOwnClock();
    }
    const auto play = onlyFights ? LetMonkeyFight : LetMonkeyPlay;
    const std::string wrong = !look.empty()    ? TakeLook(run, look, output)
                              : !robot.empty() ? PlayScript(run, robot, output)
                                               : play(run, std::stoull(output), std::stod(monkey));
    if (wrong.empty()) return 0;
    std::fprintf(stderr, "%s\n", wrong.c_str());
    return 1;
}

}  // namespace

int main(int argc, char** argv) {
    try {
        return Run(argc, argv);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
