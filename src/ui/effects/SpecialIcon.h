// An icon that is shown for a moment, over everything: it flies in, pops, stays, flies to where it belongs and is gone.
//
//     const Object* prefab = Templates::Find("UI/AnimatedIcons/SpecialIconAnimator");
//     auto* animator = Instantiate<SpecialIconAnimator>(*prefab, layer);
//     animator->ShowAnimatedIconForTime(*Templates::Find("UI/AnimatedIcons/Shield"), 1.15f, {.end = shieldCounter});
#pragma once

#include "engine/core/Assured.h"
#include "engine/core/Callback.h"
#include "engine/core/Fresh.h"
#include "engine/template/Fields.h"

class UIPositionAnimator;

// On the icon itself: how it leaves.
class SpecialIconUI : public Component {
    UI_COMPONENT(SpecialIconUI, Component)
public:
    // Flies there with its UIPositionAnimator; without one, or without a target, it is there at once.
    virtual void Disappear(Object* target = nullptr, Action whenComplete = {});
};

struct SpecialIconWay {
    Ref<Object> origin = nullptr, end = nullptr;  // empty: it appears, or goes, on the spot
};

class SpecialIconAnimator final : public Component {
    UI_COMPONENT(SpecialIconAnimator, Component)
public:
    // The time includes the flight from the origin. When the icon is gone, so is this animator with its element; both
    // go at once when their screen is hidden.
    void ShowAnimatedIconForTime(const Object& iconPrefab, float displayTime, SpecialIconWay way = {},
                                 Action whenGone = {});

protected:
    void OnDisabled() override;

private:
    Routine Disappear(Ref<SpecialIconUI> icon, float displayTime, Ref<Object> end);
    void OnAppeared();
    void OnDisappeared();

    Ref<Object> iconParent;
    Ref<UIPositionAnimator> iconAppearingPositionAnimator;
    Optional<SimpleAnimation> appearedAnimation;

    struct Running {
        bool showing = false;
        Promise whenGone;
    };
    Fresh<Running> running;
};
