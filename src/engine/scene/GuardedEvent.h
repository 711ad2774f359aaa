// An event whose listeners stand alone: what one of them throws is told in the log, and the others hear all the same.
#pragma once

#include "engine/core/Callback.h"
#include "engine/scene/Scene.h"

template <class... Args>
class GuardedEvent : public Event<Args...> {
public:
    explicit GuardedEvent(const char* name) : name(name) {}

    bool operator()(Args... args) const {  // false: a listener has thrown
        const auto current = this->listeners;
        size_t done = 0;
        for (const auto& listener : current) RunGuarded(name, nullptr, [&] { listener(args...), ++done; });
        return done == current.size();
    }

private:
    const char* name;  // for the log
};
