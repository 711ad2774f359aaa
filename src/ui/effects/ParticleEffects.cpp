#include "ui/effects/ParticleEffects.h"

#include "engine/device/Random.h"
#include "engine/motion/Particles.h"

UI_TEMPLATE(ParticleAttractor, affectedParticles, speedBoost, activationLifetime, easeInLifetime, easeOutLifetime,
            xMovementOffset, yMovementOffset)
UI_TEMPLATE(ParticleDrag, minDrag, maxDrag)
UI_TEMPLATE(ParticleRandomPlayer, particleSystem, rectTransform, pause, minNextPlayTime, maxNextPlayTime,
            anchorXrandomRange, anchorYbasePoint, anchorYrandomRange)
UI_TEMPLATE(ParticlePlayer, particles)
UI_CALLS(ParticlePlayer, PlayParticles)

void ParticleAttractor::OnLateFrame(float seconds) {
    if (!affectedParticles || seconds <= 0) return;
    const Vec2 target = affectedParticles->FromWorld(object->WorldRect().Center());
    for (Particle& particle : affectedParticles->Live()) Attract(particle, target, seconds);
}

void ParticleAttractor::Attract(Particle& particle, Vec2 target, float seconds) const {
    const float age = particle.Age();
    if (age < activationLifetime) return;
    const float part = (age - activationLifetime) / std::max(1 - activationLifetime, 0.001f);
    const float easeOut = easeOutLifetime > 0 ? std::clamp((part - 1) / easeOutLifetime + 1, 0.f, 1.f) : 0;
    const float easeIn = easeInLifetime > 0 ? std::min(part / easeInLifetime, 1.f) : 1;
    const float boost = 1 + (std::max(speedBoost, 1.f) - 1) * (1 - easeOut);

    const Vec2 way = target - particle.position;
    const float stepPart = particle.remaining > 0 ? boost * easeIn * seconds / particle.remaining : 1;
    if (stepPart >= 1) {
        particle.position = target;
        particle.velocity = {};  // or it would leave again
        return;
    }
    const Vec2 offset{xMovementOffset.At(part), yMovementOffset.At(part)};
    const Vec2 lastOffset{particle.custom[0], particle.custom[1]};
    particle.position = particle.position + way * stepPart + offset - lastOffset;
    particle.custom[0] = offset.x;
    particle.custom[1] = offset.y;
}

void ParticleDrag::OnLateFrame(float seconds) {
    Particles* particles = object->Get<Particles>();
    if (!particles) return;
    for (Particle& particle : particles->Live()) {
        const float drag = minDrag + (maxDrag - minDrag) * (static_cast<float>(particle.seed) / 4294967296.f);
        particle.velocity = particle.velocity * std::max(0.f, 1 - drag * seconds);
    }
}

void ParticleRandomPlayer::OnEnabled() {
    StartRoutine(PlayNowAndThen());
}
Routine ParticleRandomPlayer::PlayNowAndThen() {
    while (true) {
        const float most = std::max(maxNextPlayTime, 0.f), least = std::clamp(minNextPlayTime, 0.f, most);
        co_await Wait{Random::Float(least, most + 1, Random::Look)};
        if (pause) continue;
        if (rectTransform) {
            const Vec2 anchor{0.5f + Random::Float(-0.5f, 0.5f, Random::Look) * anchorXrandomRange,
                              anchorYbasePoint + Random::Float(-0.5f, 0.5f, Random::Look) * anchorYrandomRange};
            rectTransform.get()->SetAnchors(anchor, anchor);
        }
        particleSystem->Play();
        onPlay();
    }
}

void ParticlePlayer::PlayParticles() {
    if (particles) particles.get()->Play();
}
