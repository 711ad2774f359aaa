// The window, or without a display a surface in memory, with its OpenGL context; and what the player does to it.
#pragma once

#include <functional>
#include <map>
#include <utility>

#include "engine/core/Geometry.h"

class PointerInput;
class Scene;
struct SpriteInfo;
struct SDL_Window;
struct SDL_KeyboardEvent;
struct SDL_TouchFingerEvent;
union SDL_Event;

class Window {
public:
    Window(int width, int height, bool visible);  // without a size a visible one takes what the display allows
    ~Window();

    void SetIcon(const SpriteInfo& sprite);
    void HandleEvents(Scene& scene, PointerInput& pointer);
    void WaitForEvent();         // while there is nothing to show
    void Present(bool changed);  // returns when it is time for another picture
    bool IsVisible() const { return visible; }
    bool IsClosed() const { return closed; }
    bool IsPaused() const { return paused; }
    bool NeedsPicture() const { return exposed; }                         // what it showed is lost
    bool TakeContextLoss() { return std::exchange(contextLost, false); }  // there is a new one, and it is empty
    Vec2 Pixels() const;

    std::function<void()> beforePause;  // may still free textures: afterwards a phone takes the context away

private:
    void Handle(const SDL_Event& event, Scene& scene, PointerInput& pointer);
    bool HandleWindowKey(const SDL_KeyboardEvent& event);  // false: it is for the game
    void HandleKey(const SDL_KeyboardEvent& event);
    void HandleFinger(const SDL_TouchFingerEvent& event, PointerInput& pointer);
    void HandleWindow(const SDL_Event& event, Scene& scene, PointerInput& pointer);
    void FollowFocus();
    void SetFocused(bool on, Scene& scene);
    void SetPaused(bool on, Scene& scene);
    Vec2 ToWorld(float x, float y) const;  // from the fractions of the window, y down

    SDL_Window* window = nullptr;
    double frameSeconds = 1.0 / 60, presented = 0;
    std::map<int64_t, int> fingers;  // to pointer numbers; 0 is the mouse
    Rect caretShown;
    const bool visible;
    bool closed = false, paused = false, focused = true, exposed = true, contextLost = false;
};
