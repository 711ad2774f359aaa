#include "engine/motion/SimpleAnimation.h"

#include "engine/device/Log.h"
#include "engine/device/Random.h"
#include "engine/device/Time.h"
#include "engine/motion/Calm.h"
#include "engine/template/Fields.h"

UI_TEMPLATE(SimpleAnimation, defaultClipIndex, playAutomatically, startAtRandomTime, startTime, stagger)

// ---- One clip

void SimpleAnimationState::SetTime(double seconds) {
    totalTime = seconds;
    time = WrapTime(clip->wrapMode, totalTime, clip->length);
}

void SimpleAnimationState::Advance() {
    if (totalTime == totalTimeAtLastUpdate && ::Time::Seconds() == gameTimeAtLastUpdate) return;
    const bool isEndless = clip->wrapMode == WrapMode::Loop || clip->wrapMode == WrapMode::PingPong;
    SetTime(totalTime + ::Time::FrameSeconds() * speed * (isEndless ? Calm::Pace() : 1));
    totalTimeAtLastUpdate = totalTime;
    gameTimeAtLastUpdate = ::Time::Seconds();
}

// ---- The player

// Made when first needed, which may be by a component that is created before this one.
void SimpleAnimation::MakeStates() {
    if (!running.states.empty()) return;
    for (const auto& clip : clips) {
        if (clip && !running.states.emplace(clip->name, SimpleAnimationState(clip)).second) {
            throw std::logic_error("two clips are named " + clip->name);
        }
    }
}

void SimpleAnimation::StartAutomatically() {
    if (IsPlaying() || !playAutomatically) return;
    Play(defaultClipIndex);
    if (SimpleAnimationState* state = GetCurrentClip()) {
        state->SetNormalizedTime(startAtRandomTime ? Random::Float(Random::Look) : startTime);
        if (stagger > 0)
            state->SetTime(state->Time() - stagger * static_cast<float>(std::min(object->SiblingIndex(), 8)));
    }
}

void SimpleAnimation::Play(int clipIndex) {
    if (clipIndex < 0 || clipIndex >= static_cast<int>(clips.size())) return;
    const auto& clip = clips[static_cast<size_t>(clipIndex)];
    if (!clip) return Log::Write(Log::Error, "SimpleAnimation failed to play a clip as it was null");
    Play(clip->name);
}

void SimpleAnimation::Play(std::string_view clipName) {
    const std::string name(clipName);  // a copy: clipName may be currentClipName, which changes
    Stop();
    if (const SimpleAnimationState* other = GetCurrentClip())
        RestorePose(*other->clip);  // a listener to the end has started it
    running.currentClipName.clear();
    SimpleAnimationState* state = GetClip(name);
    if (!state) return;
    state->SetTime(0);
    running.currentClipName = name;
    ApplyCurrentClip();
}

void SimpleAnimation::Stop() {
    const SimpleAnimationState* state = GetCurrentClip();
    if (!state) return;
    RestorePose(*state->clip);
    running.currentClipName.clear();
    onAnimationEnd();
}

void SimpleAnimation::Rewind() {
    if (IsPlaying()) Rewind(std::string(running.currentClipName));
}
void SimpleAnimation::Rewind(std::string_view clipName) {
    SimpleAnimationState* state = GetClip(clipName);
    if (!state) return;
    state->SetTime(0);
    ApplyCurrentClip();
}

SimpleAnimationState* SimpleAnimation::GetClip(std::string_view clipName) {
    MakeStates();
    const auto found = running.states.find(clipName);
    return found == running.states.end() ? nullptr : &found->second;
}
SimpleAnimationState* SimpleAnimation::GetClip(int clipIndex) {
    const bool exists = clipIndex >= 0 && clipIndex < static_cast<int>(clips.size());
    const auto* clip = exists ? clips[static_cast<size_t>(clipIndex)].get() : nullptr;
    return clip ? GetClip(clip->name) : nullptr;
}

void SimpleAnimation::OnAnimate(float) {
    ApplyCurrentClip();
}

// Only what the clip has keys for: something else may move the rest of the pose.
void SimpleAnimation::ApplyCurrentClip() {
    SimpleAnimationState* state = GetCurrentClip();
    if (!state) return;
    state->Advance();
    const SimpleAnimationClip& clip = *state->clip;
    const float time = state->Time();
    Pose& pose = object->pose;
    if (clip.positionTrack.HasKeys()) pose.move = clip.GetPosition(time);
    if (clip.rotationTrack.HasKeys()) pose.rotation = clip.GetRotation(time);
    if (clip.opacityTrack.HasKeys()) pose.alpha = clip.GetOpacity(time);
    if (clip.scaleTrack.HasKeys()) {
        const Vec2 scale = clip.GetScale(time);
        pose.scaleX = scale.x;
        pose.scaleY = scale.y;
    }
    if (time / clip.length > 1) Stop();
}

void SimpleAnimation::RestorePose(const SimpleAnimationClip& clip) {
    Pose& pose = object->pose;
    const Pose rest;
    if (clip.positionTrack.HasKeys()) pose.move = rest.move;
    if (clip.rotationTrack.HasKeys()) pose.rotation = rest.rotation;
    if (clip.opacityTrack.HasKeys()) pose.alpha = rest.alpha;
    if (clip.scaleTrack.HasKeys()) {
        pose.scaleX = rest.scaleX;
        pose.scaleY = rest.scaleY;
    }
}
