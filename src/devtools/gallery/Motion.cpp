#include "devtools/gallery/Motion.h"

#include "engine/device/Time.h"
#include "engine/motion/Particles.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/template/Templates.h"
#include "engine/template/Values.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "ui/effects/Faders.h"
#include "ui/effects/ParticleEffects.h"
#include "ui/effects/Rotators.h"
#include "ui/effects/Shines.h"
#include "ui/effects/SmallAnimators.h"
#include "ui/effects/SpecialIcon.h"
#include "ui/effects/TransformAnimationPlayer.h"
#include "ui/effects/UIPositionAnimator.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(MotionGallery)
UI_CALLS(MotionGallery, OnCloseClicked)
UI_TEMPLATE(FlightExhibit, chest, boat, count, countMoves, coinTemplate)
UI_TEMPLATE(EasingLane, runner, interpolationMode)
UI_TEMPLATE(SizeExhibit, places, marker)
UI_TEMPLATE(FollowExhibit, follower)
UI_TEMPLATE(PrizeExhibit, prize, starButton, shine, trail)
UI_TEMPLATE(VisibilityExhibit, visibility, button)
UI_TEMPLATE(FadeExhibit, fader, panel, button)
UI_TEMPLATE(LampExhibit, lamps, button)
UI_TEMPLATE(SpecialIconExhibit, origin, target, arrived)
UI_TEMPLATE(AttractorExhibit, chest, goal)
UI_TEMPLATE(FlagExhibit)
UI_TEMPLATE(PulseExhibit, pulse, button)
UI_TEMPLATE(BannerExhibit, button, bannerTemplate)
UI_TEMPLATE(StarsExhibit, stars, button)

namespace {
void SetLabel(const CustomButton& button, const std::string& text) {
    button.object->GetInChildren<Text>()->SetText(text);
}
}  // namespace

void MotionGallery::OnCloseClicked() {
    object->Destroy();
}

// ---- Flights

void FlightExhibit::OnCreated() {
    chest->SetAction<&FlightExhibit::OnChestClicked>(this);
}

void FlightExhibit::OnChestClicked() {
    constexpr float kApartSeconds = 0.08f;
    for (int i = 0; i < 5; ++i) {
        UIPositionAnimator* coin = coinTemplate.Instantiate(object);
        coin->holdAtStartTime = kApartSeconds * static_cast<float>(i);
        coin->defaultMoveTime += coin->holdAtStartTime;
        coin->AnimateBetweenTransforms(*chest->object, *boat,
                                       {this, [this, coin = Ref(coin)] { OnCoinArrived(coin); }});
    }
}
void FlightExhibit::OnCoinArrived(Ref<UIPositionAnimator> coin) {
    coin->object->Destroy();
    count->SetText(std::to_string(++coins));
    countMoves->Play("Pulse");
}

void EasingLane::OnFrame(float) {
    constexpr double kWaySeconds = 1.2, kRoundSeconds = 3.6;  // there, a rest, and back with another
    const double time = std::fmod(Time::Seconds(), kRoundSeconds), back = time - kRoundSeconds / 2;
    const bool returns = back >= 0;
    const auto part = static_cast<float>(std::min(1., (returns ? back : time) / kWaySeconds));
    const float place = Interpolator::Interpolate(returns ? 1.f : 0.f, returns ? 0.f : 1.f, part, interpolationMode);
    runner->SetAnchors({place, 0.5f}, {place, 0.5f});
}

void SizeExhibit::OnCreated() {
    for (const auto& place : places) {
        place->SetAction({this, [this, place] {
                              constexpr float kSeconds = 0.35f;
                              marker->Stop(false);
                              marker->AnimateSizeAndPosition(*place->object, kSeconds);
                          }});
    }
}

void FollowExhibit::SetGoal(Vec2 finger) {
    goal = object->ToWorld().Inverse()(finger) - object->Size() * 0.5f;
}
void FollowExhibit::OnFrame(float) {
    place.UpdateValue(goal);
    follower->SetPosition(place.smoothedValue);
}

// ---- Prizes

void PrizeExhibit::OnCreated() {
    prize->SetAction<&ShineBackgroundAnimController::ShowAnimationAndHide>(shine.get());
    starButton->SetAction<&PrizeExhibit::OnStarClicked>(this);
}
void PrizeExhibit::OnStarClicked() {
    starButton->SetInteractable(false);
    trail->Animate(Action::To<&PrizeExhibit::OnStarGone>(this));
}
void PrizeExhibit::OnStarGone() {
    starButton->SetInteractable(true);
}

// ---- Appearing and fading

void VisibilityExhibit::OnCreated() {
    button->SetAction<&VisibilityExhibit::OnClicked>(this);
}
void VisibilityExhibit::OnClicked() {
    if (visibility->Visible()) {
        visibility->Disappear();
    } else {
        visibility->Appear();
    }
    SetLabel(*button, visibility->Visible() ? "Hide" : "Show");
}

void FadeExhibit::OnCreated() {
    button->SetAction<&FadeExhibit::OnClicked>(this);
    panel->SetEnabled(false);
}
void FadeExhibit::OnClicked() {
    shown = !shown;
    fader->SetVisible(shown);
    panel->SetEnabled(!shown);
}

// ---- Lamps

void LampExhibit::OnCreated() {
    button->SetAction<&LampExhibit::OnClicked>(this);
}
void LampExhibit::OnStart() {
    lamps->PlayPingPong();
}
void LampExhibit::OnClicked() {
    lamps->FlashOnOff(3, Action::To<&LightSequenceAnimator::PlayPingPong>(lamps.get()));
}

// ---- An icon for a moment

void SpecialIconExhibit::OnCreated() {
    origin->SetAction<&SpecialIconExhibit::OnClicked>(this);
}
void SpecialIconExhibit::OnClicked() {
    origin->SetInteractable(false);
    Object& screen = *object->GetInParents<MotionGallery>()->object;
    auto* animator =
        Instantiate<SpecialIconAnimator>(*Templates::Find("UI/AnimatedIcons/SpecialIconAnimator"), &screen);
    animator->ShowAnimatedIconForTime(*Templates::Find("UI/AnimatedIcons/Shield"), 1.15f,
                                      {.origin = origin->object, .end = target},
                                      Action::To<&SpecialIconExhibit::OnArrived>(this));
}
void SpecialIconExhibit::OnArrived() {
    arrived->Play();
    origin->SetInteractable(true);
}

// ---- Particles and cloth

void AttractorExhibit::OnCreated() {
    chest->SetAction<&AttractorExhibit::OnClicked>(this);
}
void AttractorExhibit::OnClicked() {
    goal->affectedParticles->object->SetWorldPosition(chest->object->WorldRect().Center());
    goal->affectedParticles->Play();
}

void FlagExhibit::BakeMesh(Mesh& pose) {
    constexpr Vec2 kSize{1.5f, 1};
    pose = Mesh::Grid(16, 6, kSize);
    const float time = static_cast<float>(Time::Seconds());
    for (size_t i = 0; i < pose.vertices.size(); ++i) {
        const float fromPole = pose.uv[i].x;
        pose.vertices[i].y += 0.09f * fromPole * std::sin(fromPole * 7 - time * 5);
        pose.vertices[i].x += 0.03f * fromPole * std::cos(fromPole * 7 - time * 5);
    }
}

// ---- Now and then

void PulseExhibit::OnCreated() {
    button->SetAction<&SimplePulseAnimator::Play>(pulse.get());
}

void BannerExhibit::OnCreated() {
    button->SetAction<&BannerExhibit::OnClicked>(this);
}
void BannerExhibit::OnClicked() {
    button->SetInteractable(false);
    bannerTemplate.Instantiate(object)->Init("Bonus!", Action::To<&BannerExhibit::OnBannerGone>(this), true);
}
void BannerExhibit::OnBannerGone() {
    button->SetInteractable(true);
}

void StarsExhibit::OnCreated() {
    button->SetAction<&StarsExhibit::OnClicked>(this);
}
void StarsExhibit::OnClicked() {
    constexpr int kStars = 3;
    if (lit == kStars) {
        for (int i = 0; i < kStars; ++i) stars->SetInactiveAt(i);
        lit = 0;
    } else {
        stars->SetActiveAt(lit++);
    }
}
