// State of a component that its copies start without, as each row of a list is a copy of the template's:
//
//     struct Running { bool isOpen = false; };
//     Fresh<Running> running;
//
// Callbacks, routine handles and references within the element need none: a copy has empty ones by itself.
#pragma once

template <class T>
struct Fresh : T {
    Fresh() = default;
    Fresh(const Fresh&) : T() {}
    Fresh& operator=(const Fresh&) { return *this; }
};

inline constinit thread_local bool copyingElement = false;  // set by the scene while it copies a component
