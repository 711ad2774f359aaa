// Pointer input. The mouse is pointer 0, fingers count from 1. A component takes part by implementing a handler:
//
//     class Crate : public Component, public PointerHandler, public DragHandler { ... };
//
// An event goes to the topmost element there that catches touches, or else to its nearest ancestor with such a handler;
// all components of that object that implement it get it, unless they are switched off. The order of one press:
//
//     OnPointerEnter, OnPointerDown, OnPotentialDrag
//     beyond the threshold:  OnDragStart, OnDrag ... (OnPointerUp if the pressed object is not the dragged one)
//     on release:            OnPointerUp, OnPointerClick, OnDrop, OnDragEnd; OnPointerExit of a finger
//
// An element that is hidden or destroyed meanwhile first hears OnPointerUp, OnDragEnd and OnPointerExit, as far as it
// had heard of their beginning, and nothing afterwards.
#pragma once

#include <map>
#include <vector>

#include "engine/scene/Object.h"

class Scene;

struct PointerEvent {
    int pointer = 0;
    Vec2 position, pressPosition;  // world units, which are screen pixels
    Vec2 delta;                    // since the event before; OnWheel: how far the content is to move
    Ref<Object> pressed;           // gets the click, if the pointer is still over it then
    Ref<Object> dragged;           // gets the drag. OnDragStart may clear it, which ends the drag, or name another one
    bool dragging = false;         // a drag has started since the press: tells a click after a drag from a tap
    int dragThreshold = 0;         // screen pixels that it goes before a press becomes a drag
};

class PointerHandler {
public:
    virtual ~PointerHandler() = default;
    virtual void OnPointerDown(PointerEvent&) {}
    virtual void OnPointerUp(PointerEvent&) {}
    virtual void OnPointerClick(PointerEvent&) {}  // released where it was pressed
};

// A pointer is over an element while it is over anything below it, so ancestors are entered too. Fingers enter when
// they go down and exit when they go up.
class HoverHandler {
public:
    virtual ~HoverHandler() = default;
    virtual void OnPointerEnter(PointerEvent&) {}
    virtual void OnPointerExit(PointerEvent&) {}
};

class DragHandler {
public:
    virtual ~DragHandler() = default;
    virtual void OnPotentialDrag(PointerEvent&) {}  // pressed; it may become a drag
    virtual void OnDragStart(PointerEvent&) {}
    virtual void OnDrag(PointerEvent&) {}
    virtual void OnDragEnd(PointerEvent&) {}
    // Whether the object goes with the pointer. It is then looked through: what lies below it is entered and gets the
    // drop.
    virtual bool IsCarried() const { return true; }
};

class DropHandler {
public:
    virtual ~DropHandler() = default;
    virtual void OnDrop(PointerEvent&) {}
};

class WheelHandler {
public:
    virtual ~WheelHandler() = default;
    virtual void OnWheel(PointerEvent&) {}
};

// Turns what the mouse or the fingers do into those calls. One per scene.
class PointerInput {
public:
    explicit PointerInput(Scene& scene);
    ~PointerInput();
    PointerInput(const PointerInput&) = delete;
    void Down(int pointer, Vec2 world);
    void Move(int pointer, Vec2 world);
    void Up(int pointer, Vec2 world);
    void Wheel(Vec2 world, Vec2 movement);
    void Cancel();  // all presses end, without a click or a drop: the game went into the background

    int DragThreshold() const;  // screen pixels
    static bool IsDown();       // a finger lies on the screen, or a mouse button is held
    static void LetGo();        // as Cancel(): a press has done its work while it still lasts

    // The topmost element there that catches touches: the order is that of drawing.
    static Object* ObjectAt(Scene& scene, Vec2 world, const Object* lookThrough = nullptr) {
        return ObjectsAt(scene, {world}, lookThrough)[0];
    }
    static std::vector<Object*> ObjectsAt(Scene& scene, const std::vector<Vec2>& points,
                                          const Object* lookThrough = nullptr);

    // The object itself or its nearest ancestor with such a handler; null when there is none.
    template <class Handler>
    static Object* HandlerOf(Object* object);

    // Hands an event to the handlers of one object:
    //     PointerInput::Tell(outerScroll, &DragHandler::OnDrag, event);
    template <class Handler>
    static void Tell(Object* object, void (Handler::*operation)(PointerEvent&), PointerEvent& event);

    // The press was the start of something else: its object hears of the release now and gets no click.
    static void EndPress(PointerEvent& event);

    // For OnDragStart of an object that does not move that way: the drag goes to what is dragged further up.
    static bool HandDragOver(Object& from, PointerEvent& event);

private:
    friend class Object;
    struct Pointer {
        PointerEvent event;
        std::vector<Ref<Object>> entered;  // innermost first
        bool isDown = false;
    };
    static const Object* Carried(const PointerEvent& event);
    void Hover(Pointer& pointer, Object* over);
    void Drag(PointerEvent& event);
    void Release(Pointer& pointer, Object* below);
    void LetGoOf(const Object& hidden);  // for Object::LoseTouches

    Scene& scene;
    std::map<int, Pointer> pointers;
};

// Takes everything that is done to its element and does nothing with it.
class TouchBlocker : public Component, public PointerHandler, public DragHandler, public WheelHandler {
    UI_COMPONENT(TouchBlocker, Component)
public:
    bool IsCarried() const override { return false; }
};
