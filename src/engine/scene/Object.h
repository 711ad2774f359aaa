// A scene object: a rectangle in a tree, with components on it. The first child is drawn first, so behind the others.
//
// A template is an ordinary object tree that never lives: code may ask its components for an id or a size before it
// opens the screen. Instantiate copies it; references between its parts then point into the copy, and listeners,
// routines and running clips are not copied. A living object can be copied the same way.
//
// Destroy takes the object out of its parent at once: references to it read as empty, its routines stop and it hears no
// more callbacks. Its last hooks come and its memory goes at the end of the frame, so the handlers that are still
// running may go on using it.
//
// Through a const object, as a template lends itself out, everything on it and below it is const too.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/scene/Component.h"

class Animator;
class AspectRatio;
class Control;
class Group;
class LayoutGroup;
class Mask;
class Scene;
class SubCanvas;

// Where a rectangle lies in its parent. Anchors are fractions of the parent's size; position is the pivot's distance
// from its anchor point. Its size is no part of this: see Object::SetSize.
struct Placement {
    Vec2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f}, pivot{0.5f, 0.5f};
    Vec2 position;
    Vec2 beyond;         // how much longer a side that fills is than the span between its anchors; a margin is below 0
    Vec2 scale{1, 1};    // negative: mirrored
    float rotation = 0;  // degrees, counter-clockwise, around the pivot
    friend bool operator==(const Placement&, const Placement&) = default;
};

// What a side of an element is long: as its content, a fixed number of units, or all there is.
//
//     row->SetSize(600, Length::Content);
struct Length {
    enum Mode : uint8_t { Content, Fixed, Fill } mode = Content;
    float value = 0;  // Fill: its share of the room beside others that fill; 0 counts as 1
    constexpr Length() = default;
    constexpr Length(Mode mode, float value = 0) : mode(mode), value(value) {}
    constexpr Length(float units) : mode(Fixed), value(units) {}
    friend bool operator==(const Length&, const Length&) = default;
};

// What a running clip adds to the pose as laid out.
struct Pose {
    Vec2 move;
    float scale = 1, scaleX = 1, scaleY = 1, rotation = 0, alpha = 1;
    float fill = 1;  // of its image
    float grey = 0;  // with all that is below it, as the tint
    Color tint;
};

// The components or children of an object as they were when asked for: it may change while one loops over them.
template <class T>
class Snapshot {
public:
    template <class Owned>
    explicit Snapshot(const std::vector<std::unique_ptr<Owned>>& owned) : all(owned.begin(), owned.end()) {}
    size_t size() const { return all.size(); }
    bool empty() const { return all.empty(); }
    Ref<T> operator[](size_t place) const { return all[place]; }
    Ref<T> front() const { return all.front(); }
    Ref<T> back() const { return all.back(); }
    auto begin() const& { return all.begin(); }
    auto end() const& { return all.end(); }
    auto begin() const&& = delete;  // Children().begin() and Children().end() would be of two snapshots
    auto end() const&& = delete;

private:
    std::vector<Ref<T>> all;
};

enum class KeepPlace { Local, World };

class Object final : public Tracked {
public:
    explicit Object(std::string name = {});
    ~Object() override;

    std::string name;

    // ---- Tree
    Object* Parent() { return parent; }
    const Object* Parent() const { return parent; }
    Snapshot<Object> Children();
    Snapshot<const Object> Children() const;
    void DestroyChildren();
    const Object& Root() const;                       // of the tree it is in; on the screen that is the whole canvas
    Object* AddChild(std::unique_ptr<Object> child);  // becomes the last one
    Object* AddChild(std::string childName);          // an empty one that fills this
    void SetParent(Object& newParent, KeepPlace keep = KeepPlace::Local);
    int SiblingIndex() const;
    void SetSiblingIndex(int index);  // beyond the ends: first or last
    void MoveToFront();               // last child, drawn above its siblings
    void MoveToBack();
    Object* Find(std::string_view name);  // the nearest one below, breadth first
    const Object* Find(std::string_view name) const;
    bool IsBelow(const Object& other) const;         // true also for itself
    void CollectShown(std::vector<Object*>& found);  // itself and what is below, without what is switched off

    bool IsActive() const { return active; }  // its own flag
    bool IsActiveInTree() const { return inTree; }
    void SetActive(bool on);
    // Ends presses and drags on it and below it, with their events but without a click or a drop. SetActive and Destroy
    // do that by themselves; this is for what only becomes invisible.
    void LoseTouches();
    void Destroy();  // twice is harmless

    // ---- Components
    template <class T>
    T* Get() {
        return const_cast<T*>(std::as_const(*this).Get<T>());
    }
    template <class T>
    const T* Get() const {
        for (const auto& component : components) {
            if (const auto* found = dynamic_cast<const T*>(component.get())) return found;
        }
        return nullptr;
    }
    bool Has(std::string_view typeName) const;  // a component of this class, or one derived from it
    template <class T>
    T* Add() {
        return static_cast<T*>(AddComponent(std::make_unique<T>()));
    }
    Component* AddComponent(std::unique_ptr<Component> component);  // OnCreated has run when it returns
    Snapshot<Component> Components();
    Snapshot<const Component> Components() const;

    template <class T>
    T* GetInParents() {  // itself first
        return const_cast<T*>(std::as_const(*this).GetInParents<T>());
    }
    template <class T>
    const T* GetInParents() const {
        for (const Object* o = this; o; o = o->parent) {
            if (const T* found = o->Get<T>()) return found;
        }
        return nullptr;
    }
    template <class T>
    T* GetInChildren(bool inactiveToo = false) {  // itself first, then depth first
        return const_cast<T*>(std::as_const(*this).GetInChildren<T>(inactiveToo));
    }
    template <class T>
    const T* GetInChildren(bool inactiveToo = false) const {
        if (const T* found = Get<T>()) return found;
        for (const auto& child : children) {
            if (!child->active && !inactiveToo) continue;
            if (const T* found = std::as_const(*child).GetInChildren<T>(inactiveToo)) return found;
        }
        return nullptr;
    }
    template <class T>
    void CollectInChildren(std::vector<T*>& found, bool inactiveToo = false) {
        Collect<Object>(*this, found, inactiveToo);
    }
    template <class T>
    void CollectInChildren(std::vector<const T*>& found, bool inactiveToo = false) const {
        Collect<const Object>(*this, found, inactiveToo);
    }

    // ---- Rectangle. Reading a size or a world position brings the layout up to date first.
    const Placement& GetPlacement() const { return placement; }
    void SetPlacement(const Placement& value);
    void SetPosition(Vec2 position);
    void SetScale(Vec2 scale);
    void SetScale(float scale) { SetScale(Vec2{scale, scale}); }
    void SetRotation(float degrees);
    void SetAnchors(Vec2 min, Vec2 max);
    void FillParent();

    void SetSize(Length width, Length height);  // in a layout and outside of one
    void SetSize(Vec2 units) { SetSize(units.x, units.y); }
    void SetWidth(Length value) { SetSize(value, height); }
    void SetHeight(Length value) { SetSize(width, value); }
    Length Width() const { return width; }
    Length Height() const { return height; }
    void SetStretch(Vec2 factor);  // on top of its size; a layout sees it, so the neighbours make room
    Vec2 Stretch() const { return stretch; }
    Vec2 ShownScale() const;  // as placed, with what a running clip makes of it: a zoomed map, say
    void SetIgnoreLayout(bool ignore);
    bool IgnoresLayout() const { return ignoreLayout; }

    Vec2 Size() const;
    Vec2 WorldPosition() const;  // of the pivot
    void SetWorldPosition(Vec2 point);
    Transform ToWorld() const;
    Rect WorldRect() const;  // the box around its four corners
    Vec2 Measure(float availableWidth);

    void ContentChanged();  // the size that its content asks for may differ now
    void LayOutNow();       // this and everything below it; otherwise it happens once a frame

    Pose pose;             // written by animators each frame
    float pressScale = 1;  // on top of placement and pose, while a finger presses it

private:
    static Vec2 MeasureGuarded(Component& component, float room);

    template <class Self, class T>
    static void Collect(Self& object, std::vector<T*>& found, bool inactiveToo) {
        for (const auto& component : object.components) {
            if (T* match = dynamic_cast<T*>(component.get())) found.push_back(match);
        }
        for (const auto& child : object.children) {
            if (child->active || inactiveToo) Collect<Self>(*child, found, inactiveToo);
        }
    }

    friend class Component;
    friend class Control;
    friend class LayoutGroup;
    friend class ObjectCopier;
    friend class PointerInput;
    friend class Renderer;
    friend class Scene;
    friend class TemplateBuilder;
    friend class TouchSearch;

    void JoinScene(Scene* newScene);
    void MarkDestroyed(bool on);  // with all that is on it and below it
    void UpdateInTree();          // after the own flag or a parent changed
    void Wake();                  // OnCreated for the tree, children first
    void UpdateRunning();         // OnEnabled and OnDisabled where that changed
    void ParentChanged();
    std::unique_ptr<Object> TakeOut();
    void PlaceIn(Rect cell);  // by a layout: in this object's parent's coordinates
    Transform ToParent() const;
    Vec2 PlacedPivot() const;  // in the parent's coordinates
    void Arrange();            // lays out what changed below this object
    void ArrangeChildren();
    bool FollowsContent() const;
    void WishChanged();         // what it asks of the layout above differs
    void MarkForLayout();       // its children have to be placed again
    void SettleLayout() const;  // of the whole tree that it is in

    Object* parent = nullptr;
    std::vector<std::unique_ptr<Object>> children;
    std::vector<std::unique_ptr<Component>> components;
    Scene* scene = nullptr;  // null in a template

    Placement placement;
    Length width, height;
    Vec2 stretch{1, 1};
    Vec2 corner, size;  // result of the layout: lower left corner in the parent, and size
    Vec2 measured;
    float measuredFor = -2;  // the width that `measured` belongs to; -2: not measured

    // Found when components are added, so that nothing is searched for while drawing or laying out.
    Group* group = nullptr;
    Mask* mask = nullptr;
    SubCanvas* subCanvas = nullptr;
    Control* control = nullptr;
    LayoutGroup* layout = nullptr;
    AspectRatio* aspect = nullptr;
    unsigned wanted = 0;  // hooks of its components, together

    bool active = true, inTree = false, awake = false, ignoreLayout = false;
    bool placeChildren = true, changedBelow = true;
};

std::unique_ptr<Object> CopyTree(const Object& original);  // not yet alive

// Copies a template, or a living object, and brings the copy to life under the parent.
Object* Instantiate(const Object& prototype, Object* parent);
template <class T>
T* Instantiate(const Object& prototype, Object* parent) {
    return Instantiate(prototype, parent)->template Get<T>();
}
