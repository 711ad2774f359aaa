// Pointer input and the button. A press goes to the topmost element under it that catches touches, then up to the first
// ancestor that handles it.
#pragma once

#include <map>

#include "engine/core/Callback.h"
#include "engine/scene/Object.h"
#include "engine/ui/Widgets.h"

struct PointerEvent {
    int pointer = 0;
    Vec2 position, pressPosition, delta;  // world units
    bool dragging = false;
};

// Implemented by components that want the pointer.
class PointerHandler {
public:
    virtual ~PointerHandler() = default;
    virtual void OnPointerDown(const PointerEvent&) {}
    virtual void OnPointerUp(const PointerEvent&) {}
    virtual void OnPointerClick(const PointerEvent&) {}  // after the up, when it was released on the same element
};

class CustomButton : public Component, public PointerHandler {
    UI_COMPONENT(CustomButton, Component)
public:
    Event<> onClick;
    Event<> onClickWhileDisabled;

    template <auto Method, class C>
    void SetAction(C* owner) {  // replaces all click listeners
        onClick.Set(Action::To<Method>(owner));
    }
    void SetAction(Action action) { onClick.Set(std::move(action)); }
    void SetText(std::string text);  // of its label, when it has one
    void SetInteractable(bool on) { interactable = on; }
    bool IsInteractable() const;  // itself and the groups above it

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnPointerClick(const PointerEvent& event) override;

private:
    static constexpr float kPressedScale = 0.94f;
    Optional<Text> label;
    bool interactable = true, pressed = false;
};

// Turns what the mouse or the fingers do into calls of PointerHandlers. One per scene.
class Scene;
class PointerInput {
public:
    explicit PointerInput(Scene& scene) : scene(scene) {}
    void Down(int pointer, Vec2 world);
    void Move(int pointer, Vec2 world);
    void Up(int pointer, Vec2 world);

    // The topmost element there that catches touches: the order is that of drawing.
    static Object* ObjectAt(Scene& scene, Vec2 world);

private:
    struct Press {
        Ref<Object> handler;  // the element that got the press
        PointerEvent event;
    };
    static Object* HandlerOf(Object* object);
    template <class Call>
    void Tell(const Ref<Object>& handler, const char* what, Call call);

    Scene& scene;
    std::map<int, Press> presses;
};
