#include "game/lands/BuildingSmoke.h"

#include "engine/motion/Particles.h"
#include "engine/ui/Animator.h"

UI_TEMPLATE(BuildingSmoke, particleSystem, hammerAnimator, animationLength, sizeForMaxParticlesScreenSpace)
UI_TRIGGERS(BuildingSmoke, hammerAnimator, {"Hammer", {}})

void BuildingSmoke::OnCreated() {
    initialRate = particleSystem->rate;
}

void BuildingSmoke::AnimateBuildingSmoke(Rect worldRect) {
    object->SetActive(true);
    object->SetWorldPosition(worldRect.Center());
    const Vec2 size = object->Size(), screen = object->Root().Size();
    const float part = std::max(size.x / screen.x, size.y / screen.y) / sizeForMaxParticlesScreenSpace;
    particleSystem->rate = initialRate * std::min(part, 1.f);
    particleSystem->Play();
    hammerAnimator->SetTrigger("Hammer");
    hiding.Stop();
    hiding = StartRoutine(StopWhenFinished());
}

// It outlasts the work, for its last dust and stars.
Routine BuildingSmoke::StopWhenFinished() {
    co_await Wait{std::max(animationLength, hammerAnimator->LengthOf("Hammer"))};
    object->SetActive(false);
}
