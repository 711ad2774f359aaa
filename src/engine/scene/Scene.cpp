#include "engine/scene/Scene.h"

#include <deque>
#include <set>

#include "engine/device/Log.h"
#include "engine/device/System.h"
#include "engine/device/Time.h"
#include "engine/motion/Calm.h"
#include "engine/motion/Tweens.h"

static std::set<std::string>& ToldFailures() {
    static std::set<std::string> told;
    return told;
}

void RunGuarded(const std::function<std::string()>& words, const std::function<void()>& work) {
    try {
        work();
    } catch (const FatalError&) {
        throw;
    } catch (const std::exception& error) {
        const std::string failure = words() + error.what();
        if (ToldFailures().insert(failure).second) Log::WriteFailure(failure);
    }
}
void RunGuarded(const char* what, const Component* component, const std::function<void()>& work) {
    const char* type = component ? component->TypeName() : "";  // the component may be gone afterwards
    RunGuarded([=] { return std::string(type) + (*type ? "." : "") + what + " failed: "; }, work);
}

Scene::Scene() : root(std::make_unique<Object>("Scene")) {
    ToldFailures().clear();
    Calm::Disturb();
    root->scene = this;
    root->awake = true;
    root->UpdateInTree();
    SetScreen(screen);
}

Scene::~Scene() {
    root->DestroyChildren();
    EndFrame();
    Tweens::Clear();
    Time::SetScale(1);
}

void Scene::SetScreen(Vec2 pixels) {
    screen = pixels;
    const Vec2 covered = System::ScreenSize() - System::SafeArea().Size();
    const Vec2 free = pixels - covered;  // all that is to be touched lies there, and is drawn for that resolution
    canvasScale = std::min(free.x / ReferenceResolution.x, free.y / ReferenceResolution.y);
    root->PlaceIn({{0, 0}, pixels / canvasScale});
    System::SetScreenSize(pixels);
}

void Scene::List(Component& component) {
    if (!component.started) notStarted.push_back(&component);
    if (component.listed) return;
    component.listed = true;
    if (component.wanted & HookProbe::Frame) frame.push_back(&component);
    if (component.wanted & HookProbe::Animate) animate.push_back(&component);
    if (component.wanted & HookProbe::LateFrame) lateFrame.push_back(&component);
    if (component.wanted & HookProbe::Application) application.push_back(&component);
}

// A component that is destroyed but still running has not ended: a last hook may take it back into the tree.
bool Scene::HasEnded(const Ref<Component>& component) {
    return !component.get() || !component->running;
}

template <class Hook>
void Scene::Run(std::vector<Ref<Component>>& components, const char* hookName, Hook hook) {
    const size_t count = components.size();  // what a hook adds begins with the next frame
    bool someEnded = false;
    for (size_t i = 0; i < count; ++i) {
        Component* component = components[i].get();
        if (components[i] && component->running && component->started && component->object->IsActiveInTree()) {
            RunGuarded(hookName, component, [&] { hook(*component); });
        }
        if (HasEnded(components[i])) someEnded = true;
    }
    if (!someEnded) return;
    // An ended one leaves all lists together, so that it enters them all again when it comes back.
    for (auto* list : {&frame, &animate, &lateFrame, &application}) {
        for (const auto& component : *list) {
            if (HasEnded(component) && component.get()) component->listed = false;
        }
        std::erase_if(*list, HasEnded);
    }
}

void Scene::BeginFrame(double seconds) {
    Time::Advance(seconds);
    Calm::Advance(seconds);
    Routines::BeginFrame(Time::FrameSeconds());
}

void Scene::Step(double seconds) {
    const float step = static_cast<float>(seconds * Time::Scale());
    const auto startNew = [this] {
        std::vector<Ref<Component>> starting = std::exchange(notStarted, {});
        for (const auto& component : starting) {
            if (!component || component->started || !component->running) continue;  // listed again once it is enabled
            component->started = true;
            RunGuarded("OnStart", component.get(), [&] { component->OnStart(); });
        }
        return starting;
    };
    startNew();
    Run(frame, "OnFrame", [step](Component& component) { component.OnFrame(step); });
    Routines::RunFrame();
    Tweens::Advance();
    Run(animate, "OnAnimate", [step](Component& component) { component.OnAnimate(step); });
    Run(lateFrame, "OnLateFrame", [step](Component& component) { component.OnLateFrame(step); });
    root->LayOutNow();
    Routines::RunEndOfFrame();
    // Components that came in this frame get a frame of 0 seconds before they are drawn: a screen that fades in or
    // fills itself would flash otherwise.
    while (!notStarted.empty()) {
        std::vector<Ref<Component>> added = startNew();
        Run(added, "OnFrame", [](Component& component) { component.OnFrame(0); });
        Run(added, "OnAnimate", [](Component& component) { component.OnAnimate(0); });
        Run(added, "OnLateFrame", [](Component& component) { component.OnLateFrame(0); });
    }
    root->LayOutNow();  // what those routines and triggers changed is drawn, too
}

void Scene::EndFrame() {
    std::deque<std::vector<std::unique_ptr<Object>>> goneObjects;  // all stay until the last hook has run
    while (!destroyedObjects.empty()) {                            // hooks may destroy more
        const auto& objects = goneObjects.emplace_back(std::exchange(destroyedObjects, {}));
        for (const auto& object : objects) {
            object->UpdateRunning();
            std::vector<Component*> all;
            object->CollectInChildren<Component>(all, true);
            for (Component* component : all) TellDestroyed(*component);
        }
    }
}

// Calls OnDestroyed once, though hooks may destroy parts of what goes; and not for what they have taken back into the
// tree.
void Scene::TellDestroyed(Component& component) {
    if (!component.IsDestroyed()) return;
    component.StopAllRoutines();
    if (!std::exchange(component.awake, false)) return;
    RunGuarded("OnDestroyed", &component, [&] { component.OnDestroyed(); });
}

void Scene::PauseChanged(bool paused) {
    Run(application, "OnApplicationPause", [paused](Component& component) { component.OnApplicationPause(paused); });
}
void Scene::FocusChanged(bool focused) {
    Run(application, "OnApplicationFocus", [focused](Component& component) { component.OnApplicationFocus(focused); });
}
void Scene::Quit() {
    Run(application, "OnApplicationQuit", [](Component& component) { component.OnApplicationQuit(); });
}
