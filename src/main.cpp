// The program: plays in a window, or does one thing without a display and ends.
#include <SDL_messagebox.h>

#include <algorithm>
#include <charconv>
#include <cstdio>
#include <cstdlib>

#include "app/EnvBuildConfig.h"
#include "app/FlagService.h"
#include "app/GlobalContext.h"
#include "devtools/GameFolder.h"
#include "devtools/GameRun.h"
#include "devtools/Kathmandu.h"
#include "devtools/Look.h"
#include "devtools/Monkey.h"
#include "devtools/PNGSequenceExporter.h"
#include "devtools/Robot.h"
#include "devtools/SecondLook.h"
#include "devtools/SocialMonkey.h"
#include "engine/core/Nearest.h"
#include "engine/device/DeviceFiles.h"
#include "engine/device/FolderLock.h"
#include "engine/device/Memory.h"
#include "engine/device/System.h"
#include "engine/scene/Scene.h"
#include "start/Game.h"
#include "start/MockLoginSequence.h"

namespace {

constexpr const char* kUsage =
    "tallowbay [--data FOLDER] [--assets FOLDER] [--size WIDTHxHEIGHT] [--silent] [--ready] [--link ADDRESS]\n"
#ifdef FOR_PLAYERS
    "          [--server HOST:PORT]\n";
#else
    "          [--server HOST:PORT] [--look TEMPLATE FILE.png | --robot SCRIPT PICTURE_FOLDER |\n"
    "          --monkey KIND SECONDS SEED | --accept SCRIPT | --second-look SCRIPT]\n"
    "--accept: a play that takes over the numbers of today, such as prices, into what its script expects.\n"
    "--second-look: a play whose screens are opened anew when they have changed the record or the window turns.\n";

// What ./dev monkey plays, offline.
struct MonkeyKind {
    const char* name;
    std::string (*play)(GameRun& run, uint64_t seed, double seconds);
};
constexpr MonkeyKind kMonkeys[] = {{"anything", LetMonkeyPlay},
                                   {"fights", LetMonkeyFight},
                                   {"newcomer", LetMonkeyBegin},
                                   {"events", LetMonkeyPlayEvents},
                                   {"social", LetMonkeySocialise}};
#endif

std::string DataFolder() {
    if (const char* home = std::getenv("XDG_DATA_HOME"); home && *home) return std::string(home) + "/tallowbay";
    if (const char* home = std::getenv("HOME")) return std::string(home) + "/.local/share/tallowbay";
    return "data";
}

std::string AssetsFolder() {
    const std::string program = System::ProgramFolder(), built = program + "/assets";
    return DeviceFiles::Exists(built) ? built : program + "/../share/games/tallowbay";  // as it is installed
}

template <class T>
T NumberOf(const std::string& text) {
    T number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) {
        throw std::invalid_argument("\"" + text + "\" is no number\n" + kUsage);
    }
    return number;
}

struct Options {
    AppSettings settings{.assetsFolder = AssetsFolder(),
                         .dataFolder = "",
                         .width = 0,
                         .height = 0,
                         .window = true,
                         .icon = "app_icon",
                         .sound = true};
    std::function<std::string(GameRun&)> job;  // without a display; tells what went wrong
    bool isLook = false, hasServer = false, startsReady = false;
};

Options ReadOptions(int argc, char** argv) {
    Options options;
    AppSettings& settings = options.settings;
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
            const std::string address = next();
            if (address.starts_with("localhost")) System::SetOnline(true);  // that needs no network
            EnvBuildConfig::ChooseServer(address);
            options.hasServer = true;
#ifndef FOR_PLAYERS
        } else if (option == "--look") {
            const std::string screen = next(), picture = next();
            options.job = [screen, picture](GameRun& run) { return TakeLook(run, screen, picture); };
            settings.pictures = options.isLook = true;
        } else if (option == "--robot") {
            const std::string script = next(), pictures = next();
            options.job = [script, pictures](GameRun& run) { return PlayScript(run, script, pictures); };
            settings.pictures = true;
        } else if (option == "--accept") {
            options.job = [script = next()](GameRun& run) { return PlayScript(run, script, "", true); };
        } else if (option == "--second-look") {
            options.job = [script = next()](GameRun& run) { return PlayWithSecondLooks(run, script); };
        } else if (option == "--monkey") {
            const std::string kind = next(), seconds = next(), seed = next();
            const MonkeyKind* known = std::ranges::find(kMonkeys, kind, &MonkeyKind::name);
            if (known == std::end(kMonkeys)) {
                std::vector<std::string> kinds;
                for (const MonkeyKind& one : kMonkeys) kinds.emplace_back(one.name);
                throw std::invalid_argument("no monkey plays " + Quoted(kind) + Nearest(kind, kinds));
            }
            options.job = [play = known->play, duration = NumberOf<double>(seconds),
                           start = NumberOf<uint64_t>(seed)](GameRun& run) { return play(run, start, duration); };
#endif
        } else if (option == "--ready") {
            options.startsReady = true;
        } else {
            throw std::invalid_argument(kUsage);
        }
    }
    return options;
}

#ifndef FOR_PLAYERS
int DoJob(Options options) {
    AppSettings& settings = options.settings;
    if (settings.width == 0) {
        settings.width = 540;
        settings.height = 960;
    }
    settings.window = settings.sound = false;
    settings.seed = 1;
    if (!options.isLook) GoToKathmandu();
    const GameFolder ownFolder("tallowbay");  // not the player's, unless told so
    if (settings.dataFolder.empty()) settings.dataFolder = ownFolder.path;
    const FolderLock lock(settings.dataFolder);
    GameRun run(settings);
    run.keepsRealTime = options.hasServer;
    if (!options.hasServer) run.SetOwnClock();
    const std::string wrong = options.job(run);
    if (!wrong.empty()) std::fprintf(stderr, "%s\n", wrong.c_str());
    return !wrong.empty();
}
#endif

int Play(AppSettings settings, bool startsReady) {
    if (settings.dataFolder.empty()) settings.dataFolder = DataFolder();
    if (startsReady) settings.dataFolder += "/ready";  // beside who has begun at the beginning
    const std::string link = System::LaunchLink();
    std::optional<FolderLock> lock;
    try {
        lock.emplace(settings.dataFolder, link.empty() ? 4 : 0);
    } catch (const FolderInUse& error) {
        if (!link.empty()) {  // it is for the game that runs
            DeviceFiles::Write(settings.dataFolder + "/link", link);
            return 0;
        }
        SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, "Tallowbay", "The game is running already.", nullptr);
        throw;
    }
    Memory::KeepLittle();
    try {
        App app(settings);
        const Game* game = Game::Start(app.GetScene().Root());
        MockLoginSequence::startsReady = startsReady;
        game->Context().flagService->SetFlag(FlagService::Flag::SkipIntro, startsReady);
#ifndef FOR_PLAYERS
        PNGSequenceExporter::camera =
            Unowned([&app](const Object& effect, const std::string& file) { app.SavePictureOf(effect, file); });
#endif
        return app.Run();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());  // first: the window waits until somebody closes it
        // A player who has started the game from the desktop's menu sees no terminal.
        SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, "Tallowbay", error.what(), nullptr);
        return 1;
    }
}

}  // namespace

int main(int argc, char** argv) {
    try {
        const Options options = ReadOptions(argc, argv);
#ifndef FOR_PLAYERS
        if (options.job) return DoJob(options);
#endif
        return Play(options.settings, options.startsReady);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
