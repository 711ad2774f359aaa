// Many small pictures that fly: confetti, sparks, coins. Templates set how they look and move, see the parts
// `confetti`, `sparkle` and `coinGlow` of the theme:
//
//     stars: particles sprites=star rate=20 life=1,2 speed=100,300 size=20,40 sizeOverLife=0:1,1:0
//     stars->Play();
//
// They are drawn where the element stands in the order. Their space is the element's own, from its pivot, so they move
// with it; with `world` it is the screen's, from its lower left corner, and they stay where they were. Lengths are
// canvas units in both, angles are degrees, counter-clockwise from the right. `a,b` means anything between the two.
//
// Code may change the fields below at any time, and read and write the live particles, best in OnLateFrame: they have
// moved by then.
#pragma once

#include <array>

#include "engine/core/Fresh.h"
#include "engine/motion/SpriteList.h"
#include "engine/scene/Object.h"
#include "engine/ui/Curve.h"

struct Range {
    float least = 0, most = 0;
    float At(float part) const { return least + (most - least) * part; }
    static constexpr const char* kWants = "a number or least,most";
};
bool ParseValue(Range& value, std::string_view text);

struct ColorList {
    std::vector<Color> all;
    static constexpr const char* kWants = "colours: gold,#ffffff";
};
bool ParseValue(ColorList& value, std::string_view text);

struct Particle {
    Vec2 position, velocity;            // units a second
    float remaining = 0, lifetime = 0;  // seconds left, and all it had
    uint32_t seed = 0;                  // decides all that differs between particles
    std::array<float, 4> custom = {};   // free for code that steers the particles
    float size = 0, rotation = 0, spin = 0;
    Color color;
    uint16_t picture = 0;

    float Age() const { return 1 - remaining / lifetime; }  // 0 to 1
};

class Particles : public Component {
    UI_COMPONENT(Particles, Component)
public:
    static constexpr bool kDrawsFar = true;

    void Play();     // from the start of its duration; those that fly go on
    void Stop();     // no new ones
    void Clear();    // none at all
    void Restart();  // Clear and Play
    void Emit(int count);
    bool IsPlaying() const { return running.playing; }  // it has ended when there are no live ones either
    std::vector<Particle>& Live() { return running.live; }
    Vec2 FromWorld(Vec2 point) const;  // into the space of the particles
    Vec2 ToWorld(Vec2 point) const;

    // When
    bool playAutomatically = false, loop = false;
    bool prewarmed = false;  // begins as if it had played for long
    float duration = 1;      // seconds
    float rate = 0;          // new ones a second
    int burst = 0;           // at once, at the beginning
    int maxParticles = 1000;

    // Where they begin and how they fly
    bool world = false;
    std::string area = "point";  // of the element: its point, rectangle, rim (of the rectangle) or circle
    bool outwards = false;       // away from the element's middle; otherwise by their angle
    Range angle{0, 360}, speed{100, 100}, life{1, 1};
    Vec2 gravity;
    float drag = 0;  // part of the speed that is lost in a second, roughly
    float sway = 0;  // to and fro while they fly

    // How they look
    SpriteList sprites;
    ColorList colors;
    Range size{30, 30};  // of the longer side
    Range tilt, spin;
    float flutter = 0;  // turns a second about their own axis, as paper does
    bool additive = false;
    Curve sizeOverLife, alphaOverLife;  // over their age from 0 to 1

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnAnimate(float seconds) override;
    void OnDraw(Canvas& canvas) override;

private:
    Transform SpaceToWorld() const;
    Transform FromElement() const;  // into the particles' space
    void Advance(float seconds);
    void EmitFor(float seconds);
    void Add(const Transform& fromElement, float secondsAgo);
    void Move(Particle& particle, float seconds, float kept) const;
    void DrawOne(Canvas& canvas, const Transform& toElement, const Particle& particle) const;

    struct Running {
        std::vector<Particle> live;
        bool playing = false, starting = false;
        float elapsed = 0, due = 0;  // due: parts of a particle that is not there yet
        Transform fromElement;       // in the last step
        uint32_t lastSeed = 0;
    };
    Fresh<Running> running;
};
