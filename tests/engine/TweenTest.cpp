#include <cmath>

#include "MotionRun.h"
#include "engine/device/Time.h"
#include "engine/motion/Interpolator.h"
#include "engine/motion/SmoothedValues.h"
#include "engine/motion/Tweens.h"
#include "engine/ui/Widgets.h"

namespace {

class TweenTest : public MotionRun {
protected:
    Object* Add() { return scene.Root().AddChild("moving"); }
};

TEST_F(TweenTest, MovesByItsEaseAndSaysWhenItIsDone) {
    Object* object = Add();
    int done = 0;
    Tweens::Scale(*object, 2, 0.5f, {.whenDone = Unowned([&] { ++done; })});
    Tweens::Position(*object, {100, 0}, 0.5f, {.ease = Ease::Linear, .delaySeconds = 0.25f});
    Steps(2);
    EXPECT_FLOAT_EQ(object->GetPlacement().scale.x, 1.75f);  // quadratic
    EXPECT_EQ(object->GetPlacement().position.x, 0);
    Steps(2);
    EXPECT_EQ(object->GetPlacement().scale.x, 2);
    EXPECT_FLOAT_EQ(object->GetPlacement().position.x, 50);
    EXPECT_EQ(done, 1);
    Steps(4);
    EXPECT_EQ(object->GetPlacement().position.x, 100);
    EXPECT_EQ(done, 1);
}

TEST_F(TweenTest, EndsWithoutCompletionWhenStoppedReplacedOrLeftAlone) {
    const Action fails = Unowned([] { ADD_FAILURE(); });
    float volume = 0;
    const Callback<float> set = Unowned([&](float value) { volume = value; });
    Tweens::Value(0, 1, 1, set, {.id = "MusicFade0", .ease = Ease::Linear, .whenDone = fails});
    Steps(2);
    Tweens::Value(volume, 0, 1, set, {.id = "MusicFade0", .ease = Ease::Linear, .whenDone = fails});
    Steps(2);
    EXPECT_FLOAT_EQ(volume, 0.25f * 0.75f);
    EXPECT_TRUE(Tweens::IsRunning("MusicFade0"));
    Tweens::Stop("MusicFade0");
    EXPECT_FALSE(Tweens::IsRunning("MusicFade0"));

    Object* object = Add();
    int owned = 0;
    Tweens::Alpha(*object, 0, 1, {.whenDone = fails});
    Tweens::Value(0, 1, 1, {object, [&](float) { ++owned; }}, {.whenDone = fails});
    Steps(2);
    object->Destroy();
    Step(0.125);
    const int before = owned;
    Steps(12);
    EXPECT_EQ(owned, before);
    EXPECT_FLOAT_EQ(volume, 0.25f * 0.75f);
}

TEST_F(TweenTest, TheyFollowTheTimeOfTheGame) {
    float game = 0;
    Tweens::Value(0, 1, 1, Unowned([&](float value) { game = value; }), {.ease = Ease::Linear});
    Time::SetScale(0);
    Steps(4);
    Time::SetScale(0.5);
    Steps(2);
    EXPECT_FLOAT_EQ(game, 0.125f);
}

TEST_F(TweenTest, ASetterMayStartAndStopOthers) {
    std::vector<float> second;
    Tweens::Value(0, 1, 0.125f, Unowned([&](float) {
                      Tweens::Stop("other");
                      for (int i = 0; i < 50; ++i)
                          Tweens::Value(5, 6, 0.125f, Unowned([&](float value) { second.push_back(value); }));
                  }));
    Tweens::Value(0, 1, 1, Unowned([](float) { ADD_FAILURE(); }), {.id = "other"});
    Steps(3);
    EXPECT_EQ(second, std::vector<float>(50, 6));
}

// ---- Curves and smoothed values

TEST(CurveTest, RunsThroughItsKeysWithTheirSlopes) {
    struct Case {
        const char* keys;
        float time, value;
    };
    const Case cases[] = {
        {"0:0,1:1", 0.25f, 0.15625f},  // rests at both: t²(3 - 2t)
        {"0:0,1:1", -3, 0},            // outside it stays
        {"0:0,1:1", 7, 1},
        {"1:4", 0, 4},
        {"0:0:1,2:2:1", 0.5f, 0.5f},         // a straight line
        {"0:0:0,1:1:2", 0.5f, 0.25f},        // t²
        {"0:0:0,2:2:2", 1, 0.5f},            // slopes are by the second, whatever the span
        {"0:0,1:0:2:-2,2:0", 0.5f, -0.25f},  // another slope before a key than after it
        {"0:0,1:0:2:-2,2:0", 1.5f, -0.25f},
    };
    for (const auto& [keys, time, value] : cases) {
        Curve curve;
        ASSERT_TRUE(ParseValue(curve, keys));
        EXPECT_NEAR(curve.At(time), value, 1e-6) << keys << " at " << time;
    }
    EXPECT_EQ(Curve().At(0.5f), 0);
    Curve curve;
    for (const char* wrong : {"", "0", "0:", "0:1,", "1:0,1:1", "0:0:x", "0:0,,1:1"}) {
        EXPECT_FALSE(ParseValue(curve, wrong)) << wrong;
    }
}

TEST(CurveTest, EveryEaseArrivesAndKeepsTheValuesOfTheKeys) {
    Curve keys;
    ASSERT_TRUE(ParseValue(keys, "0:3,2:1,3:5"));
    for (const Ease ease : {Ease::Smooth, Ease::Linear, Ease::In, Ease::Out, Ease::Back, Ease::Elastic, Ease::Bounce}) {
        EXPECT_EQ(Eased(ease, 0), 0);
        EXPECT_EQ(Eased(ease, 1), 1);
        const Curve shaped = keys.Shaped(ease);
        for (const auto& key : keys.keys) EXPECT_FLOAT_EQ(shaped.At(key.time), key.value);
        EXPECT_NEAR(shaped.At(1), 3 - 2 * Eased(ease, 0.5f), 1e-5);
    }
    EXPECT_FLOAT_EQ(Eased(Ease::Out, 0.5f), 0.75f);
    EXPECT_GT(Eased(Ease::Back, 0.7f), 1.05f);
}

TEST(InterpolatorTest, EasesAsItsModesSay) {
    using enum InterpolationMode;
    struct Case {
        InterpolationMode mode;
        float value, result;
    };
    for (const auto& [mode, value, result] :
         {Case{Linear, 1.5f, 10}, Case{Linear, -0.5f, 0}, Case{EaseInOut, 1.5f, 0}, Case{EaseIn, 2, 10},
          Case{Wobble, 0.5f, 10.51f}, Case{Wobble, 0.25f, 6.63f}, Case{Wobble, 1, 10},
          Case{static_cast<InterpolationMode>(9), 0.5f, 5}}) {
        EXPECT_NEAR(Interpolator::Interpolate(0.f, 10.f, value, mode), result, 0.006f) << value;
    }
}

TEST(SmoothedValuesTest, FollowWithoutSwingingPast) {
    SmoothedFloat value(0.2f, 5);
    SmoothedAngle angle(0.2f);
    angle.UpdateWithoutSmoothing(350);
    angle.UpdateValue(10);
    SmoothedVector2 point(0.2f, {0, 3});
    EXPECT_TRUE(value.SmoothingInProgress());
    float last = 0;
    for (int frame = 0; frame < 240; ++frame) {
        Time::Advance(1 / 60.0);
        value.UpdateSmoothing();
        angle.UpdateSmoothing();
        point.UpdateSmoothing();
        EXPECT_GE(value.smoothedValue, last);
        EXPECT_LE(value.smoothedValue, 5);
        EXPECT_GE(angle.smoothedValue, 350) << "the short way";
        last = value.smoothedValue;
        if (frame == 11) {
            EXPECT_NEAR(last, 5 * (1 - 3 * std::exp(-2.f)), 0.1) << "a critically damped spring";
        }
    }
    EXPECT_FALSE(value.SmoothingInProgress());
    EXPECT_FALSE(point.SmoothingInProgress());
    EXPECT_NEAR(angle.smoothedValue, 370, 1e-3);
}

}  // namespace
