// Steers the particles of one system: draws them to a place, slows them down, or lets them burst now and then.
//
//     ParticleAttractor at=topright                       # where they go
//       affectedParticles: particles sprites=coin burst=20 life=1.4 speed=200,700
//
//     attractor->affectedParticles->object->SetWorldPosition(chest->WorldPosition());
//     attractor->affectedParticles->Play();
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "engine/ui/Curve.h"

// Each particle arrives at this element when its life ends. It uses the first two of their custom numbers.
class ParticleAttractor final : public Component {
    UI_COMPONENT(ParticleAttractor, Component)
public:
    Ref<Particles> affectedParticles;

    float speedBoost = 1;             // so much faster at first; they then arrive early
    float activationLifetime = 0.1f;  // part of their life in which they are left alone; of the rest:
    float easeInLifetime = 0.1f;      // they gain speed
    float easeOutLifetime = 0.1f;     // the boost goes

    Curve xMovementOffset, yMovementOffset;  // beside their way, over the rest

protected:
    void OnLateFrame(float seconds) override;

private:
    void Attract(struct Particle& particle, Vec2 target, float seconds) const;
};

// On the element of the particles. Slows them down: each loses a part of its speed a second, between minDrag and
// maxDrag.
class ParticleDrag final : public Component {
    UI_COMPONENT(ParticleDrag, Component)
public:
    float minDrag = 5, maxDrag = 5;

protected:
    void OnLateFrame(float seconds) override;
};

class ParticleRandomPlayer final : public Component {
    UI_COMPONENT(ParticleRandomPlayer, Component)
public:
    Event<> onPlay;
    bool pause = false;                                  // leaves its bursts out
    float minNextPlayTime = 0, maxNextPlayTime = 0;      // seconds between bursts; the longest pause is one second more
    float anchorXrandomRange = 0;                        // where they burst: round the middle
    float anchorYbasePoint = 0, anchorYrandomRange = 0;  // and round this height, from 0 to 1

protected:
    void OnEnabled() override;

private:
    Routine PlayNowAndThen();

    Ref<Particles> particleSystem;
    Optional<Object> rectTransform;  // moved to where the next burst is
};

class ParticlePlayer final : public Component {
    UI_COMPONENT(ParticlePlayer, Component)
public:
    void PlayParticles();

private:
    Optional<Particles> particles;
};
