// Ribbons of light behind what moves: an element, or each particle of a system. They get narrower and fainter towards
// their end. The part `trail` of the theme has one ready: a child of what flies.
#pragma once

#include <map>

#include "engine/core/Fresh.h"
#include "engine/draw/Sprite.h"
#include "engine/template/Fields.h"

class Canvas;

// Where something has been lately, in canvas units of the whole screen.
class Ribbon {
public:
    void Follow(Vec2 place, double now, float time, float minVertexDistance);
    bool IsGone() const { return points.size() < 2; }
    void Clear() { points.clear(); }

    struct Look {
        const Sprite& picture;
        float width;
        Color color;
        bool additive;
    };
    void Draw(Canvas& canvas, const Transform& toElement, const Look& look, double now, float time) const;

private:
    struct Point {
        Vec2 place;
        double time;
    };
    std::vector<Point> points;  // the last one is where it is now
};

class UITrailRenderer final : public Component {
    UI_COMPONENT(UITrailRenderer, Component)
public:
    static constexpr bool kDrawsFar = true;

    float time = 0.3f;            // seconds until a place is left behind
    float widthMultiplier = 60;   // canvas units
    float minVertexDistance = 6;  // steps smaller than that add nothing
    Sprite overrideTexture;       // its height becomes the width of the trail
    Color color;
    bool additive = false;  // light, for dark grounds

protected:
    void OnLateFrame(float seconds) override;
    void OnDisabled() override { running.ribbon.Clear(); }
    void OnDraw(Canvas& canvas) override;

private:
    struct Running {
        Ribbon ribbon;
    };
    Fresh<Running> running;
};

// On the element of the particles, or below it.
class UIParticleTrail final : public Component {
    UI_COMPONENT(UIParticleTrail, Component)
public:
    static constexpr bool kDrawsFar = true;

    float time = 0.25f;
    float widthMultiplier = 0.7f;  // of the particle's size
    Sprite overrideTexture;
    Color color;
    bool additive = false;

protected:
    void OnLateFrame(float seconds) override;
    void OnDisabled() override { running.ribbons.clear(); }
    void OnDraw(Canvas& canvas) override;

private:
    struct Tail {
        Ribbon ribbon;
        float width = 0;
        Color color;
        bool seen = false;
    };
    struct Running {
        std::map<uint32_t, Tail> ribbons;  // by the particle's seed
    };
    Fresh<Running> running;
};
