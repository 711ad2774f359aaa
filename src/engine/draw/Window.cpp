#include "engine/draw/Window.h"

#include <SDL.h>

#include "engine/device/Device.h"
#include "engine/scene/Scene.h"
#include "engine/sound/Sounds.h"
#include "engine/ui/Button.h"

namespace {

double Now() {
    return static_cast<double>(SDL_GetPerformanceCounter()) / static_cast<double>(SDL_GetPerformanceFrequency());
}

struct GlVersion {
    int profile, major, minor;
};
constexpr GlVersion kVersions[] = {{SDL_GL_CONTEXT_PROFILE_ES, 3, 0}, {SDL_GL_CONTEXT_PROFILE_CORE, 3, 3}};

}  // namespace

Window::Window(int width, int height, bool visible) : visible(visible) {
    if (!visible) {
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
        SDL_setenv("LIBGL_ALWAYS_SOFTWARE", "1", 0);  // pictures must not depend on the machine
    }
    const bool started = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
    SDL_ResetHint(SDL_HINT_VIDEODRIVER);
    if (!started) throw std::runtime_error(std::string("no display: ") + SDL_GetError());

    const Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI |
                         (visible ? SDL_WINDOW_SHOWN : SDL_WINDOW_HIDDEN);
    for (const auto [profile, major, minor] : kVersions) {
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, profile);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, major);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, minor);
        window = SDL_CreateWindow("Tallowbay", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height, flags);
        context = window ? SDL_GL_CreateContext(window) : nullptr;
        if (context) break;
        if (window) SDL_DestroyWindow(window);
    }
    if (!context) {
        const std::string reason = SDL_GetError();
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        throw std::runtime_error("neither OpenGL ES 3.0 nor OpenGL 3.3: " + reason);
    }
    SDL_GL_SetSwapInterval(visible);
    SDL_DisplayMode mode;
    if (SDL_GetWindowDisplayMode(window, &mode) == 0 && mode.refresh_rate > 0) frameSeconds = 1.0 / mode.refresh_rate;
}

Window::~Window() {
    SDL_GL_DeleteContext(context);
    SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

Vec2 Window::Pixels() const {
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(window, &width, &height);
    return {static_cast<float>(width), static_cast<float>(height)};
}

// Not every driver waits for the display, and an unchanged picture is not shown again at all.
void Window::Present(bool changed) {
    if (changed) SDL_GL_SwapWindow(window);
    exposed = false;
    const double left = presented + frameSeconds - Now();
    if (left > frameSeconds * 0.2) SDL_Delay(static_cast<Uint32>(left * 1000));
    presented = Now();
}

void Window::WaitForEvent() {
    SDL_WaitEventTimeout(nullptr, 100);
}

void Window::HandleEvents(Scene& scene, PointerInput& pointer) {
    SDL_Event event;
    while (SDL_PollEvent(&event)) Handle(event, scene, pointer);
}

Vec2 Window::ToWorld(float x, float y) const {
    const Vec2 pixels = Pixels();
    return {x * pixels.x, (1 - y) * pixels.y};
}

void Window::Handle(const SDL_Event& event, Scene& scene, PointerInput& pointer) {
    const auto mouse = [this](int x, int y) {
        int width = 1, height = 1;
        SDL_GetWindowSize(window, &width, &height);
        return ToWorld((static_cast<float>(x) + 0.5f) / static_cast<float>(width),
                       (static_cast<float>(y) + 0.5f) / static_cast<float>(height));
    };
    switch (event.type) {
        case SDL_QUIT:
            closed = true;
            scene.Quit();
            break;
        case SDL_WINDOWEVENT:
            HandleWindow(event, scene);
            break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:  // fingers come as mouse events too
            if (event.button.which == SDL_TOUCH_MOUSEID || event.button.button != SDL_BUTTON_LEFT) break;
            if (event.type == SDL_MOUSEBUTTONDOWN) {
                pointer.Down(0, mouse(event.button.x, event.button.y));
            } else {
                pointer.Up(0, mouse(event.button.x, event.button.y));
            }
            break;
        case SDL_MOUSEMOTION:
            if (event.motion.which != SDL_TOUCH_MOUSEID) pointer.Move(0, mouse(event.motion.x, event.motion.y));
            break;
        case SDL_FINGERDOWN: {
            int number = 1;
            const auto isTaken = [&](const auto& finger) { return finger.second == number; };
            while (std::any_of(fingers.begin(), fingers.end(), isTaken)) ++number;
            fingers[event.tfinger.fingerId] = number;
            pointer.Down(number, ToWorld(event.tfinger.x, event.tfinger.y));
            break;
        }
        case SDL_FINGERMOTION:
        case SDL_FINGERUP: {
            const auto finger = fingers.find(event.tfinger.fingerId);
            if (finger == fingers.end()) break;
            const Vec2 place = ToWorld(event.tfinger.x, event.tfinger.y);
            const int number = finger->second;
            if (event.type == SDL_FINGERMOTION) {
                pointer.Move(number, place);
            } else {
                fingers.erase(finger);
                pointer.Up(number, place);
            }
            break;
        }
        default:
            break;
    }
}

void Window::HandleWindow(const SDL_Event& event, Scene& scene) {
    switch (event.window.event) {
        case SDL_WINDOWEVENT_SIZE_CHANGED:
            if (Pixels().x > 0 && Pixels().y > 0) scene.SetScreen(Pixels());
            exposed = true;
            break;
        case SDL_WINDOWEVENT_EXPOSED:
            exposed = true;
            break;
        case SDL_WINDOWEVENT_MINIMIZED:
            SetFocused(false, scene);
            SetPaused(true, scene);
            break;
        case SDL_WINDOWEVENT_RESTORED:  // focus comes first, whatever order the desktop tells it in
            if (paused) SetFocused(true, scene);
            SetPaused(false, scene);
            break;
        case SDL_WINDOWEVENT_FOCUS_GAINED:
            SetFocused(true, scene);
            break;
        case SDL_WINDOWEVENT_FOCUS_LOST:
            SetFocused(false, scene);
            break;
        default:
            break;
    }
}

void Window::SetFocused(bool on, Scene& scene) {
    if (on == focused) return;
    focused = on;
    scene.FocusChanged(on);
}

void Window::SetPaused(bool on, Scene& scene) {
    if (on == paused) return;
    paused = on;
    Sounds::SetPaused(on);
    scene.PauseChanged(on);
}
