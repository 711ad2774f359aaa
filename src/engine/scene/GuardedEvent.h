// An event whose listeners stand alone: what one of them throws is told in the log, and the others hear all the same.
#pragma once

#include "engine/core/Callback.h"
#include "engine/scene/Scene.h"

template <class... Args>
class GuardedEvent : public Event<Args...> {
public:
    explicit GuardedEvent(const char* name) : name(name) {}

    void operator()(Args... args) const {
        const auto current = this->listeners;
        for (const auto& listener : current) RunGuarded(name, nullptr, [&] { listener(args...); });
    }

private:
    const char* name;  // for the log
};
