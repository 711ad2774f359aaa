// State of a component that its copies start without.
#pragma once

template <class T>
struct Fresh : T {
    Fresh() = default;
    Fresh(const Fresh&) : T() {}
    Fresh& operator=(const Fresh&) { return *this; }
};
