// Flip-books: pictures that follow each other on the image of the element.
//
//     bird: image sprite=bird_1
//       birdWings: flipbook start=Fly
//         clip Fly loop fps=12 sprites=bird_*        # bird_1, bird_2 ... in order
//         clip Land fps=8 sprites=land_1,land_2 hold=0,.5
//
//     birdWings->Play("Land");
//     birdWings->PlayQueued("Fly");                    // once Land is over
#pragma once

#include "engine/draw/Sprite.h"
#include "engine/motion/SimpleAnimation.h"

enum class FrameChangeMode : int32_t { Framerate, Interval };

struct SpriteAnimationClip {
    std::string name;
    FrameChangeMode frameChangeMode = FrameChangeMode::Framerate;
    float frameRate = 25;                // pictures a second
    float intervalBetweenFrames = 0.1f;  // seconds
    float holdOnStartTime = 0, holdAtEndTime = 0;
    WrapMode wrapMode = WrapMode::ClampForever;  // Once: the picture goes at the end
    float speed = 1;
    std::vector<Sprite> sprites;

    float Interval() const;
    float Length() const;                         // at speed 1, with the still periods
    Sprite GetSpriteAtTime(float seconds) const;  // since it was started
    float TimeToNextFrame(float seconds) const;
    bool IsComplete(float seconds) const;

private:
    float Wrapped(float seconds) const;
};

class SpriteAnimation : public Component, public IAnimationSystem {
    UI_COMPONENT(SpriteAnimation, Component)
public:
    Event<> onFrameChanged;

    bool IsPlaying() const override { return running.currentClip >= 0; }
    bool IsPlaying(std::string_view name) const;
    void Play() override { Play(std::string_view(defaultClipName)); }
    void Play(std::string_view clipName) override;  // case does not matter; nothing happens when there is none
    void Play(int clipIndex) override;
    void PlayQueued(std::string_view clipName) { animationQueue.emplace_back(clipName); }
    void Stop() override;  // no picture is left

    SpriteAnimationClip* GetClip(std::string_view clipName);
    SpriteAnimationClip* GetClipByIndex(int clipIndex);
    SpriteAnimationClip* GetDefaultClip() { return GetClip(defaultClipName); }
    bool HasAnimation(std::string_view clipName) { return GetClip(clipName) != nullptr; }
    std::string CurrentClipName() const;
    float TotalQueueTime();

    std::vector<SpriteAnimationClip> clips;
    std::vector<std::string> animationQueue;
    std::string defaultClipName;
    bool playAutomatically = true;
    bool loopQueue = false;

protected:
    void OnEnabled() override { StartAutomatically(); }
    void OnStart() override { StartAutomatically(); }
    void OnDisabled() override { Stop(); }

private:
    void StartAutomatically();
    void PlayNextOfQueue();
    void Begin(int clip);
    Routine RunSpriteAnimation(int playing, unsigned play);
    void Show(const Sprite& picture);

    struct Running {
        int currentClip = -1;
        size_t queuePosition = 0;
        RoutineHandle routine;
        unsigned plays = 0;  // how often it was started or stopped
    };
    Fresh<Running> running;
};
using UISpriteAnimation = SpriteAnimation;  // all pictures stand in the UI
