// Draws the scene with OpenGL ES 3.0 (or 3.3 core): one streamed vertex buffer a frame, one texture a batch, everything
// premultiplied. Without a window it draws the same pictures into memory.
#pragma once

#include <memory>
#include <string>

#include "engine/draw/Canvas.h"

class Object;
class Scene;

// The part of the screen that masks leave open, in world units.
struct ClipArea {
    static constexpr float kFar = 1e9f;
    Rect area{{-kFar, -kFar}, {kFar, kFar}};
    Rect rounded;  // the innermost mask with round corners
    float radius = 0;
    bool Contains(Vec2 point) const;
    friend bool operator==(const ClipArea&, const ClipArea&) = default;
};

class Renderer {
public:
    // Needs a current GL context. A live one leaves out for some frames what is still being read, rather than wait.
    explicit Renderer(bool live);
    ~Renderer();

    // Does not draw the same picture again, unless `always`; answers whether it is another one than the last.
    bool Draw(Scene& scene, bool always = true);
    void FreeUnseen();  // textures that the last frame did without
    void SavePicture(Scene& scene, const std::string& pngFile);
    void SavePictureOf(Scene& scene, const Object& element, const std::string& pngFile);  // alone, without a background

    struct Statistics {
        int quads = 0, batches = 0;
    };
    Statistics LastFrame() const;

    // Where an element is shown: drawn last is what has the highest order, then what comes last in the tree. Hit tests
    // go by the same, so that a tap goes to what the player sees:
    //     place = Place::OfRoot(scene);  inside = place.Inside(object);  placeOfChild = inside.Of(child)
    struct Place {
        Transform toWorld;
        int order = 0;
        ClipArea clip;
        static Place OfRoot(Scene& scene);
        Place Inside(const Object& object) const;  // with the object's own mask
        Place Of(const Object& child) const;       // starts anew on a canvas with an order of its own
    };

private:
    friend class Canvas;
    struct State;
    std::unique_ptr<State> state;
};
