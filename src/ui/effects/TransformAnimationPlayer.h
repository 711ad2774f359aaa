// Plays the same clip on several players, keyframes and pictures, as if they were one; and what is made of that: an
// element that appears and disappears, and a trail of stars.
//
//     shield: TransformAnimationPlayer+AnimatedVisibilityController      # hidden until a screen shows it
//       image sprite=shield
//         animations: appearing                                          # clips Invisible, Appear, Disappear
//
//     shield->Appear();
#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Fresh.h"
#include "engine/template/Fields.h"

class SpriteAnimation;

class TransformAnimationPlayer final : public Component {
    UI_COMPONENT(TransformAnimationPlayer, Component)
public:
    void Play();
    void Play(int clipIndex);              // at the speed each has
    void Play(std::string_view clipName);  // by those that have such a clip
    void Stop();
    bool IsPlaying() const;
    float GetMaxLength(int clipIndex) const;  // seconds, of the one that plays longest; 0: nobody has that clip

    bool playAutomatically = false;  // whenever the element becomes active
    bool useSpeedOverride = false;   // one speed for all
    float speedOverride = 1;
    bool randomStartDelay = false;  // of an automatic start, in seconds:
    float randomStartDelayMin = 0, randomStartDelayMax = 10;

protected:
    void OnStart() override;
    void OnEnabled() override;
    void OnDisabled() override { Stop(); }

private:
    void StartAutomatically();
    template <class Work>
    void ForEach(Work work) const;

    std::vector<Optional<SimpleAnimation>> animations;
    std::vector<Optional<SpriteAnimation>> spriteAnimations;

    struct Running {
        bool started = false;
    };
    Fresh<Running> running;
};

// Shows and hides what its players move, by the numbers of their clips. Until a screen has shown or hidden it, it is
// hidden from its first frame on.
class AnimatedVisibilityController final : public Component {
    UI_COMPONENT(AnimatedVisibilityController, Component)
public:
    void Appear();  // a second call changes nothing, nor does one of Disappear
    void Disappear();
    void DisappearImmediate();
    void AppearImmediate();  // as laid out
    bool Visible() const { return running.visible; }
    TransformAnimationPlayer* GetTransformAnimationPlayer() const;

    int appearAnimationIndex = 1, disappearAnimationIndex = 2, disappearImmediateAnimationIndex = 0;
    int appearImmediateAnimationIndex = 3;  // not used; templates may name it

protected:
    void OnStart() override;
    void OnEnabled() override;

private:
    void Show(bool visible, int clipIndex);

    Optional<TransformAnimationPlayer> transformAnimationPlayer;  // or the one on its own element
    Optional<SimpleAnimation> animator;                           // beside it, or alone

    struct Running {
        bool visible = false, hasBeenAnimated = false, started = false;
    };
    Fresh<Running> running;
};

// Shows its trail once. Switched off, it is over.
class StarTrail final : public Component {
    UI_COMPONENT(StarTrail, Component)
public:
    void Animate(Action whenComplete);
    void Hide();

protected:
    void OnDisabled() override;

private:
    Routine End(float seconds, Action whenComplete);

    Ref<Object> trailRoot;
    Ref<TransformAnimationPlayer> animationPlayer;
};
