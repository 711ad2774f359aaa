// Light that runs over things: GUISheen once or again and again over a card or a button, UpgradeBarShine along a bar,
// and ShineBackgroundAnimController for a background that shines for a while. The theme has the first two ready to use,
// as the parts `sheen` and `barShine`.
#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Fresh.h"
#include "engine/template/Fields.h"

// Sits on the stripe, which is anchored to the left side of what it runs over.
class GUISheen final : public Component {
    UI_COMPONENT(GUISheen, Component)
public:
    void Rewind();  // to the right end
    void PlayOnce();
    float LeftPosition() const;  // of the stripe, from the left side
    float RightPosition() const;

    static constexpr float speed = -600;  // canvas units a second
    bool playConstantly = true;
    float leastWait = 1.1f, longestWait = 1.1f;  // seconds between two runs, never regular when these differ

protected:
    void OnCreated() override;
    void OnStart() override { Rewind(); }  // only now everything has its size
    void OnFrame(float seconds) override;

private:
    struct Running {
        float waitTime = 0, part = 0;
    };
    Fresh<Running> running;
};

// Sits on the bar; moves the anchors of the shine.
class UpgradeBarShine final : public Component {
    UI_COMPONENT(UpgradeBarShine, Component)
public:
    float TotalAnimationLength() const { return animationLength + timeBetweenLoops; }
    float NormalizedTime() const { return running.animationTime / TotalAnimationLength(); }
    void SetNormalizedTime(float part) { running.animationTime = TotalAnimationLength() * std::clamp(part, 0.f, 1.f); }

    float timeBetweenLoops = 0.8f, animationLength = 0.7f;  // seconds, above 0
    float shineWidth = 0.15f;                               // of the bar's
    float maxAlpha = 0.5f;

protected:
    void OnCreated() override;
    void OnFrame(float seconds) override;

private:
    Ref<Image> graphic;

    struct Running {
        float animationTime = 0;
    };
    Fresh<Running> running;
};

class ShineBackgroundAnimController final : public Component {
    UI_COMPONENT(ShineBackgroundAnimController, Component)
public:
    void ShowAnimation();
    void HideAnimation();
    void ShowAnimationAndHide();  // after `duration`

    float duration = 1;  // seconds
    bool playOnAwake = false;

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    Ref<Animator> shineBackgroundAnimator;
    std::vector<Optional<Particles>> particleSystems;

    struct Running {
        RoutineHandle play;
        bool hidesLater = false;
    };
    Fresh<Running> running;
};
