#include "engine/motion/Particles.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Widgets.h"
#include "tests/engine/MotionRun.h"
#include "ui/effects/Faders.h"
#include "ui/effects/ParticleEffects.h"
#include "ui/effects/Rotators.h"
#include "ui/effects/SpecialIcon.h"
#include "ui/effects/TransformAnimationPlayer.h"
#include "ui/effects/UIPositionAnimator.h"

namespace {

class EffectsTest : public MotionRun {
protected:
    Action Count() {
        return Unowned([this] { ++calls; });
    }
    int calls = 0;
};

// ---- Flights

class FlightTest : public EffectsTest {
protected:
    UIPositionAnimator* Coin(const std::string& settings = {}) {
        auto* coin = Show("UIPositionAnimator at=center 10x10 " + settings)->Get<UIPositionAnimator>();
        coin->SetPosition({0, 0});
        return coin;
    }
    void ExpectAt(const UIPositionAnimator* coin, Vec2 place) {
        EXPECT_NEAR(coin->object->WorldPosition().x, place.x, 0.01f);
        EXPECT_NEAR(coin->object->WorldPosition().y, place.y, 0.01f);
    }
};

TEST_F(FlightTest, FollowsItsCurves) {
    const struct {
        const char* settings;
        Vec2 halfWay;
    } cases[] = {
        {"", {50, 0}},
        {"xAnimationCurve=0:0,.5:.25,1:1", {25, 0}},
        {"holdAtStartTime=.5", {0, 0}},
        {"yAdditionalMotion=0:0,.5:7,1:0", {50, 7}},
        {"lateralMotionCurve=0:0,.5:1,1:0", {50, -1}},  // to the right of its way
        {"lateralMotionCurve=0:0,.5:1,1:0 lateralRelativeToDistance lateralMotionDistanceScale=.5", {50, -50}},
        {"scaleAnimationCurve=none scale=2 lateralMotionCurve=0:0,.5:1,1:0", {50, -2}},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.settings);
        UIPositionAnimator* coin = Coin(row.settings);
        coin->AnimatePosition({100, 0}, 1, Count());
        Steps(4);
        ExpectAt(coin, row.halfWay);
        Steps(4);
        ExpectAt(coin, {100, 0});
    }
}

TEST_F(FlightTest, OneThatIsSwitchedOffIsThereAtOnce) {
    UIPositionAnimator* coin = Coin();
    Steps(1);
    coin->object->SetActive(false);
    coin->AnimatePosition({100, 0}, 1);
    coin->object->SetActive(true);
    Steps(1);
    ExpectAt(coin, {100, 0});
    coin->AnimatePosition({0, 0}, 1);
    Steps(2);
    coin->object->SetActive(false);
    coin->object->SetActive(true);
    Steps(1);
    ExpectAt(coin, {0, 0});
    EXPECT_FALSE(coin->IsAnimating());
}

// The same on every screen: what a template says is in canvas units.
TEST_F(FlightTest, ItsBowIsAsRoundOnASmallScreen) {
    scene.SetScreen({540, 960});
    UIPositionAnimator* coin = Coin("lateralMotionCurve=0:0,.5:1,1:0 lateralRelativeToDistance");
    coin->AnimatePosition({100, 0}, 1);
    Steps(4);
    ExpectAt(coin, {50, -100});
}

TEST_F(FlightTest, CallsBackOnceAFrameAfterItsEnd) {
    UIPositionAnimator* coin = Coin();
    coin->AnimatePosition({100, 0}, 0.5f, Count());
    Steps(4);
    EXPECT_EQ(calls, 0);
    Step(0.125);
    EXPECT_EQ(calls, 1);
    EXPECT_FALSE(coin->IsAnimating());
    coin->Stop(true);
    EXPECT_EQ(calls, 1);

    coin->AnimatePosition({0, 0}, 0, Count());  // at once
    ExpectAt(coin, {0, 0});
    Step(0.125);
    EXPECT_EQ(calls, 2);
}

TEST_F(FlightTest, StoppingCallsBackOnlyWhenAsked) {
    UIPositionAnimator* coin = Coin();
    coin->AnimatePosition({100, 0}, 1, Count());
    Steps(2);
    coin->Stop(false);
    Steps(10);
    EXPECT_EQ(calls, 0);
    coin->AnimatePosition({100, 0}, 1, Count());
    coin->Stop(true);
    coin->Stop(true);
    EXPECT_EQ(calls, 1);
}

// Whoever hears that a flight has ended may start the next one, which must not be taken for the old one.
TEST_F(FlightTest, OneMayFollowAnother) {
    UIPositionAnimator* coin = Coin();
    coin->AnimatePosition({100, 0}, 0.125f, {coin, [&] { coin->AnimatePosition({0, 0}, 1, Count()); }});
    Steps(4);
    EXPECT_TRUE(coin->IsAnimating());
    coin->Stop(true);
    EXPECT_EQ(calls, 1);
}

TEST_F(FlightTest, FindsTwoElementsThatMove) {
    UIPositionAnimator* coin = Coin();
    Object* chest = Show("box at=center 10x10");
    Object* boat = Show("box at=center 10x10");
    coin->AnimateBetweenTransforms(*chest, *boat, Count());
    chest->SetWorldPosition({100, 100});
    boat->SetWorldPosition({300, 200});
    Steps(4);
    ExpectAt(coin, {200, 150});
    boat->Destroy();
    Steps(6);
    ExpectAt(coin, {300, 200});
    EXPECT_EQ(calls, 1);
}

TEST_F(FlightTest, GrowsToTheSizeOfAnother) {
    UIPositionAnimator* coin = Coin();
    coin->AnimateSize(*Show("box at=center 100x40 scale=.5"), 1, Count());
    Steps(9);
    EXPECT_EQ(coin->object->Size(), (Vec2{50, 20}));
    EXPECT_EQ(calls, 1);
}

// ---- Players together, and what appears

TEST_F(EffectsTest, TheLongestClipCountsAtItsSpeed) {
    auto* player = Show(R"(
TransformAnimationPlayer
  box 10x10
    animations: clips
      clip Pop scale=0:1,1:2
  box 10x10
    animations: clips
      clip Pop scale=0:1,2:2
      clip Nod rotate=0:0,3:9
)")
                       ->Get<TransformAnimationPlayer>();
    EXPECT_EQ(player->GetMaxLength(0), 2);
    EXPECT_EQ(player->GetMaxLength(1), 3);
    EXPECT_EQ(player->GetMaxLength(2), 0);
    player->useSpeedOverride = true;
    player->speedOverride = 2;
    EXPECT_EQ(player->GetMaxLength(0), 1);
    player->Play("Pop");
    Steps(9);
    EXPECT_FALSE(player->IsPlaying());
}

TEST_F(EffectsTest, IsHiddenUntilItAppearsAndStaysSo) {
    const std::string badge = R"(
AnimatedVisibilityController at=center 10x10
  animator: clips
    clip Invisible stay alpha=0:0
    clip Appear scale=0:0,1:1
    clip Disappear stay scale=0:1,1:0
)";
    auto* shownAtOnce = Show(badge)->Get<AnimatedVisibilityController>();
    shownAtOnce->Appear();
    auto* hiddenAtOnce = Show(badge)->Get<AnimatedVisibilityController>();
    hiddenAtOnce->Disappear();
    auto* controller = Show(badge)->Get<AnimatedVisibilityController>();
    const Pose& pose = controller->object->pose;
    Step(0.125);
    EXPECT_EQ(pose.alpha, 0);
    EXPECT_EQ(shownAtOnce->object->pose.alpha, 1);
    EXPECT_EQ(hiddenAtOnce->object->pose.alpha, 0);

    controller->object->SetActive(false);  // its page was left and is shown again
    controller->object->SetActive(true);
    EXPECT_EQ(pose.alpha, 0);

    auto* clips = controller->object->Get<SimpleAnimation>();
    clips->onAnimationEnd.Add(Count());
    controller->Appear();
    EXPECT_EQ(calls, 1);
    Step(0.125);
    controller->Appear();
    EXPECT_EQ(calls, 1) << "it has not begun again";
    controller->Disappear();
    controller->AppearImmediate();
    EXPECT_EQ(calls, 3);
    EXPECT_EQ(pose.alpha, 1);
    EXPECT_EQ(pose.scaleX, 1);
}

// ---- Fades

TEST_F(EffectsTest, AFadeTakesAsLongAsItsWay) {
    auto* fader = Show("GUIFader alpha=0 affectRaycasts fadeOutRaycastThreshold=.5")->Get<GUIFader>();
    const Group& group = *fader->object->Get<Group>();
    fader->SetVisible(true, Count(), 1);
    Steps(4);
    EXPECT_EQ(group.alpha, 0.5f);
    fader->SetVisible(false, Count(), 1);  // the first will never call back
    Steps(4);
    EXPECT_EQ(group.alpha, 0);
    EXPECT_FALSE(group.catchesTouches);
    EXPECT_EQ(calls, 0);
    Step(0.125);
    EXPECT_EQ(calls, 1);

    fader->SetVisible(false, Count(), 1);  // no way at all
    Step(0.125);
    EXPECT_EQ(group.alpha, 0);
    Step(0.125);
    EXPECT_EQ(calls, 2);
    fader->SetVisible(true, 1);
    Steps(2);
    fader->object->SetActive(false);
    EXPECT_EQ(group.alpha, 1);
    fader->SetVisible(false);
    EXPECT_EQ(group.alpha, 0);
    EXPECT_FALSE(group.catchesTouches) << "it would be in the way, unseen";
}

// ---- Lamps

TEST_F(EffectsTest, LampsRunToAndFro) {
    auto* lamps = Show(R"(
LightSequenceAnimator moveDuration=.125
  lights: box alpha=1
  lights: box alpha=1
  lights: box alpha=1
)")
                      ->Get<LightSequenceAnimator>();
    std::vector<Group*> groups;
    lamps->object->CollectInChildren(groups);
    lamps->PlayPingPong();
    std::string lit;
    for (int i = 0; i < 7; ++i) {
        for (size_t lamp = 0; lamp < groups.size(); ++lamp) {
            if (groups[lamp]->alpha == 1) lit += std::to_string(lamp);
        }
        Step(0.125);
    }
    EXPECT_EQ(lit, "0122100");
    lamps->FlashOnOff(2, Count());
    Steps(31);
    EXPECT_EQ(calls, 0);
    Step(0.125);
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(groups[0]->alpha, 0);

    lamps->PlayPingPong();
    lamps->object->SetActive(false);  // its page was left and is shown again
    lamps->object->SetActive(true);
    Steps(2);
    EXPECT_EQ(groups[0]->alpha + groups[1]->alpha + groups[2]->alpha, 1);
    EXPECT_EQ(groups[0]->alpha, 0) << "they run on";
}

// ---- Particles

TEST_F(EffectsTest, AttractedParticlesArriveWhenTheirLifeEnds) {
    for (const float boost : {1.f, 3.f}) {
        auto* goal = Show(R"(
ParticleAttractor at=center 10x10 xMovementOffset=0:0,.5:80,1:0
  affectedParticles: particles world at=center 10x10 pos=400,0 burst=20 life=1,2 speed=100,400
)")
                         ->Get<ParticleAttractor>();
        goal->speedBoost = boost;
        Particles& particles = *goal->affectedParticles;
        const Vec2 place = particles.FromWorld(goal->object->WorldRect().Center());
        particles.Play();
        int arrived = 0;
        for (int i = 0; i < 130; ++i) {
            Step(0.015625);
            for (const Particle& particle : particles.Live()) {
                if (particle.remaining > 0.015625f) continue;  // these are seen for the last time
                EXPECT_NEAR(particle.position.x, place.x, 0.01f);
                EXPECT_NEAR(particle.position.y, place.y, 0.01f);
                ++arrived;
            }
        }
        EXPECT_EQ(arrived, 20);
    }
}

// ---- Now and then

TEST_F(EffectsTest, TriggersFollowEachOtherAfterTheFirst) {
    auto* player = Show(R"(
RandomAnimationPlayer interval=.25 animationTriggers=A,B,C
  animator: animator
    clip A
      self alpha=0:1
    clip B
      self alpha=0:1
    clip C
      self alpha=0:1
)");
    std::string played;
    for (int i = 0; i < 4; ++i) {
        Steps(2);
        played += player->GetInChildren<Animator>()->CurrentClip();
    }
    EXPECT_EQ(played, "BCAB");
}

// ---- An icon for a moment

TEST_F(EffectsTest, ASpecialIconGoesWithItsAnimator) {
    const auto show = [this] {
        auto* animator = Show(R"(
SpecialIconAnimator
  iconAppearingPositionAnimator: UIPositionAnimator at=center 100x100
    iconParent: box
)")
                             ->Get<SpecialIconAnimator>();
        std::vector<std::string> mistakes;
        const auto icon = Templates::Build("icon", "SpecialIconUI+UIPositionAnimator defaultMoveTime=.25", mistakes);
        animator->ShowAnimatedIconForTime(*icon, 1, {.end = &scene.Root()}, Count());
        return Ref<Object>(animator->object);
    };
    Ref<Object> shown = show();
    Steps(10);
    EXPECT_EQ(calls, 0);
    Steps(1);
    EXPECT_EQ(calls, 1);
    EXPECT_FALSE(shown);

    shown = show();
    shown->SetActive(false);  // with its screen
    Steps(1);
    EXPECT_EQ(calls, 2);
    EXPECT_FALSE(shown);
}

}  // namespace
