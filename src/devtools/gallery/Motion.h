// The effects of src/ui/effects, each on a field of its own in content/ui/Samples/Gallery/Motion.ui.
#pragma once

#include "engine/motion/Interpolator.h"
#include "engine/motion/SmoothedValues.h"
#include "engine/template/Fields.h"
#include "engine/ui/Pointer.h"
#include "ui/effects/UIMesh.h"

class AnimatedVisibilityController;
class BonusAnimation;
class GUIFader;
class FadingPanel;
class LightSequenceAnimator;
class MultipleGraphicChangersHandler;
class ParticleAttractor;
class ShineBackgroundAnimController;
class SimplePulseAnimator;
class StarTrail;
class UIPositionAnimator;

class MotionGallery final : public Component {
    UI_COMPONENT(MotionGallery, Component)

private:
    void OnCloseClicked();
};

// Throws coins from the chest onto a boat that does not wait for them.
class FlightExhibit final : public Component {
    UI_COMPONENT(FlightExhibit, Component)
protected:
    void OnCreated() override;

private:
    Ref<CustomButton> chest;
    Ref<Object> boat;
    Ref<Text> count;
    Ref<SimpleAnimation> countMoves;
    Template<UIPositionAnimator> coinTemplate;

    void OnChestClicked();
    void OnCoinArrived(Ref<UIPositionAnimator> coin);

    int coins = 0;
};

class EasingLane final : public Component {
    UI_COMPONENT(EasingLane, Component)
protected:
    void OnFrame(float seconds) override;

private:
    Ref<Object> runner;
    InterpolationMode interpolationMode = InterpolationMode::Linear;
};

// A frame that goes to the picture that is tapped, and becomes as large.
class SizeExhibit final : public Component {
    UI_COMPONENT(SizeExhibit, Component)
protected:
    void OnCreated() override;

private:
    std::vector<Ref<CustomButton>> places;
    Ref<UIPositionAnimator> marker;
};

class FollowExhibit final : public Component, public PointerHandler, public DragHandler {
    UI_COMPONENT(FollowExhibit, Component)
public:
    void OnPointerDown(PointerEvent& event) override { SetGoal(event.position); }
    void OnDrag(PointerEvent& event) override { SetGoal(event.position); }
    bool IsCarried() const override { return false; }

protected:
    void OnFrame(float seconds) override;

private:
    Ref<Object> follower;

    void SetGoal(Vec2 finger);

    Vec2 goal;  // from the middle
    SmoothedVector2 place{0.3f};
};

class PrizeExhibit final : public Component {
    UI_COMPONENT(PrizeExhibit, Component)
protected:
    void OnCreated() override;

private:
    Ref<CustomButton> prize, starButton;
    Ref<ShineBackgroundAnimController> shine;
    Ref<StarTrail> trail;

    void OnStarClicked();
    void OnStarGone();
};

class VisibilityExhibit final : public Component {
    UI_COMPONENT(VisibilityExhibit, Component)
protected:
    void OnCreated() override;

private:
    Ref<AnimatedVisibilityController> visibility;
    Ref<CustomButton> button;

    void OnClicked();
};

class FadeExhibit final : public Component {
    UI_COMPONENT(FadeExhibit, Component)
protected:
    void OnCreated() override;

private:
    Ref<GUIFader> fader;
    Ref<FadingPanel> panel;
    Ref<CustomButton> button;

    void OnClicked();

    bool shown = true;
};

class LampExhibit final : public Component {
    UI_COMPONENT(LampExhibit, Component)
protected:
    void OnCreated() override;
    void OnStart() override;

private:
    Ref<LightSequenceAnimator> lamps;
    Ref<CustomButton> button;

    void OnClicked();
};

class SpecialIconExhibit final : public Component {
    UI_COMPONENT(SpecialIconExhibit, Component)
protected:
    void OnCreated() override;

private:
    Ref<CustomButton> origin;
    Ref<Object> target;
    Ref<Particles> arrived;

    void OnClicked();
    void OnArrived();
};

class AttractorExhibit final : public Component {
    UI_COMPONENT(AttractorExhibit, Component)
protected:
    void OnCreated() override;

private:
    Ref<CustomButton> chest;
    Ref<ParticleAttractor> goal;

    void OnClicked();
};

// A cloth in the wind, held at its left side.
class FlagExhibit final : public PosedMesh {
    UI_COMPONENT(FlagExhibit, PosedMesh)
public:
    void BakeMesh(Mesh& pose) override;
};

class PulseExhibit final : public Component {
    UI_COMPONENT(PulseExhibit, Component)
protected:
    void OnCreated() override;

private:
    Ref<SimplePulseAnimator> pulse;
    Ref<CustomButton> button;
};

class BannerExhibit final : public Component {
    UI_COMPONENT(BannerExhibit, Component)
protected:
    void OnCreated() override;

private:
    Ref<CustomButton> button;
    Template<BonusAnimation> bannerTemplate;

    void OnClicked();
    void OnBannerGone();
};

class StarsExhibit final : public Component {
    UI_COMPONENT(StarsExhibit, Component)
protected:
    void OnCreated() override;

private:
    Ref<MultipleGraphicChangersHandler> stars;
    Ref<CustomButton> button;

    void OnClicked();

    int lit = 0;
};
