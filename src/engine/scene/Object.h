// A scene object: a rectangle in a tree, with components on it. The first child is drawn first, so behind the others.
//
// A template is an ordinary object tree that never lives: code may ask its components for an id or a size before it
// opens the screen. Instantiate copies it; references between its parts then point into the copy, and listeners,
// routines and running clips are not copied. A living object can be copied the same way.
//
// Destroy takes the object out of its parent at once; its hooks and its memory go at the end of the frame, so the
// handlers that are still running may go on reading it.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Component.h"

class Animator;
class Control;
class Group;
class LayoutGroup;
class Mask;
class Scene;
class SubCanvas;

// Where a rectangle lies in its parent. Anchors are fractions of the parent's size; position is the pivot's distance
// from its anchor point, sizeDelta what the size has more than the span between the anchors.
struct Placement {
    Vec2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f}, pivot{0.5f, 0.5f};
    Vec2 position, sizeDelta;
    Vec2 scale{1, 1};    // negative: mirrored
    float rotation = 0;  // degrees, counter-clockwise, around the pivot
    friend bool operator==(const Placement&, const Placement&) = default;
};

// The size an element asks for: that of its content, a fixed one, or all there is.
struct Length {
    enum Mode : uint8_t { Content, Fixed, Fill } mode = Content;
    float value = 0;  // of those that fill a row: its share beside theirs; 0 counts as 1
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

enum class KeepPlace { Local, World };

class Object final : public Tracked {
public:
    explicit Object(std::string name = {});
    ~Object() override;

    std::string name;

    // ---- Tree
    Object* Parent() const { return parent; }
    const Object& Root() const;  // of the tree it is in; on the screen that is the whole canvas
    const std::vector<std::unique_ptr<Object>>& Children() const { return children; }
    Object* AddChild(std::unique_ptr<Object> child);  // becomes the last one
    Object* AddChild(std::string childName);          // an empty one that fills this
    void SetParent(Object& newParent, KeepPlace keep = KeepPlace::Local);
    int SiblingIndex() const;
    void SetSiblingIndex(int index);  // beyond the ends: first or last
    void MoveToFront();               // last child, drawn above its siblings
    void MoveToBack();
    Object* Find(std::string_view name) const;  // the nearest one below, breadth first
    bool IsBelow(const Object& other) const;    // or is it itself

    bool IsActive() const { return active; }  // its own flag
    bool IsActiveInTree() const { return inTree; }
    void SetActive(bool on);
    void Destroy();  // twice is harmless
    bool IsDestroyed() const { return destroyed; }

    // ---- Components
    template <class T>
    T* Get() const {
        for (const auto& component : components) {
            if (auto* found = dynamic_cast<T*>(component.get())) return found;
        }
        return nullptr;
    }
    template <class T>
    T* Add() {
        return static_cast<T*>(AddComponent(std::make_unique<T>()));
    }
    Component* AddComponent(std::unique_ptr<Component> component);  // OnCreated has run when it returns
    void RemoveComponent(Component& component);                     // at the end of the frame
    const std::vector<std::unique_ptr<Component>>& Components() const { return components; }

    template <class T>
    T* GetInParents() const {  // itself first
        for (const Object* o = this; o; o = o->parent) {
            if (T* found = o->Get<T>()) return found;
        }
        return nullptr;
    }
    template <class T>
    T* GetInChildren(bool inactiveToo = false) const {  // itself first, then depth first
        if (T* found = Get<T>()) return found;
        for (const auto& child : children) {
            if (!child->active && !inactiveToo) continue;
            if (T* found = child->GetInChildren<T>(inactiveToo)) return found;
        }
        return nullptr;
    }
    template <class T>
    void CollectInChildren(std::vector<T*>& found, bool inactiveToo = false) const {
        for (const auto& component : components) {
            if (auto* match = dynamic_cast<T*>(component.get())) found.push_back(match);
        }
        for (const auto& child : children) {
            if (child->active || inactiveToo) child->CollectInChildren<T>(found, inactiveToo);
        }
    }

    // ---- Rectangle. Reading a size or a world position brings the layout up to date first.
    const Placement& GetPlacement() const { return placement; }
    void SetPlacement(const Placement& value);
    void SetPosition(Vec2 position);
    void SetSizeDelta(Vec2 size);
    void SetScale(Vec2 scale);
    void SetScale(float scale) { SetScale(Vec2{scale, scale}); }
    void SetRotation(float degrees);
    void SetAnchors(Vec2 min, Vec2 max);
    void FillParent();

    void SetLength(Length width, Length height);  // what a layout, or a content-sized element, reads
    Length Width() const { return width; }
    Length Height() const { return height; }
    void SetStretch(Vec2 factor);  // on top of its size; a layout sees it, so the neighbours make room
    Vec2 Stretch() const { return stretch; }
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

    Pose pose;  // written by animators each frame

private:
    friend class Component;
    friend class Control;
    friend class LayoutGroup;
    friend class ObjectCopier;
    friend class Renderer;
    friend class Scene;
    friend class TemplateBuilder;
    friend class TouchSearch;

    void JoinScene(Scene* newScene);
    void UpdateInTree();   // after the own flag or a parent changed
    void Wake();           // OnCreated for the tree, children first
    void UpdateRunning();  // OnEnabled and OnDisabled where that changed
    void ParentChanged();
    std::unique_ptr<Object> TakeOut();
    void PlaceIn(Rect cell);  // by a layout: in this object's parent's coordinates
    Transform ToParent() const;
    void Arrange();  // lays out what changed below this object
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
    unsigned wanted = 0;  // hooks of its components, together

    bool active = true, inTree = false, awake = false, destroyed = false, ignoreLayout = false;
    bool placeChildren = true, changedBelow = true;
};

std::unique_ptr<Object> CopyTree(const Object& original);  // not yet alive

// Copies a template, or a living object, and brings the copy to life under the parent.
Object* Instantiate(const Object& prototype, Object* parent);
template <class T>
T* Instantiate(const Object& prototype, Object* parent) {
    return Instantiate(prototype, parent)->template Get<T>();
}
