// The living object tree and its frame:
//
//     BeginFrame -> input -> replies and hand-overs from other threads -> Step: OnStart, OnFrame, routines, OnAnimate,
//     OnLateFrame, layout, end-of-frame routines -> drawing -> EndFrame: what was destroyed goes
//
// App does this; a test may do the same by hand.
#pragma once

#include <functional>
#include <memory>
#include <stdexcept>
#include <vector>

#include "engine/scene/Object.h"

class PointerInput;

class Scene {
public:
    Scene();
    ~Scene();  // destroys everything, with its hooks
    Scene(const Scene&) = delete;

    Object& Root() { return *root; }
    // The root has the reference resolution at least: on narrow screens it is higher, on wide ones wider.
    void SetScreen(Vec2 pixels);
    float CanvasScale() const { return canvasScale; }  // screen pixels for one canvas unit
    Vec2 ScreenSize() const { return screen; }
    static constexpr Vec2 ReferenceResolution{1080, 1920};

    void BeginFrame(double seconds);  // only here do the game's clock and the routines' waits move on
    void Step(double seconds);
    void EndFrame();

    void PauseChanged(bool paused);
    void FocusChanged(bool focused);
    void Quit();

private:
    friend class Object;
    friend class Component;
    friend class PointerInput;
    void List(Component& component);
    static void TellDestroyed(Component& component);
    static bool HasEnded(const Ref<Component>& component);
    template <class Hook>
    void Run(std::vector<Ref<Component>>& components, const char* hookName, Hook hook);

    std::unique_ptr<Object> root;
    PointerInput* pointer = nullptr;
    std::vector<Ref<Component>> notStarted, frame, animate, lateFrame, application;
    std::vector<std::unique_ptr<Object>> destroyedObjects;
    float canvasScale = 1;
    Vec2 screen = ReferenceResolution;
};

// Thrown where going on makes no sense (a build without its own configuration); everything else is logged where it
// happens and ends only that.
struct FatalError : std::runtime_error {
    using runtime_error::runtime_error;
};
// Runs it; an exception is logged with `what` and goes no further, unless it is a FatalError. What fails again and
// again, such as a hook of every frame, is told once in each scene.
void RunGuarded(const char* what, const Component* component, const std::function<void()>& work);
// The same with words of your own in the log, before the exception's.
void RunGuarded(const std::function<std::string()>& words, const std::function<void()>& work);
