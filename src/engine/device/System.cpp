#include "engine/device/System.h"

#include <SDL.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <netinet/in.h>
#include <sys/utsname.h>

#include <cstdio>
#include <fstream>
#include <random>

#include "engine/core/LowerCase.h"
#include "engine/device/DeviceFiles.h"
#include "engine/device/Log.h"
#include "engine/scene/Scene.h"

namespace {

constexpr int kFramesBetweenLooks = 30;  // for a link that has come

struct State {
    std::string idFolder, id, clipboard, launchLink;
    bool hasQuit = false;
    int frame = 0;
    Vec2 screen;
    Insets edges;
    std::optional<bool> online;
    std::function<bool(const std::string&)> opener;
    Event<std::string> onLink;
    Event<> onScreenChanged;
};
State& state() {
    static State& all = *new State;
    return all;
}

std::string NewId() {
    std::random_device random;
    char text[33];
    std::snprintf(text, sizeof text, "%08x%08x%08x%08x", random(), random(), random(), random());
    return text;
}

std::string FirstLine(const char* file) {
    std::ifstream in(file);
    std::string line;
    std::getline(in, line, '\n');
    while (!line.empty() && (line.back() == ' ' || line.back() == '\0')) line.pop_back();
    return line;
}

bool HasDisplay() {
    const char* driver = SDL_GetCurrentVideoDriver();
    return driver && std::strcmp(driver, "offscreen") != 0 && std::strcmp(driver, "dummy") != 0;
}

bool LeadsOut(const ifaddrs& interface) {
    constexpr unsigned kUp = IFF_UP | IFF_RUNNING;
    if (!interface.ifa_addr || (interface.ifa_flags & kUp) != kUp || (interface.ifa_flags & IFF_LOOPBACK)) return false;
    if (interface.ifa_addr->sa_family == AF_INET) return true;
    if (interface.ifa_addr->sa_family != AF_INET6) return false;
    return !IN6_IS_ADDR_LINKLOCAL(&reinterpret_cast<const sockaddr_in6*>(interface.ifa_addr)->sin6_addr);
}

}  // namespace

// ---- Who it is

std::string System::DeviceId() {
    State& s = state();
    if (s.idFolder == DeviceFiles::Folder() && !s.id.empty()) return s.id;
    s.idFolder = DeviceFiles::Folder();
    const std::string file = s.idFolder + "/device-id";
    s.id = DeviceFiles::Read(file).value_or("");
    if (s.id.size() == 32 && s.id.find_first_not_of("0123456789abcdef") == s.id.npos) return s.id;
    if (!s.id.empty()) DeviceFiles::SetAside(file);
    s.id = NewId();
    try {
        DeviceFiles::Write(file, s.id);
    } catch (const DeviceError& error) {  // the new id then lasts until the game ends
        Log::Write(Log::Warning, error.what());
    }
    return s.id;
}

std::string System::DeviceModel() {
    for (const char* file : {"/sys/class/dmi/id/product_name", "/proc/device-tree/model"}) {
        if (std::string name = FirstLine(file); !name.empty()) return name;
    }
    utsname names;
    return uname(&names) == 0 ? names.machine : "unknown";
}

std::string System::OsName() {
    std::ifstream release("/etc/os-release");
    constexpr std::string_view kKey = "PRETTY_NAME=\"";
    for (std::string line; std::getline(release, line);) {
        if (line.starts_with(kKey)) return line.substr(kKey.size(), line.rfind('"') - kKey.size());
    }
    utsname names;
    return uname(&names) == 0 ? std::string(names.sysname) + " " + names.release : "unknown";
}

std::string System::AppVersion() {
    return VERSION;  // of the project in CMakeLists.txt
}

std::string System::ProgramFolder() {
    const std::unique_ptr<char, void (*)(void*)> path(SDL_GetBasePath(), SDL_free);
    std::string folder = path ? path.get() : "./";
    folder.pop_back();
    return folder;
}

std::string System::Language() {
    const std::unique_ptr<SDL_Locale, void (*)(void*)> locales(SDL_GetPreferredLocales(), SDL_free);
    if (!locales || !locales->language) return "en";
    const std::string language = locales->language, country = locales->country ? locales->country : "";
    if (language != "zh") return language;
    return country == "TW" || country == "HK" || country == "MO" ? "zh-Hant" : "zh-Hans";
}

// ---- Network

std::string System::NetworkName() {
    if (state().online) return *state().online ? "set by hand" : "none";
    ifaddrs* all = nullptr;
    if (getifaddrs(&all) != 0) return "unknown";  // better to try than to refuse
    std::string name = "none";
    for (const ifaddrs* one = all; one && name == "none"; one = one->ifa_next) {
        if (LeadsOut(*one)) name = one->ifa_name;
    }
    freeifaddrs(all);
    return name;
}
bool System::IsOnline() {
    return NetworkName() != "none";
}
void System::SetOnline(std::optional<bool> online) {
    state().online = online;
}

// ---- What it does for the game

bool System::OpenAddress(const std::string& address) {
    const std::string scheme = LowerCase(address.substr(0, address.find(':') + 1));
    const bool isWeb = (scheme == "http:" || scheme == "https:") && address.compare(scheme.size(), 2, "//") == 0;
    if (!isWeb && scheme != "mailto:") {
        Log::Write(Log::Warning, "not an address to open: " + scheme);
        return false;
    }
    std::string escaped;  // the opener may be a script: escape all that could end a word
    for (const char letter : address) {
        const auto code = static_cast<unsigned char>(letter);
        if (code > ' ' && code < 127 && !std::strchr("\"'`\\<>^{|}", letter)) {
            escaped += letter;
        } else {
            char text[4];
            std::snprintf(text, sizeof text, "%%%02X", code);
            escaped += text;
        }
    }
    if (state().opener) return state().opener(escaped);
    return HasDisplay() && SDL_OpenURL(escaped.c_str()) == 0;
}
void System::SetOpener(std::function<bool(const std::string&)> opener) {
    state().opener = std::move(opener);
}

std::string System::Clipboard() {
    if (!HasDisplay()) return state().clipboard;
    const std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
    return text ? text.get() : "";
}
void System::SetClipboard(const std::string& text) {
    state().clipboard = text;
    if (HasDisplay()) SDL_SetClipboardText(text.c_str());
}

void System::Quit() {
    state().hasQuit = true;
    SDL_Event quit{};
    quit.type = SDL_QUIT;
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_PushEvent(&quit);
}
bool System::HasQuit() {
    return state().hasQuit;
}

// ---- Links

std::string System::LaunchLink() {
    return state().launchLink;
}
void System::SetLaunchLink(std::string link) {
    state().launchLink = std::move(link);
}
Event<std::string>& System::OnLink() {
    return state().onLink;
}

void System::BeginRun() {
    State& s = state();
    s.hasQuit = false;
    s.onLink.Clear();
    s.onScreenChanged.Clear();
}

void System::BeginFrame() {
    if (++state().frame % kFramesBetweenLooks != 0) return;
    const std::string file = DeviceFiles::Folder() + "/link";
    auto link = DeviceFiles::Read(file);
    if (!link) return;
    DeviceFiles::Delete(file);
    link->erase(std::min(link->find_first_of("\r\n"), link->size()));
    if (link->empty()) return;
    if (state().onLink.IsEmpty()) return SetLaunchLink(*link);  // nobody has logged in yet: the login follows it
    RunGuarded("OnLink", nullptr, [&] { state().onLink(*link); });
}

// ---- Screen

Vec2 System::ScreenSize() {
    return state().screen;
}
Rect System::SafeArea() {
    const State& s = state();
    return {{s.edges.left, s.edges.bottom}, {s.screen.x - s.edges.right, s.screen.y - s.edges.top}};
}
Event<>& System::OnScreenChanged() {
    return state().onScreenChanged;
}
void System::SetScreenSize(Vec2 pixels) {
    if (pixels == state().screen) return;
    state().screen = pixels;
    RunGuarded("OnScreenChanged", nullptr, [] { state().onScreenChanged(); });
}
void System::SetScreenEdges(Insets covered) {
    if (covered == state().edges) return;
    state().edges = covered;
    RunGuarded("OnScreenChanged", nullptr, [] { state().onScreenChanged(); });
}
