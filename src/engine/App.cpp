#include "engine/App.h"

#include <SDL_timer.h>

#include "engine/device/DeviceFiles.h"
#include "engine/device/Preferences.h"
#include "engine/device/Random.h"
#include "engine/device/Resources.h"
#include "engine/device/System.h"
#include "engine/device/Threads.h"
#include "engine/draw/Font.h"
#include "engine/draw/Gl.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Window.h"
#include "engine/sound/Sounds.h"
#include "engine/template/MistakeBoard.h"
#include "engine/template/Templates.h"
#include "engine/ui/Aim.h"
#include "engine/ui/BackKey.h"
#include "engine/ui/Keyboard.h"
#include "engine/ui/Pointer.h"

namespace {

constexpr const char* kTemplates = "ui";
constexpr double kLongestStep = 0.1;  // after a halt the game goes on where it was, it does not jump

// What the last game without a display drew with. The next one of the same size takes it over, as programs that play
// many games would otherwise start the driver and read all pictures anew for each.
struct Undisplayed {
    std::unique_ptr<Window> window;
    std::unique_ptr<Renderer> renderer;
};
Undisplayed& LastUndisplayed() {
    static Undisplayed& last = *new Undisplayed;
    return last;
}

// Sprites, fonts and templates are kept for the next game as well, if it reads them from the same folder.
void LoadAssets() {
    if (Templates::AreFrom(kTemplates)) return Templates::SetTranslations({});
    Sprites::LoadIndex("sheets");
    Fonts::Load("fonts");
    Templates::Load(kTemplates);  // last: templates name sprites and fonts
}

void DropHandOvers() {
    Background::Finish();
    MainThread::TakePosted();
}

}  // namespace

App::AtTheEnd::~AtTheEnd() {
    Preferences::Close();
    Background::Finish();  // what the game has written as it ended
}

App::App(const AppSettings& settings) : pointer(std::make_unique<PointerInput>(scene)) {
    DropHandOvers();  // what another run has left behind
    DeviceFiles::SetFolder(settings.dataFolder);
    Resources::SetFolder(settings.assetsFolder);
    System::BeginRun();
    Random::Seed(settings.seed);
    Vec2 screen{static_cast<float>(settings.width), static_cast<float>(settings.height)};
    Undisplayed last = std::move(LastUndisplayed());
    if (settings.window || settings.pictures) {
        const bool isAlike = !settings.window && Templates::AreFrom(kTemplates);
        if (isAlike && last.window && last.window->Pixels() == screen) {
            window = std::move(last.window);
            renderer = std::move(last.renderer);
        } else {
            last = {};
            window = std::make_unique<Window>(settings.width, settings.height, settings.window);
            if (settings.window) window->beforePause = [this] { renderer->FreeUnseen(); };
            StartRenderer();
            screen = window->Pixels();
        }
    }
    scene.SetScreen(screen);
    System::OnScreenChanged().Add(
        {&scene.Root(), [this] { scene.SetScreen(System::ScreenSize()); }});  // also when only the safe area changes
    Keyboard::Reset();
    LoadAssets();
    if (const Sprite icon = Sprites::Find(settings.icon); icon && settings.window) window->SetIcon(*icon);
    Sounds::Open("sounds", !settings.sound);
    if (renderer) ShowTemplateMistakes(scene.Root());
}

App::~App() {
    Sounds::Close();
    DropHandOvers();
    if (window && !window->IsVisible()) LastUndisplayed() = {std::move(window), std::move(renderer)};
}

void App::StartRenderer() {
    renderer.reset();  // first, or the old one would free what the new one makes
    gl::Load();
    renderer = std::make_unique<Renderer>(window->IsVisible());
}

void App::Step(double seconds) {
    scene.BeginFrame(seconds);
    if (window) window->HandleEvents(scene, *pointer);
    RunGuarded("a link into the game", nullptr, System::BeginFrame);
    for (const auto& work : MainThread::TakePosted()) RunGuarded("work handed over", nullptr, work);
    // A key that has closed something is taken: a screen below may listen for it, too.
    RunGuarded("the back key", nullptr, [this] {
        if (Keyboard::WentUp(Key::Escape) && BackKey::Press(scene)) Keyboard::Take(Key::Escape);
    });
    if (!window && System::HasQuit() && !std::exchange(hasQuit, true)) scene.Quit();  // else the window tells the scene
    scene.Step(seconds);
    Aim::Look(scene.Root());
    Sounds::Advance(seconds);
    scene.EndFrame();
    Keyboard::EndFrame();
    Preferences::Save();
}

bool App::Draw() {
    if (!renderer) return false;
    if (window->TakeContextLoss()) StartRenderer();
    const bool isLost = window->NeedsPicture();
    const bool changed = renderer->Draw(scene, isLost);
    if (window->IsVisible()) window->Present(changed || isLost);
    return changed;
}

Renderer& App::RendererForPictures() {
    if (!renderer) throw std::logic_error("this run draws no pictures");
    if (window->TakeContextLoss()) StartRenderer();
    return *renderer;
}
void App::SavePicture(const std::string& pngFile) {
    RendererForPictures().SavePicture(scene, pngFile);
}
void App::SavePictureOf(const Object& element, const std::string& pngFile) {
    RendererForPictures().SavePictureOf(scene, element, pngFile);
}

int App::Run() {
    Uint64 before = SDL_GetPerformanceCounter();
    while (!window->IsClosed()) {
        if (window->IsPaused()) {
            window->WaitForEvent();
            window->HandleEvents(scene, *pointer);
            Preferences::Save();
            continue;
        }
        const Uint64 now = SDL_GetPerformanceCounter();
        const double seconds = static_cast<double>(now - before) / static_cast<double>(SDL_GetPerformanceFrequency());
        before = now;
        Step(std::min(seconds, kLongestStep));
        if (!Templates::BuildNext()) Fonts::OpenNext();  // what the player may soon ask for, one a frame
        Draw();
    }
    return 0;
}
