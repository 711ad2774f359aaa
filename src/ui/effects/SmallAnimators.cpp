#include "ui/effects/SmallAnimators.h"

#include "app/AudioService.h"
#include "engine/device/Random.h"
#include "engine/device/Time.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/template/Lists.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Widgets.h"

bool ParseValue(TriggerNames& value, std::string_view text) {
    return ParseList(value.all, text);
}

UI_TEMPLATE(AnimationDelayer, animator)
UI_TRIGGERS(AnimationDelayer, animator, {"*", {}})
UI_TEMPLATE(AnimationRandomStarter, animation, clipIndexToPlay, minWaitTime, maxWaitTime)
UI_TEMPLATE(AnimatorSpeedOverrider, animator, speed)
UI_TRIGGERS(AnimatorSpeedOverrider, animator, {"*", {}})
UI_TEMPLATE(RandomAnimationPlayer, animator, interval, animationTriggers, randomAnimationOrder)
UI_TRIGGERS(RandomAnimationPlayer, animator, {"*", {}})
UI_TEMPLATE(BonusAnimation, titleText)
UI_CALLS(BonusAnimation, OnAnimationCompleted)
UI_TEMPLATE(SimplePulseAnimator, simpleAnimation, soundEffectController2D)
UI_CALLS(SimplePulseAnimator, Play)
UI_TEMPLATE(ObjectDestroyer, objectsToDestroy)
UI_CALLS(ObjectDestroyer, Destroy)

// ---- When clips start

void AnimationDelayer::OnCreated() {
    Show(false);
}
void AnimationDelayer::OnEnabled() {
    if (!running.shown) StartRoutine(ShowLater());
}
Routine AnimationDelayer::ShowLater() {
    co_await NextFrame{};
    co_await NextFrame{};
    running.shown = true;
    Show(true);
}
void AnimationDelayer::Show(bool on) {
    Group* group = object->Get<Group>();
    if (!group) group = object->Add<Group>();
    group->alpha = on ? 1 : 0;
    group->SetInteractable(on);
    animator->SetEnabled(on);
}

void AnimationRandomStarter::OnCreated() {
    running.nextPlayTime = Time::Seconds() + Random::Float(minWaitTime, maxWaitTime, Random::Look);
}
void AnimationRandomStarter::OnFrame(float) {
    const SimpleAnimationState* state = animation->GetClip(clipIndexToPlay);
    if (!state || Time::Seconds() <= running.nextPlayTime) return;
    animation->Play(clipIndexToPlay);
    running.nextPlayTime =
        Time::Seconds() + state->clip->length + Random::Float(minWaitTime, maxWaitTime, Random::Look);
}

void AnimatorSpeedOverrider::SetSpeed(float value) {
    speed = value;
    animator->SetSpeed(value);
}

void RandomAnimationPlayer::OnFrame(float) {
    if (Time::Seconds() < running.lastAnimTime + interval.lastUsedValue) return;
    const std::vector<std::string>& names = animationTriggers.all;
    if (const int count = static_cast<int>(names.size()); count > 0) {
        running.lastAnimIndex =
            randomAnimationOrder ? Random::Below(count, Random::Look) : (running.lastAnimIndex + 1) % count;
        animator->SetTrigger(names[running.lastAnimIndex]);
    }
    interval.GetNewValue();
    running.lastAnimTime = Time::Seconds();
}

// ---- What clips call

void BonusAnimation::OnCreated() {
    titleText->SetText({});
}
void BonusAnimation::Init(const std::string& title, Action whenComplete, bool destroyWhenCompleted) {
    titleText->SetText(title);
    running.whenComplete = std::move(whenComplete);
    running.destroyWhenCompleted = destroyWhenCompleted;
}
void BonusAnimation::OnAnimationCompleted() {
    running.whenComplete();
    if (running.destroyWhenCompleted) object->Destroy();
}

void SimplePulseAnimator::Play() {
    if (simpleAnimation) simpleAnimation.get()->Play();
    if (soundEffectController2D) soundEffectController2D.get()->PlaySound();
}

void ObjectDestroyer::Destroy() {
    for (const auto& object : objectsToDestroy) {
        if (object) object->Destroy();
    }
}
