#include "engine/draw/Window.h"

#include <SDL.h>
#if __has_include(<link.h>)
#include <dlfcn.h>
#include <link.h>
#endif

#include <cctype>

#include "engine/draw/SpritePage.h"
#include "engine/motion/Calm.h"
#include "engine/scene/Scene.h"
#include "engine/sound/Sounds.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/TextInput.h"

namespace {

double Now() {
    return static_cast<double>(SDL_GetPerformanceCounter()) / static_cast<double>(SDL_GetPerformanceFrequency());
}

struct GlVersion {
    int profile, major, minor;
};
// The key that the game knows it by; nothing for others.
std::optional<Key> KeyOf(const SDL_Keysym& pressed) {
    const SDL_Keycode code = pressed.sym;
    switch (code) {
        case SDLK_KP_ENTER:
            return Key::Enter;
        case SDLK_AC_BACK:
            return Key::Escape;
        case SDLK_LEFT:
            return Key::Left;
        case SDLK_RIGHT:
            return Key::Right;
        case SDLK_UP:
            return Key::Up;
        case SDLK_DOWN:
            return Key::Down;
        case SDLK_HOME:
            return Key::Home;
        case SDLK_END:
            return Key::End;
        default:  // the others are their character; on a Russian or Greek keyboard, the Latin one of that place
            if (code > 127 && pressed.scancode >= SDL_SCANCODE_A && pressed.scancode <= SDL_SCANCODE_Z) {
                return Key('A' + pressed.scancode - SDL_SCANCODE_A);
            }
            if (code <= 0 || code > 127) return std::nullopt;
            return Key(std::toupper(code));
    }
}

// A driver that draws without a graphics card is large, and would be read anew for each game that a test starts.
void KeepDriver() {
#if __has_include(<link.h>)
    static bool isKept = false;
    if (std::exchange(isKept, true)) return;
    std::vector<std::string> loaded;
    const auto add = [](dl_phdr_info* library, size_t, void* names) {
        if (*library->dlpi_name) static_cast<std::vector<std::string>*>(names)->emplace_back(library->dlpi_name);
        return 0;
    };
    dl_iterate_phdr(add, &loaded);
    for (const std::string& name : loaded) dlopen(name.c_str(), RTLD_LAZY | RTLD_NOLOAD | RTLD_NODELETE);
#endif
}

constexpr double kCalmFrameSeconds = 1.0 / 20;  // while nobody plays
constexpr float kWheelStep = 160;               // canvas units for one notch

// As high as the display leaves room for, in the shape of a phone.
SDL_Point SizeOnDisplay() {
    constexpr int kTitleBar = 40;
    constexpr float kPart = 0.94f;
    SDL_Rect room{0, 0, 540, 960};
    SDL_GetDisplayUsableBounds(0, &room);
    const float height = static_cast<float>(room.h - kTitleBar) * kPart, width = static_cast<float>(room.w) * kPart;
    const Vec2 shape = Scene::ReferenceResolution;
    const float scale = std::min(width / shape.x, height / shape.y);
    return {static_cast<int>(shape.x * scale), static_cast<int>(shape.y * scale)};
}

constexpr GlVersion kVersions[] = {{SDL_GL_CONTEXT_PROFILE_ES, 3, 0}, {SDL_GL_CONTEXT_PROFILE_CORE, 3, 3}};

}  // namespace

Window::Window(int width, int height, bool visible) : visible(visible) {
    if (!visible) {
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");  // Ctrl-C ends a play at once: nobody hears of a closed window
        SDL_setenv("LIBGL_ALWAYS_SOFTWARE", "1", 0);    // pictures must not depend on the machine
        SDL_setenv("LP_NUM_THREADS", "0", 0);           // threads of that driver write to memory that it has freed
    }
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");  // without it long compositions are cut
    const bool started = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
    SDL_ResetHint(SDL_HINT_VIDEODRIVER);
    if (!started) throw std::runtime_error(std::string("no display: ") + SDL_GetError());
    if (visible && std::strcmp(SDL_GetCurrentVideoDriver(), "offscreen") == 0) {  // SDL's last resort without a display
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        throw std::runtime_error("no display: there is none at DISPLAY or WAYLAND_DISPLAY, or it is another user's");
    }

    if (width <= 0 || height <= 0) {
        const SDL_Point size = SizeOnDisplay();
        width = size.x;
        height = size.y;
    }
    const Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI |
                         (visible ? SDL_WINDOW_SHOWN : SDL_WINDOW_HIDDEN);
    SDL_GLContext context = nullptr;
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
    if (visible) {
        SDL_SetWindowMinimumSize(window, 270, 480);  // smaller, nobody can read it
    } else {
        KeepDriver();
    }
    SDL_GL_SetSwapInterval(visible);
    SDL_StopTextInput();  // only while a field has the focus: it calls up a phone's keyboard
    SDL_DisplayMode mode;
    if (SDL_GetWindowDisplayMode(window, &mode) == 0 && mode.refresh_rate > 0) frameSeconds = 1.0 / mode.refresh_rate;
}

Window::~Window() {
    SDL_GL_DeleteContext(SDL_GL_GetCurrentContext());  // the first one may have been lost and replaced
    SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Window::SetIcon(const SpriteInfo& sprite) {
    const int width = static_cast<int>(sprite.pixels.x), height = static_cast<int>(sprite.pixels.y);
    auto pixels = sprite.page->ReadSprite(sprite);
    if (pixels.rgba.empty()) return;
    const int pitch = ::Pixels::Framed(width) * 4;
    uint8_t* first = pixels.rgba.data() + ::Pixels::kFrame * (pitch + 4);
    SDL_Surface* icon = SDL_CreateRGBSurfaceWithFormatFrom(first, width, height, 32, pitch, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(window, icon);
    SDL_FreeSurface(icon);
}

Vec2 Window::Pixels() const {
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(window, &width, &height);
    return {static_cast<float>(width), static_cast<float>(height)};
}

// Waits for the next frame by itself: not every driver waits for the display, and an unchanged picture is not shown
// again at all.
void Window::Present(bool changed) {
    if (changed) SDL_GL_SwapWindow(window);
    exposed = false;
    // Nobody is there: the screen may go dark, and the computer sleep. A clock that goes on must not keep them awake.
    const bool isAlone = Calm::Pace() == 0, isCalm = isAlone && !changed;  // a touch then ends the wait
    if (isAlone) {
        SDL_EnableScreenSaver();
    } else {
        SDL_DisableScreenSaver();
    }
    const double frame = isCalm ? kCalmFrameSeconds : frameSeconds, left = presented + frame - Now();
    if (left > frame * 0.2) {
        const int milliseconds = static_cast<int>(left * 1000);
        if (isCalm) {
            SDL_WaitEventTimeout(nullptr, milliseconds);
        } else {
            SDL_Delay(static_cast<Uint32>(milliseconds));
        }
    }
    presented = Now();
}

void Window::WaitForEvent() {
    SDL_WaitEventTimeout(nullptr, 100);
}

void Window::HandleEvents(Scene& scene, PointerInput& pointer) {
    SDL_Event event, next;
    while (SDL_PollEvent(&event)) {
        // A mouse reports up to a thousand movements a second; of those in a row the last is enough.
        const bool isMotion = event.type == SDL_MOUSEMOTION;
        if (isMotion && SDL_PeepEvents(&next, 1, SDL_PEEKEVENT, SDL_FIRSTEVENT, SDL_LASTEVENT) == 1 &&
            next.type == SDL_MOUSEMOTION && next.motion.which == event.motion.which) {
            continue;
        }
        Handle(event, scene, pointer);
    }
    FollowFocus();
}

// Tells the system whether the player types, and where the window of an input method should stand.
void Window::FollowFocus() {
    TextInput* field = Keyboard::Focus();
    if (bool(field) != (SDL_IsTextInputActive() == SDL_TRUE)) {
        if (field) {
            SDL_StartTextInput();
        } else {
            SDL_StopTextInput();
        }
    }
    if (!field) return;
    const Rect caret = field->CaretRect();
    if (caret == caretShown) return;
    caretShown = caret;
    int width = 1, height = 1;
    SDL_GetWindowSize(window, &width, &height);
    const Vec2 pixels = Pixels(), scale{static_cast<float>(width) / pixels.x, static_cast<float>(height) / pixels.y};
    const Vec2 size = caret.Size() * scale, at = Vec2{caret.min.x, pixels.y - caret.max.y} * scale;
    const SDL_Rect place{static_cast<int>(at.x), static_cast<int>(at.y), static_cast<int>(size.x) + 1,
                         static_cast<int>(size.y) + 1};
    SDL_SetTextInputRect(&place);
}

Vec2 Window::ToWorld(float x, float y) const {
    const Vec2 pixels = Pixels();
    return {x * pixels.x, (1 - y) * pixels.y};
}

bool Window::HandleWindowKey(const SDL_KeyboardEvent& event) {
    const bool isEnter = event.keysym.sym == SDLK_RETURN || event.keysym.sym == SDLK_KP_ENTER;
    if (event.keysym.sym != SDLK_F11 && !(isEnter && (event.keysym.mod & KMOD_ALT))) return false;
    if (event.type == SDL_KEYDOWN && !event.repeat) {
        const bool isFull = SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN_DESKTOP;
        SDL_SetWindowFullscreen(window, isFull ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
    }
    return true;
}

void Window::HandleKey(const SDL_KeyboardEvent& event) {
    const std::optional<Key> key = KeyOf(event.keysym);
    if (!key) return;
    if (event.type == SDL_KEYUP) return Keyboard::Release(*key);
    if (event.repeat && !Keyboard::Focus()) return;  // the Escape that has ended typing is still held
    const bool isPaste = *key == Key('V') && (event.keysym.mod & (KMOD_CTRL | KMOD_GUI));
    if (!isPaste || !Keyboard::Focus()) return Keyboard::Press(*key);
    char* text = SDL_GetClipboardText();
    Keyboard::Type(text);
    SDL_free(text);
}

// The mouse is number 0, and each finger has the lowest number that is free.
void Window::HandleFinger(const SDL_TouchFingerEvent& event, PointerInput& pointer) {
    const Vec2 place = ToWorld(event.x, event.y);
    if (event.type == SDL_FINGERDOWN) {
        int number = 1;
        const auto isTaken = [&](const auto& finger) { return finger.second == number; };
        while (std::any_of(fingers.begin(), fingers.end(), isTaken)) ++number;
        fingers[event.fingerId] = number;
        return pointer.Down(number, place);
    }
    const auto finger = fingers.find(event.fingerId);
    if (finger == fingers.end()) return;
    const int number = finger->second;
    if (event.type == SDL_FINGERMOTION) return pointer.Move(number, place);
    fingers.erase(finger);
    pointer.Up(number, place);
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
            HandleWindow(event, scene, pointer);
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
        case SDL_MOUSEWHEEL: {
            const float step = kWheelStep * scene.CanvasScale();  // turned towards the player, the content moves up
            pointer.Wheel(mouse(event.wheel.mouseX, event.wheel.mouseY),
                          {-event.wheel.preciseX * step, -event.wheel.preciseY * step});
            break;
        }
        case SDL_RENDER_DEVICE_RESET:  // phones take the context away while the game is in the background
            contextLost = exposed = true;
            break;
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            if (!HandleWindowKey(event.key)) HandleKey(event.key);
            break;
        case SDL_TEXTINPUT:
            // Shortcuts come as text, too. Ctrl with Alt is none: it types a key's third sign.
            if ((SDL_GetModState() & KMOD_CTRL) && !(SDL_GetModState() & KMOD_ALT)) break;
            Keyboard::Type(event.text.text);
            break;
        case SDL_TEXTEDITING:
            Keyboard::Compose(event.edit.text);
            break;
        case SDL_TEXTEDITING_EXT:
            Keyboard::Compose(event.editExt.text);
            SDL_free(event.editExt.text);
            break;
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP:
            HandleFinger(event.tfinger, pointer);
            break;
        default:
            break;
    }
}

void Window::HandleWindow(const SDL_Event& event, Scene& scene, PointerInput& pointer) {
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
            pointer.Cancel();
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
    if (on) SDL_EnableScreenSaver();
    if (on && beforePause) beforePause();
    Sounds::SetPaused(on);
    scene.PauseChanged(on);
}
