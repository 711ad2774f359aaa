#include "engine/motion/SpriteAnimation.h"

#include "engine/device/Log.h"
#include "engine/device/Time.h"
#include "engine/template/Fields.h"
#include "engine/ui/Widgets.h"

UI_TEMPLATE(SpriteAnimation, defaultClipName, playAutomatically, loopQueue)

namespace {
bool SameName(std::string_view a, std::string_view b) {
    const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 'a' - 'A') : c; };
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), [&](char x, char y) { return lower(x) == lower(y); });
}
}  // namespace

// ---- Clips

float SpriteAnimationClip::Interval() const {
    if (frameChangeMode == FrameChangeMode::Interval) return intervalBetweenFrames;
    return frameRate > 0 ? 1 / frameRate : 0;
}

float SpriteAnimationClip::Length() const {
    if (frameChangeMode == FrameChangeMode::Framerate && frameRate <= 0) return 0;
    return Interval() * static_cast<float>(sprites.size()) + holdOnStartTime + holdAtEndTime;
}

// A clip that plays once keeps its last picture until the image is switched off; with Default it returns to its first.
float SpriteAnimationClip::Wrapped(float seconds) const {
    const float length = Length(), time = speed * seconds;
    if (wrapMode == WrapMode::Default) return time > length ? 0 : time;
    return WrapTime(wrapMode == WrapMode::Once ? WrapMode::ClampForever : wrapMode, time, length);
}

Sprite SpriteAnimationClip::GetSpriteAtTime(float seconds) const {
    if (sprites.empty()) {
        Log::Write(Log::Error, "No Sprites have been added to animation clip " + name);
        return {};
    }
    const float interval = Interval(), last = static_cast<float>(sprites.size() - 1);
    // A picture's turn must not be missed by a rounding error.
    const float picture = interval > 0 ? std::floor((Wrapped(seconds) - holdOnStartTime) / interval + 1e-3f) : 0;
    return sprites[static_cast<size_t>(std::clamp(picture, 0.f, last))];
}

float SpriteAnimationClip::TimeToNextFrame(float seconds) const {
    const float time = Wrapped(seconds), interval = Interval(), length = Length();
    float left = 0;
    if (time < holdOnStartTime) {
        left = holdOnStartTime - time;
    } else if (time > length - holdAtEndTime) {
        left = length - time;
    } else if (interval > 0) {
        left = interval - std::fmod(time - holdOnStartTime, interval);
    }
    return speed > 0 ? left / speed : std::numeric_limits<float>::infinity();
}

bool SpriteAnimationClip::IsComplete(float seconds) const {
    return (wrapMode == WrapMode::Once || wrapMode == WrapMode::ClampForever) && seconds * speed >= Length();
}

// ---- The player

SpriteAnimationClip* SpriteAnimation::GetClip(std::string_view clipName) {
    const auto found =
        std::find_if(clips.rbegin(), clips.rend(), [&](const auto& clip) { return SameName(clip.name, clipName); });
    return found == clips.rend() || clipName.empty() ? nullptr : &*found;
}
SpriteAnimationClip* SpriteAnimation::GetClipByIndex(int clipIndex) {
    const bool exists = clipIndex >= 0 && clipIndex < static_cast<int>(clips.size());
    return exists ? &clips[static_cast<size_t>(clipIndex)] : nullptr;
}

std::string SpriteAnimation::CurrentClipName() const {
    return IsPlaying() ? clips[static_cast<size_t>(running.currentClip)].name : std::string();
}
bool SpriteAnimation::IsPlaying(std::string_view name) const {
    return IsPlaying() && SameName(CurrentClipName(), name);
}

float SpriteAnimation::TotalQueueTime() {
    const SpriteAnimationClip* first = IsPlaying()         ? GetClipByIndex(running.currentClip)
                                       : playAutomatically ? GetDefaultClip()
                                                           : nullptr;
    float seconds = first ? first->Length() : 0;
    for (const std::string& name : animationQueue) {
        if (const SpriteAnimationClip* clip = GetClip(name)) seconds += clip->Length();
    }
    return seconds;
}

void SpriteAnimation::Play(std::string_view clipName) {
    if (const SpriteAnimationClip* clip = GetClip(clipName)) Begin(static_cast<int>(clip - clips.data()));
}
void SpriteAnimation::Play(int clipIndex) {
    if (const SpriteAnimationClip* clip = GetClipByIndex(clipIndex)) Play(std::string_view(clip->name));
}

void SpriteAnimation::Stop() {
    ++running.plays;
    running.routine.Stop();
    if (IsPlaying()) Show({});
    running.currentClip = -1;
}

void SpriteAnimation::StartAutomatically() {
    if (!playAutomatically) return;
    if (GetDefaultClip() && !IsPlaying(defaultClipName)) {
        Play();
    } else if (!animationQueue.empty() && !IsPlaying(animationQueue.front())) {
        running.queuePosition = 0;
        PlayNextOfQueue();
    }
}

void SpriteAnimation::PlayNextOfQueue() {
    if (loopQueue && running.queuePosition >= animationQueue.size()) running.queuePosition = 0;
    while (running.queuePosition < animationQueue.size()) {
        const SpriteAnimationClip* clip = GetClip(animationQueue[running.queuePosition++]);
        if (clip) return Begin(static_cast<int>(clip - clips.data()));
    }
}

void SpriteAnimation::Begin(int clip) {
    if (!AcceptsRoutines()) return;  // it is switched off
    running.routine.Stop();
    running.currentClip = clip;
    const unsigned play = ++running.plays;
    const RoutineHandle started = StartRoutine(RunSpriteAnimation(clip, play));
    // The first picture may have set off another clip, whose routine is kept then.
    if (running.plays == play) running.routine = started;
}

Routine SpriteAnimation::RunSpriteAnimation(int playing, unsigned play) {
    if (Image* image = object->Get<Image>()) image->SetEnabled(true);
    const double start = Time::Seconds();
    for (bool finished = false; !finished;) {
        const float elapsed = static_cast<float>(Time::Seconds() - start);
        const SpriteAnimationClip& clip = clips[static_cast<size_t>(playing)];
        Show(clip.GetSpriteAtTime(elapsed));
        finished = clip.IsComplete(elapsed);
        const double pause = clip.TimeToNextFrame(elapsed);
        onFrameChanged();
        if (running.plays != play) co_return;
        co_await Wait{pause};
    }
    Image* image = object->Get<Image>();
    if (image && clips[static_cast<size_t>(playing)].wrapMode == WrapMode::Once) image->SetEnabled(false);
    running.currentClip = -1;
    PlayNextOfQueue();
}

void SpriteAnimation::Show(const Sprite& picture) {
    if (Image* image = object->Get<Image>()) image->SetSprite(picture);
}
