#include "ui/effects/TransformAnimationPlayer.h"

#include "engine/core/After.h"
#include "engine/core/Assured.h"
#include "engine/device/Random.h"
#include "engine/motion/SpriteAnimation.h"

UI_TEMPLATE(TransformAnimationPlayer, animations, spriteAnimations, playAutomatically, useSpeedOverride, speedOverride,
            randomStartDelay, randomStartDelayMin, randomStartDelayMax)
UI_TEMPLATE(AnimatedVisibilityController, transformAnimationPlayer, animator, appearAnimationIndex,
            disappearAnimationIndex, disappearImmediateAnimationIndex, appearImmediateAnimationIndex)
UI_TEMPLATE(StarTrail, trailRoot, animationPlayer)

// ---- All as one

template <class Work>
void TransformAnimationPlayer::ForEach(Work work) const {
    for (const auto& animation : animations) {
        if (SimpleAnimation* player = animation.get()) work(*player);
    }
    for (const auto& animation : spriteAnimations) {
        if (SpriteAnimation* player = animation.get()) work(*player);
    }
}

void TransformAnimationPlayer::Play() {
    ForEach([this](auto& player) {
        auto* clip = player.GetDefaultClip();
        if (clip && useSpeedOverride) clip->speed = speedOverride;
        player.Play();
    });
}
void TransformAnimationPlayer::Play(int clipIndex) {
    ForEach([clipIndex](auto& player) { player.Play(clipIndex); });
}
void TransformAnimationPlayer::Play(std::string_view clipName) {
    ForEach([this, name = std::string(clipName)](auto& player) {
        auto* clip = player.GetClip(name);
        if (!clip) return;
        if (useSpeedOverride) clip->speed = speedOverride;
        player.Play(std::string_view(name));
    });
}
void TransformAnimationPlayer::Stop() {
    ForEach([](auto& player) { player.Stop(); });
}

bool TransformAnimationPlayer::IsPlaying() const {
    bool any = false;
    ForEach([&any](const auto& player) { any |= player.IsPlaying(); });
    return any;
}

float TransformAnimationPlayer::GetMaxLength(int clipIndex) const {
    float longest = 0;
    for (const auto& animation : animations) {
        SimpleAnimationState* state = animation ? animation.get()->GetClip(clipIndex) : nullptr;
        if (state) longest = std::max(longest, useSpeedOverride ? state->clip->length : state->SpeedAdjustedLength());
    }
    for (const auto& animation : spriteAnimations) {
        const SpriteAnimationClip* clip = animation ? animation.get()->GetClipByIndex(clipIndex) : nullptr;
        if (clip) longest = std::max(longest, clip->Length());
    }
    return useSpeedOverride && longest > 0 ? longest / speedOverride : longest;
}

// Starts no earlier than here: only now are all its players there, and clips that they start by themselves have begun.
void TransformAnimationPlayer::OnStart() {
    running.started = true;
    StartAutomatically();
}
void TransformAnimationPlayer::OnEnabled() {
    if (running.started) StartAutomatically();
}

void TransformAnimationPlayer::StartAutomatically() {
    if (!playAutomatically) return;
    if (!randomStartDelay) return Play();
    const double delay = Random::Float(randomStartDelayMin, randomStartDelayMax, Random::Look);
    StartRoutine(After(Wait{delay}, Action(this, [this] { Play(); })));
}

// ---- Appearing and disappearing

TransformAnimationPlayer* AnimatedVisibilityController::GetTransformAnimationPlayer() const {
    return transformAnimationPlayer ? transformAnimationPlayer.get() : object->Get<TransformAnimationPlayer>();
}

void AnimatedVisibilityController::Appear() {
    if (running.visible) return;
    Show(true, appearAnimationIndex);
}
void AnimatedVisibilityController::Disappear() {
    if (running.visible) Show(false, disappearAnimationIndex);  // otherwise OnStart hides it
}
void AnimatedVisibilityController::DisappearImmediate() {
    Show(false, disappearImmediateAnimationIndex);
}
void AnimatedVisibilityController::AppearImmediate() {
    running.visible = running.hasBeenAnimated = true;
    if (auto* player = GetTransformAnimationPlayer()) player->Stop();
    if (animator) animator.get()->Stop();
}

void AnimatedVisibilityController::Show(bool visible, int clipIndex) {
    running.visible = visible;
    running.hasBeenAnimated = true;
    if (auto* player = GetTransformAnimationPlayer()) player->Play(clipIndex);
    if (animator) animator.get()->Play(clipIndex);
}

void AnimatedVisibilityController::OnStart() {
    running.started = true;
    if (!running.hasBeenAnimated) DisappearImmediate();
}
// Players that are switched off leave their elements as laid out: what was hidden must not come back with its page.
void AnimatedVisibilityController::OnEnabled() {
    if (running.started && !running.visible) DisappearImmediate();
}

// ---- A trail

void StarTrail::Animate(Action whenComplete) {
    const Action whenOver = Assured(std::move(whenComplete));
    if (!AcceptsRoutines()) return Hide();
    trailRoot->SetActive(true);
    animationPlayer->Play(0);
    StartRoutine(End(animationPlayer->GetMaxLength(0), whenOver));
}
Routine StarTrail::End(float seconds, Action whenComplete) {
    co_await Wait{seconds};
    Hide();  // first: the completion may show it again
    whenComplete();
}
void StarTrail::OnDisabled() {
    Hide();
}
void StarTrail::Hide() {
    animationPlayer->Stop();
    trailRoot->SetActive(false);
}
