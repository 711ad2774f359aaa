// State of a component that its copies start without. Callbacks, routine handles and references within the element need
// no Fresh around them: as members of a component they are copied as empty ones.
#pragma once

template <class T>
struct Fresh : T {
    Fresh() = default;
    Fresh(const Fresh&) : T() {}
    Fresh& operator=(const Fresh&) { return *this; }
};

inline constinit thread_local bool copyingElement = false;  // set by the scene while it copies a component
