#include "ui/effects/Shines.h"

#include "engine/core/After.h"
#include "engine/motion/Calm.h"
#include "engine/motion/Particles.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Widgets.h"

UI_TEMPLATE(GUISheen, playConstantly, leastWait, longestWait)
UI_TEMPLATE(UpgradeBarShine, graphic, timeBetweenLoops, animationLength, shineWidth, maxAlpha)
UI_TEMPLATE(ShineBackgroundAnimController, shineBackgroundAnimator, particleSystems, duration, playOnAwake)
UI_CALLS(ShineBackgroundAnimController, ShowAnimation, HideAnimation, ShowAnimationAndHide)
UI_TRIGGERS(ShineBackgroundAnimController, shineBackgroundAnimator, {"ShowShine", {}}, {"HideShine", {}})

// ---- Over a card

void GUISheen::OnCreated() {
    Placement place = object->GetPlacement();
    place.pivot = {0.5f, 0.5f};
    object->SetPlacement(place);
    object->SetActive(playConstantly);  // seen only while it runs
    Rewind();
}

float GUISheen::LeftPosition() const {
    return -object->Size().x * object->GetPlacement().pivot.x;
}
float GUISheen::RightPosition() const {
    const float width = object->Parent() ? object->Parent()->Size().x : 0;
    return width + object->Size().x * object->GetPlacement().pivot.x;
}

void GUISheen::Rewind() {
    running.waitTime = 0;
    object->SetPosition({RightPosition(), object->GetPlacement().position.y});
}
void GUISheen::PlayOnce() {
    object->SetActive(true);
    Rewind();
}

void GUISheen::OnFrame(float seconds) {
    if (playConstantly) seconds *= Calm::Pace();
    const Vec2 place = object->GetPlacement().position;
    if (place.x >= LeftPosition()) return object->SetPosition({place.x + speed * seconds, place.y});
    if (!playConstantly) return object->SetActive(false);
    running.waitTime += seconds;
    if (running.waitTime <= leastWait + (longestWait - leastWait) * running.part) return;
    // Uses none of the random numbers that decide what players get: a played-back game must not depend on an effect.
    constexpr float kGoldenRatio = 0.618f;
    running.part = std::fmod(running.part + kGoldenRatio, 1.f);
    Rewind();
}

// ---- Along a bar

void UpgradeBarShine::OnCreated() {
    graphic->SetEnabled(true);
    graphic->catchesTouches = false;
}

void UpgradeBarShine::OnFrame(float seconds) {
    seconds *= Calm::Pace();
    const float part = std::clamp(running.animationTime / std::max(0.001f, animationLength), 0.f, 1.f);
    const float late = 1 - std::cos(part * 1.57079633f), smooth = part * part * (3 - 2 * part);
    Object& shine = *graphic->object;
    const Placement& place = shine.GetPlacement();
    shine.SetAnchors({-shineWidth + (1 + shineWidth) * (0.6f * late + 0.4f * smooth), place.anchorMin.y},
                     {(1 + shineWidth) * smooth, place.anchorMax.y});
    Color color = graphic->GetColor();
    color.a = maxAlpha * (1 - std::pow(part, 6.f));
    graphic->SetColor(color);
    running.animationTime = std::fmod(running.animationTime + seconds, std::max(0.001f, TotalAnimationLength()));
}

// ---- Behind something

void ShineBackgroundAnimController::OnEnabled() {
    if (playOnAwake) ShowAnimation();
}
void ShineBackgroundAnimController::OnDisabled() {
    if (running.hidesLater) HideAnimation();  // or it would shine for good when it comes back
}

void ShineBackgroundAnimController::ShowAnimation() {
    for (const auto& particles : particleSystems) {
        if (particles) particles.get()->Play();
    }
    shineBackgroundAnimator->SetBool("HideShine", false);
    shineBackgroundAnimator->SetTrigger("ShowShine");
}

void ShineBackgroundAnimController::HideAnimation() {
    running.play.Stop();
    running.hidesLater = false;
    for (const auto& particles : particleSystems) {
        if (particles) particles.get()->Stop();
    }
    shineBackgroundAnimator->SetBool("HideShine", true);
}

void ShineBackgroundAnimController::ShowAnimationAndHide() {
    if (!AcceptsRoutines()) return HideAnimation();
    ShowAnimation();
    running.hidesLater = true;
    running.play = StartRoutine(After(Wait{duration}, Action::To<&ShineBackgroundAnimController::HideAnimation>(this)));
}
