// Weak references: a Ref reads as empty from the moment its target is destroyed, and it never dangles.
//
//     Ref<Image> icon;                      // a field, bound by the template
//     if (icon) icon->SetSprite(...);       // test again after every wait in a routine
//
// Scene objects stay in memory until the frame ends, so what still runs in that step may go on using one: get, -> and *
// work that long. Later get gives null and the others throw; the engine logs that and ends only the hook, click or
// routine step it happened in.
//
// In the copy of an element, fields that its template binds point to the copy's own parts. Its other references to
// parts of the original are empty: look them up again in OnCreated.
#pragma once

#include <cstdint>
#include <memory>
#include <type_traits>

#include "engine/core/Fresh.h"

// Base of everything that a Ref can point to.
class Tracked {
public:
    Tracked();
    Tracked(const Tracked&) : Tracked() {}
    Tracked& operator=(const Tracked&) { return *this; }
    virtual ~Tracked();

    bool IsDestroyed() const { return generations[slot] != generation; }

    static bool IsAlive(uint32_t slot, uint32_t generation) { return generations[slot] == generation; }
    static bool IsInMemory(uint32_t slot, uint32_t generation) { return generations[slot] - generation <= 1; }
    static bool IsBeingCopied(uint32_t slot);  // it is part of the element that Instantiate copies now
    uint32_t Slot() const { return slot; }
    uint32_t Generation() const { return generation; }

protected:
    void SetDestroyed(bool on) { generations[slot] = generation + on; }

private:
    friend class ObjectCopier;
    // By slot. A target has an even generation: it is one more once it is destroyed, and two more once it is freed.
    static uint32_t* generations;

    uint32_t slot = 0;
    uint32_t generation = 0;
};

[[noreturn]] void ThrowEmptyRef();

template <class T>
class Ref {
public:
    Ref() = default;
    Ref(T* target) : target(target), slot(target ? target->Slot() : 0), generation(target ? target->Generation() : 2) {}
    template <class U>
    requires std::is_convertible_v<U*, T*> Ref(const std::unique_ptr<U>& owned) : Ref(owned.get()) {}
    template <class U>
    requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& other) : Ref(static_cast<T*>(other.get())) {}
    Ref(const Ref& other) {
        if (!copyingElement || !Tracked::IsBeingCopied(other.slot)) *this = other;
    }
    Ref& operator=(const Ref&) = default;

    T* get() const { return Tracked::IsInMemory(slot, generation) ? target : nullptr; }
    explicit operator bool() const { return Tracked::IsAlive(slot, generation); }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (!Tracked::IsInMemory(slot, generation)) ThrowEmptyRef();
        return *target;
    }
    friend bool operator==(const Ref& a, const Ref& b) { return a.get() == b.get(); }

private:
    T* target = nullptr;
    uint32_t slot = 0, generation = 2;  // slot 0 belongs to nobody and stays at generation 0
};

// A field that a template may leave out. It has no ->, so a forgotten test does not compile.
template <class T>
class Optional {
public:
    Optional() = default;
    Optional(T* target) : ref(target) {}
    T* get() const { return ref.get(); }
    explicit operator bool() const { return bool(ref); }

private:
    Ref<T> ref;
};
