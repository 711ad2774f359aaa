// Small things that templates put together with clips: a late start, a play now and then, a pulse with its sound, a
// banner that reports its end, and an end for what is no longer needed.
//
//     RandomAnimationPlayer interval=2,5 animationTriggers=Blink,Yawn
//       animator: animator
//         clip Blink ...
//         clip Yawn ...
#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Fresh.h"
#include "engine/template/Fields.h"
#include "ui/effects/RandomValues.h"

class SoundEffectController2D;

// Its element and the animator come two frames late, and are hidden until then.
class AnimationDelayer final : public Component {
    UI_COMPONENT(AnimationDelayer, Component)
protected:
    void OnCreated() override;
    void OnEnabled() override;

private:
    void Show(bool on);
    Routine ShowLater();

    Ref<Animator> animator;

    struct Running {
        bool shown = false;
    };
    Fresh<Running> running;
};

// Plays a clip again and again, with a random pause after each.
class AnimationRandomStarter final : public Component {
    UI_COMPONENT(AnimationRandomStarter, Component)
public:
    int clipIndexToPlay = 0;
    float minWaitTime = 0, maxWaitTime = 1.5f;  // seconds

protected:
    void OnCreated() override;
    void OnFrame(float seconds) override;

private:
    Ref<SimpleAnimation> animation;

    struct Running {
        double nextPlayTime = 0;
    };
    Fresh<Running> running;
};

class AnimatorSpeedOverrider final : public Component {
    UI_COMPONENT(AnimatorSpeedOverrider, Component)
public:
    void SetSpeed(float value);
    float Speed() const { return speed; }

protected:
    void OnStart() override { SetSpeed(speed); }

private:
    Ref<Animator> animator;
    float speed = 1;
};

struct TriggerNames {
    std::vector<std::string> all;
    static constexpr const char* kWants = "names: One,Two";
};
bool ParseValue(TriggerNames& value, std::string_view text);

// Fires triggers at random times; in their order, unless randomAnimationOrder says otherwise.
class RandomAnimationPlayer final : public Component {
    UI_COMPONENT(RandomAnimationPlayer, Component)
public:
    RandomFloat interval;  // seconds
    bool randomAnimationOrder = false;

protected:
    void OnFrame(float seconds) override;

private:
    Ref<Animator> animator;
    TriggerNames animationTriggers;

    struct Running {
        double lastAnimTime = 0;
        int lastAnimIndex = 0;
    };
    Fresh<Running> running;
};

// A banner whose own clip calls OnAnimationCompleted.
class BonusAnimation final : public Component {
    UI_COMPONENT(BonusAnimation, Component)
public:
    void Init(const std::string& title, Action whenComplete, bool destroyWhenCompleted);
    void OnAnimationCompleted();

protected:
    void OnCreated() override;

private:
    Ref<Text> titleText;

    struct Running {
        Action whenComplete;
        bool destroyWhenCompleted = false;
    };
    Fresh<Running> running;
};

class SimplePulseAnimator final : public Component {
    UI_COMPONENT(SimplePulseAnimator, Component)
public:
    void Play();

private:
    Optional<SimpleAnimation> simpleAnimation;
    Optional<SoundEffectController2D> soundEffectController2D;
};

class ObjectDestroyer final : public Component {
    UI_COMPONENT(ObjectDestroyer, Component)
public:
    void Destroy();

private:
    std::vector<Ref<Object>> objectsToDestroy;
};
