// Plays short clips on its own element, by name or by index: pulses, pop-ins, shakes, fades. A clip that has ended or
// is stopped leaves the element as it was laid out; for an end that stays, use ClampForever.
//
//     icon: image sprite=coin
//       iconPulse: clips
//         clip Pulse scale=0:1,.12:1.2,.3:1
//
//     iconPulse->onAnimationEnd.Add<&Counter::OnPulsed>(this);   // also when it is stopped
//     iconPulse->Play();
#pragma once

#include <map>

#include "engine/core/Callback.h"
#include "engine/core/Fresh.h"
#include "engine/motion/SimpleAnimationClip.h"
#include "engine/scene/Object.h"

// Plays clips by name or index, whether they are made of keyframes or of pictures.
class IAnimationSystem {
public:
    virtual ~IAnimationSystem() = default;
    virtual bool IsPlaying() const = 0;
    virtual void Play() = 0;
    virtual void Play(std::string_view clipName) = 0;
    virtual void Play(int clipIndex) = 0;
    virtual void Stop() = 0;
};

// One clip on one player.
class SimpleAnimationState {
public:
    explicit SimpleAnimationState(std::shared_ptr<const SimpleAnimationClip> clip) : clip(std::move(clip)) {}

    std::shared_ptr<const SimpleAnimationClip> clip;
    float speed = 1;

    float Time() const { return time; }  // within the clip
    void SetTime(double seconds);
    float NormalizedTime() const { return time / clip->length; }
    void SetNormalizedTime(float part) { SetTime(clip->length * part); }
    float SpeedAdjustedLength() const { return clip->length / speed; }

private:
    friend class SimpleAnimation;
    void Advance();  // once a frame, however often it is called

    double totalTime = 0;  // a loop may run for days
    float time = 0;
    double totalTimeAtLastUpdate = -1;
    double gameTimeAtLastUpdate = -1;
};

class SimpleAnimation : public Component, public IAnimationSystem {
    UI_COMPONENT(SimpleAnimation, Component)
public:
    Event<> onAnimationEnd;  // nothing plays any more when it is raised

    bool IsPlaying() const override { return !running.currentClipName.empty(); }
    void Play() override { Play(defaultClipIndex); }
    void Play(std::string_view clipName) override;  // from its beginning, also when it is playing
    void Play(int clipIndex) override;              // beyond the ends: nothing happens
    void Stop() override;
    void Rewind();
    void Rewind(std::string_view clipName);

    const std::string& CurrentClipName() const { return running.currentClipName; }  // empty: none
    SimpleAnimationState* GetClip(std::string_view clipName);                       // null: there is none
    SimpleAnimationState* GetClip(int clipIndex);
    SimpleAnimationState* GetDefaultClip() { return GetClip(defaultClipIndex); }
    SimpleAnimationState* GetCurrentClip() { return GetClip(running.currentClipName); }

    std::vector<std::shared_ptr<const SimpleAnimationClip>> clips;  // may have empty places
    int defaultClipIndex = 0;
    bool playAutomatically = false;  // whenever the element becomes active
    bool startAtRandomTime = false;
    float startTime = 0;  // 0 to 1, of an automatic start
    float stagger = 0;    // seconds that an automatic start waits for each element before this one, eight at most

protected:
    void OnCreated() override { MakeStates(); }
    void OnEnabled() override { StartAutomatically(); }
    void OnStart() override { StartAutomatically(); }
    void OnAnimate(float seconds) override;
    void OnDisabled() override { Stop(); }
    void OnDestroyed() override { onAnimationEnd.Clear(); }

private:
    void MakeStates();
    void StartAutomatically();
    void ApplyCurrentClip();
    void RestorePose(const SimpleAnimationClip& clip);

    struct Running {
        std::map<std::string, SimpleAnimationState, std::less<>> states;
        std::string currentClipName;
    };
    Fresh<Running> running;
};
