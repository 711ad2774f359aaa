// Texts that are shown for a single frame, such as a whole screen before it fades in, or a tab that is not chosen:
// nobody can read them, but they are seen as a flash.
#pragma once

#include <string>
#include <unordered_map>

#include "engine/draw/Renderer.h"
#include "engine/scene/Object.h"

class Flashes {
public:
    void Look(Scene& scene);  // after each frame
    const std::string& Found() const { return found; }

private:
    // Texts that can be seen or scrolled to, by element. Those that came into view in this frame are named; empty: it
    // was there before.
    using Texts = std::unordered_map<const Object*, std::string>;
    void Collect(const Object& object, const Renderer::Place& place, float alpha, Texts& now) const;

    Ref<Object> root;
    Texts before;
    std::string found;
};
