// A component gives a scene object behaviour. Derive, name the class with UI_COMPONENT, override the hooks you need:
//
//     class PulsingIcon : public Component {
//         UI_COMPONENT(PulsingIcon, Component)
//         void OnFrame(float seconds) override;
//         float speed = 1;
//     };
//     UI_TEMPLATE(PulsingIcon, speed)        // once, in the .cpp: the fields that a template sets (template/Fields.h)
//
// Hooks come in this order: OnCreated (inside the call that creates it, before the opener goes on), OnEnabled,
// OnStart (once, before its first frame), OnFrame, OnAnimate (clips and tweens, after the routines), OnLateFrame,
// OnDisabled, OnDestroyed.
// An exception in a hook is logged and ends only that hook. Components of a template get no hooks.
#pragma once

#include <memory>
#include <string_view>
#include <type_traits>

#include "engine/core/Geometry.h"
#include "engine/core/Ref.h"
#include "engine/core/Routine.h"

class Canvas;
class Object;
class TemplateFields;
struct HookProbe;

class Component : public Tracked, public RoutineOwner {
public:
    static constexpr const char* kTypeName = "Component";

    Object* object = nullptr;  // the object it sits on; set before OnCreated

    virtual const char* TypeName() const { return kTypeName; }
    virtual bool IsA(std::string_view typeName) const { return typeName == kTypeName; }

    bool IsEnabled() const { return enabled; }  // its own switch, beside the object's
    void SetEnabled(bool on);
    bool IsActiveAndEnabled() const;        // and so is everything above it
    bool AcceptsRoutines() const override;  // while its object is active in the tree

protected:
    virtual void OnCreated() {}
    virtual void OnEnabled() {}
    virtual void OnStart() {}
    virtual void OnFrame(float /*seconds*/) {}
    virtual void OnAnimate(float /*seconds*/) {}
    virtual void OnLateFrame(float /*seconds*/) {}
    virtual void OnDisabled() {}
    virtual void OnDestroyed() {}
    virtual void OnRectChanged() {}    // the object's size differs after a layout
    virtual void OnParentChanged() {}  // of the object or of one above it
    virtual void OnApplicationPause(bool /*paused*/) {}
    virtual void OnApplicationFocus(bool /*focused*/) {}
    virtual void OnApplicationQuit() {}

    virtual void OnDraw(Canvas&) {}
    // The size that its content asks for when that much width is there (below 0: any). A side of -1: no wish.
    virtual Vec2 OnMeasure(float /*availableWidth*/) { return {-1, -1}; }

    // Written by UI_COMPONENT and UI_TEMPLATE.
    virtual unsigned WantedHooks() const { return 0; }
    virtual std::unique_ptr<Component> Clone() const = 0;
    virtual void BindTemplate(TemplateFields&) {}

    bool IsLiving() const override;  // in a scene, and not destroyed

private:
    friend class Object;
    friend class ObjectCopier;
    friend class Scene;
    friend class Renderer;
    friend class TemplateBuilder;
    friend struct ::HookProbe;

    // Kept by Object and Scene.
    unsigned wanted = 0;
    bool enabled = true, awake = false, running = false, started = false, listed = false;
};

// Finds out which hooks a class overrides, so that a frame visits only the components that want it.
struct HookProbe {
    enum : unsigned {
        Frame = 1,
        Animate = 2,
        LateFrame = 4,
        Draw = 8,
        Measure = 16,
        RectChanged = 32,
        Application = 64,
        DrawFar = 128  // also beyond its rectangle: a class with a member kDrawsFar
    };

    template <class C>
    static constexpr unsigned Wanted() {
        unsigned hooks = 0;  // a hook that is not overridden is still a member of Component
        if (!std::is_same_v<decltype(&C::OnFrame), void (Component::*)(float)>) hooks |= Frame;
        if (!std::is_same_v<decltype(&C::OnAnimate), void (Component::*)(float)>) hooks |= Animate;
        if (!std::is_same_v<decltype(&C::OnLateFrame), void (Component::*)(float)>) hooks |= LateFrame;
        if (!std::is_same_v<decltype(&C::OnDraw), void (Component::*)(Canvas&)>) hooks |= Draw;
        if (!std::is_same_v<decltype(&C::OnMeasure), Vec2 (Component::*)(float)>) hooks |= Measure;
        if (!std::is_same_v<decltype(&C::OnRectChanged), void (Component::*)()>) hooks |= RectChanged;
        if (!std::is_same_v<decltype(&C::OnApplicationPause), void (Component::*)(bool)> ||
            !std::is_same_v<decltype(&C::OnApplicationFocus), void (Component::*)(bool)> ||
            !std::is_same_v<decltype(&C::OnApplicationQuit), void (Component::*)()>) {
            hooks |= Application;
        }
        if constexpr (requires { C::kDrawsFar; }) hooks |= DrawFar;
        return hooks;
    }
};

// First line of every component class; the rest of what it declares is written by UI_TEMPLATE in the .cpp.
#define UI_COMPONENT(Class, Base)                             \
public:                                                       \
    using Self = Class;                                       \
    using Super = Base;                                       \
    static constexpr const char* kTypeName = #Class;          \
    const char* TypeName() const override {                   \
        return kTypeName;                                     \
    }                                                         \
    bool IsA(std::string_view typeName) const override {      \
        return typeName == kTypeName || Super::IsA(typeName); \
    }                                                         \
                                                              \
protected:                                                    \
    unsigned WantedHooks() const override;                    \
    std::unique_ptr<Component> Clone() const override;        \
    void BindTemplate(TemplateFields& fields) override;       \
                                                              \
private:                                                      \
    struct TemplateCalls;                                     \
    friend struct ::HookProbe;
