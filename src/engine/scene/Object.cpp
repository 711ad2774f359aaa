#include "engine/scene/Object.h"

#include "engine/scene/Scene.h"
#include "engine/ui/Control.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Widgets.h"

Object::Object(std::string name) : name(std::move(name)) {}

Object::~Object() {
    for (auto& component : components) component->StopAllRoutines();  // they may still use the derived members
}

// ---- Tree

Object* Object::AddChild(std::unique_ptr<Object> child) {
    Object* added = child.get();
    added->parent = this;
    if (IsDestroyed()) added->MarkDestroyed(true);
    children.push_back(std::move(child));
    added->JoinScene(scene);
    added->UpdateInTree();
    added->placeChildren = true;
    added->WishChanged();
    if (!scene) return added;
    if (!added->awake) added->Wake();
    added->UpdateRunning();
    return added;
}

Object* Object::AddChild(std::string childName) {
    auto child = std::make_unique<Object>(std::move(childName));
    child->placement.anchorMin = {0, 0};
    child->placement.anchorMax = {1, 1};
    child->width.mode = child->height.mode = Length::Fill;
    return AddChild(std::move(child));
}

std::unique_ptr<Object> Object::TakeOut() {
    auto& siblings = parent->children;
    const auto place = siblings.begin() + SiblingIndex();
    auto taken = std::move(*place);
    siblings.erase(place);
    WishChanged();
    parent = nullptr;
    return taken;
}

Snapshot<Object> Object::Children() {
    return Snapshot<Object>(children);
}
Snapshot<const Object> Object::Children() const {
    return Snapshot<const Object>(children);
}
Snapshot<Component> Object::Components() {
    return Snapshot<Component>(components);
}
Snapshot<const Component> Object::Components() const {
    return Snapshot<const Component>(components);
}

const Object& Object::Root() const {
    return parent ? parent->Root() : *this;
}

void Object::SetParent(Object& newParent, KeepPlace keep) {
    if (!parent || newParent.IsBelow(*this)) return;
    const Vec2 worldPosition = keep == KeepPlace::World ? WorldPosition() : Vec2{};
    const float worldScale = keep == KeepPlace::World ? ToWorld().ScaleFactor() : 1;
    const Vec2 oldSize = keep == KeepPlace::World ? Size() : Vec2{};

    if (!parent || newParent.IsBelow(*this)) return;  // a hook of the layout that Size needs may have moved it
    if (inTree && !newParent.inTree) LoseTouches();
    if (!parent || newParent.IsBelow(*this)) return;
    std::unique_ptr<Object> self = TakeOut();
    parent = &newParent;
    newParent.children.push_back(std::move(self));
    if (IsDestroyed() != newParent.IsDestroyed()) MarkDestroyed(newParent.IsDestroyed());
    JoinScene(newParent.scene);
    UpdateInTree();
    UpdateRunning();
    WishChanged();

    if (keep == KeepPlace::World) {
        placement.anchorMin = placement.anchorMax = {0.5f, 0.5f};  // its size no longer follows a parent's
        SetSize({stretch.x != 0 ? oldSize.x / stretch.x : 0, stretch.y != 0 ? oldSize.y / stretch.y : 0});
        const float newScale = ToWorld().ScaleFactor();
        if (newScale != 0) SetScale(placement.scale * (worldScale / newScale));
        SetWorldPosition(worldPosition);
    }
    ParentChanged();
}

void Object::ParentChanged() {
    for (const auto& component : Components()) {
        RunGuarded("OnParentChanged", &*component, [&] { component->OnParentChanged(); });
    }
    for (const auto& child : Children()) child->ParentChanged();
}

int Object::SiblingIndex() const {
    if (!parent) return 0;
    const auto& siblings = parent->children;
    const auto self = std::find_if(siblings.begin(), siblings.end(), [this](auto& o) { return o.get() == this; });
    return static_cast<int>(self - siblings.begin());
}

void Object::SetSiblingIndex(int index) {
    if (!parent) return;
    auto& siblings = parent->children;
    const int from = SiblingIndex(), to = std::clamp(index, 0, static_cast<int>(siblings.size()) - 1);
    if (from == to) return;
    if (from < to) {
        std::rotate(siblings.begin() + from, siblings.begin() + from + 1, siblings.begin() + to + 1);
    } else {
        std::rotate(siblings.begin() + to, siblings.begin() + from, siblings.begin() + from + 1);
    }
    if (parent->layout) parent->MarkForLayout();
}

void Object::MoveToFront() {
    SetSiblingIndex(parent ? static_cast<int>(parent->children.size()) : 0);
}
void Object::MoveToBack() {
    SetSiblingIndex(0);
}

void Object::CollectShown(std::vector<Object*>& found) {
    if (!active) return;
    found.push_back(this);
    for (const auto& child : children) child->CollectShown(found);
}

bool Object::Has(std::string_view typeName) const {
    return std::ranges::any_of(components, [=](const auto& component) { return component->IsA(typeName); });
}

Object* Object::Find(std::string_view wanted) {
    return const_cast<Object*>(std::as_const(*this).Find(wanted));
}
const Object* Object::Find(std::string_view wanted) const {
    std::vector<const Object*> level{this};
    while (!level.empty()) {
        std::vector<const Object*> next;
        for (const Object* object : level) {
            for (const auto& child : object->children) {
                if (child->name == wanted) return child.get();
                next.push_back(child.get());
            }
        }
        level = std::move(next);
    }
    return nullptr;
}

bool Object::IsBelow(const Object& other) const {
    for (const Object* object = this; object; object = object->parent) {
        if (object == &other) return true;
    }
    return false;
}

// ---- Life

void Object::JoinScene(Scene* newScene) {
    if (scene == newScene) return;
    scene = newScene;
    for (auto& child : children) child->JoinScene(newScene);
}

void Object::UpdateInTree() {
    const bool now = scene && active && !IsDestroyed() && (!parent || parent->inTree);
    if (now == inTree) return;  // then nothing changes below either
    inTree = now;
    for (auto& child : children) child->UpdateInTree();
}

void Object::Wake() {
    for (const auto& child : Children()) {
        if (!child->awake) child->Wake();
    }
    awake = true;
    for (const auto& one : Components()) {
        Component& component = *one;
        if (component.awake) continue;
        component.awake = true;
        RunGuarded("OnCreated", &component, [&] { component.OnCreated(); });
    }
}

void Object::UpdateRunning() {
    for (const auto& one : Components()) {
        Component& component = *one;
        const bool now = inTree && component.awake && component.enabled;
        if (!inTree) component.StopRoutinesOfHidden();
        if (now == component.running) continue;
        component.running = now;
        if (now) {
            scene->List(component);
            RunGuarded("OnEnabled", &component, [&] { component.OnEnabled(); });
        } else {
            RunGuarded("OnDisabled", &component, [&] { component.OnDisabled(); });
        }
    }
    for (const auto& child : Children()) child->UpdateRunning();
}

void Object::LoseTouches() {
    if (scene && scene->pointer) scene->pointer->LetGoOf(*this);
}

void Object::SetActive(bool on) {
    if (inTree && !on) LoseTouches();
    if (on == active) return;
    active = on;
    WishChanged();
    UpdateInTree();
    UpdateRunning();
}

void Object::Destroy() {
    if (inTree) LoseTouches();
    if (!parent) return;
    if (!scene) {
        TakeOut();
        return;
    }
    scene->destroyedObjects.push_back(TakeOut());
    MarkDestroyed(true);
    UpdateInTree();  // no more frames; OnDisabled and OnDestroyed come when it goes
}

void Object::DestroyChildren() {
    if (IsDestroyed()) return;  // they go with it
    while (!children.empty()) children.back()->Destroy();
}

void Object::MarkDestroyed(bool on) {
    SetDestroyed(on);
    for (const auto& component : Components()) {
        component->SetDestroyed(on);
        if (on) component->StopAllRoutines();
    }
    for (const auto& child : Children()) child->MarkDestroyed(on);
}

Component* Object::AddComponent(std::unique_ptr<Component> added) {
    Component* component = added.get();
    component->object = this;
    component->wanted = component->WantedHooks();
    wanted |= component->wanted;
    components.push_back(std::move(added));
    if (auto* found = dynamic_cast<Group*>(component)) group = found;
    if (auto* found = dynamic_cast<Mask*>(component)) mask = found;
    if (auto* found = dynamic_cast<SubCanvas*>(component)) subCanvas = found;
    if (auto* found = dynamic_cast<Control*>(component)) control = found;
    if (auto* found = dynamic_cast<LayoutGroup*>(component)) layout = found;
    if (auto* found = dynamic_cast<AspectRatio*>(component)) aspect = found;
    ContentChanged();
    if (scene && awake) {
        component->awake = true;
        RunGuarded("OnCreated", component, [&] { component->OnCreated(); });
        UpdateRunning();
    }
    return component;
}

// ---- Components

void Component::SetEnabled(bool on) {
    if (on == enabled) return;
    enabled = on;
    if (object) object->UpdateRunning();
}
bool Component::IsActiveAndEnabled() const {
    return enabled && object && object->IsActiveInTree();
}
bool Component::IsLiving() const {
    return object && object->scene && !IsDestroyed() && RoutineOwner::IsLiving();
}
bool Component::AcceptsRoutines() const {
    return object && object->IsActiveInTree();
}
