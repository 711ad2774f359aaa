#include <gtest/gtest.h>

#include "engine/scene/Scene.h"
#include "engine/template/Templates.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Widgets.h"

namespace {

class ScrollTest : public testing::Test {
protected:
    // A list of 20 rows, 100 high each, behind a window of 500.
    ScrollView* Show(const std::string& text = "scroll 400x500 at=bottomleft\n  column\n") {
        std::vector<std::string> mistakes;
        const auto built = Templates::Build("test", text, mistakes);
        EXPECT_EQ(mistakes, std::vector<std::string>());
        auto* scroll = Instantiate(*built, &scene.Root())->GetInChildren<ScrollView>();
        for (int i = 0; i < 20; ++i) AddRow(*scroll);
        return scroll;
    }
    Object* AddRow(ScrollView& scroll) {
        Object* row = scroll.Content()->AddChild(std::make_unique<Object>("row"));
        row->SetSize(300, 100);
        return row;
    }
    void Run(double seconds, int framesPerSecond = 60) {
        for (int i = 0; i < seconds * framesPerSecond; ++i) {
            scene.BeginFrame(1.0 / framesPerSecond);
            scene.Step(1.0 / framesPerSecond);
            scene.EndFrame();
        }
    }
    // One frame after each movement.
    void Drag(std::initializer_list<Vec2> way) {
        pointer.Down(1, *way.begin());
        for (const Vec2 point : way) {
            pointer.Move(1, point);
            Run(1 / 60.0);
        }
    }

    Scene scene;
    PointerInput pointer{scene};
};

TEST_F(ScrollTest, TheContentTakesTheSameWayAtAnyFrameRate) {
    struct Case {
        const char* what;
        float position, velocity, rest;  // rest: where it ends
        bool elastic;
    };
    const Case cases[] = {
        {"runs out inside", 200, 1000, 695, true},  // 500 further, less the last bit, which is too slow to be seen
        {"runs into the end and comes back", 1200, 3000, 1500, true},
        {"an end without give", 1200, 3000, 1500, false},
        {"let go while stretched", -180, 0, 0, true},
        {"thrown back from beyond the end", -100, 6000, 1500, true},
    };
    for (const Case& c : cases) {
        std::map<int, float> soon;  // where it is after a fifth of a second, by frame rate
        for (const int rate : {10, 30, 60, 240}) {
            ScrollView* scroll = Show();
            scroll->elastic = c.elastic;
            scroll->SetContentPosition({0, c.position});
            scroll->SetVelocity({0, c.velocity});
            Run(0.2, rate);
            soon[rate] = scroll->ContentPosition().y;
            EXPECT_NEAR(soon[rate], soon[10], 1) << c.what << " at " << rate;
            Run(5, rate);
            EXPECT_NEAR(scroll->ContentPosition().y, c.rest, 2) << c.what << " at " << rate;
            EXPECT_EQ(scroll->Velocity(), Vec2()) << c.what << " at " << rate;
            scroll->object->Destroy();
        }
    }
}

// A slow phone gets the whole flick within one frame.
TEST_F(ScrollTest, AFlickRunsOnAtAnyFrameRate) {
    constexpr int kMoves = 10, kMovesPerSecond = 120;
    for (const int rate : {10, 30, 60, 120}) {
        ScrollView* scroll = Show();
        pointer.Down(1, {200, 100});
        for (int frame = 1, moves = 0; moves < kMoves; ++frame) {
            scene.BeginFrame(1.0 / rate);
            for (; moves < kMoves && moves * rate < frame * kMovesPerSecond; ++moves) {
                pointer.Move(1, {200, 130 + 20 * static_cast<float>(moves)});
            }
            if (moves == kMoves) pointer.Up(1, {200, 310});
            scene.Step(1.0 / rate);
            scene.EndFrame();
        }
        Run(5, rate);
        EXPECT_GT(scroll->ContentPosition().y, 600) << "at " << rate;
        scroll->object->Destroy();
    }
}

TEST_F(ScrollTest, FollowsTheFingerRunsOnAndStretches) {
    ScrollView* scroll = Show();
    Drag({{200, 100}, {200, 130}, {200, 230}});  // 30 to begin with, then 100 under the finger
    EXPECT_NEAR(scroll->ContentPosition().y, 100, 0.1);
    Run(0.3);
    pointer.Up(1, {200, 233});
    Run(2);
    EXPECT_NEAR(scroll->ContentPosition().y, 103, 0.1) << "put down, though the finger trembles as it leaves";
    Drag({{200, 100}, {200, 130}, {200, 180}, {200, 230}, {200, 280}});
    const float released = scroll->ContentPosition().y;
    pointer.Up(1, {200, 280});
    Run(0.5);
    EXPECT_GT(scroll->ContentPosition().y, released + 100);

    scroll->Stop();
    scroll->SetNormalizedPosition({0, 1});
    Drag({{200, 400}, {200, 370}, {200, -30}});
    const float stretched = scroll->ContentPosition().y;
    EXPECT_LT(stretched, -100);
    EXPECT_GT(stretched, -200) << "an end gives way less than the finger asks";
    Drag({{200, 200}, {200, 230}, {200, 230.5f}});  // caught there, it does not jump
    EXPECT_NEAR(scroll->ContentPosition().y, stretched, 15);
    pointer.Up(1, {200, 230.5f});
    Run(2);
    EXPECT_EQ(scroll->ContentPosition().y, 0);
}

// As an endless strip does it: a row is added above, and the content moved up by its height, in the same frame.
TEST_F(ScrollTest, GrowingAboveWhileDraggedMovesNothingOnTheScreen) {
    ScrollView* scroll = Show();
    scroll->SetContentPosition({0, 600});
    Object* seen = scroll->Content()->Children()[8].get();
    Drag({{200, 100}, {200, 130}, {200, 150}});
    const float before = seen->WorldRect().min.y;
    const Vec2 speed = scroll->Velocity();
    AddRow(*scroll)->MoveToBack();
    scroll->SetContentPosition(scroll->ContentPosition() + Vec2{0, 100});
    EXPECT_NEAR(seen->WorldRect().min.y, before, 0.1);
    pointer.Move(1, {200, 170});
    Run(1 / 60.0);
    EXPECT_NEAR(seen->WorldRect().min.y, before + 20, 0.1);
    EXPECT_NEAR(scroll->Velocity().y, speed.y, 300) << "the row does not count as a movement of the finger";
}

TEST_F(ScrollTest, ADragAcrossTheInnerViewGoesToTheOuterOne) {
    ScrollView* outer = Show();
    Object* row = outer->Content()->Children()[0].get();
    std::vector<std::string> mistakes;
    const auto built =
        Templates::Build("test", "scroll horizontal vertical=no 300x100 at=left\n  row\n    box 900x100\n", mistakes);
    auto* inner = Instantiate(*built, row)->Get<ScrollView>();

    Drag({{200, 450}, {160, 455}, {100, 480}});
    EXPECT_NEAR(inner->ContentPosition().x, -60, 0.1);
    EXPECT_EQ(outer->ContentPosition().y, 0);
    pointer.Up(1, {100, 480});
    Run(3);

    const float rest = inner->ContentPosition().x;
    Drag({{200, 450}, {205, 490}, {150, 550}});
    EXPECT_EQ(inner->ContentPosition().x, rest);
    EXPECT_NEAR(outer->ContentPosition().y, 60, 0.1);
    pointer.Up(1, {150, 550});
    Run(3);

    const float down = outer->ContentPosition().y;
    pointer.Wheel({200, 480}, {0, 50});  // an upright wheel does not turn the inner one either
    Run(1);
    EXPECT_EQ(inner->ContentPosition().x, rest);
    EXPECT_NEAR(outer->ContentPosition().y, down + 50, 0.1);
}

TEST_F(ScrollTest, TheWheelDoesNotMoveWhatIsHeld) {
    ScrollView* scroll = Show();
    Drag({{200, 100}, {200, 130}, {200, 150}});
    Run(0.5);
    const float held = scroll->ContentPosition().y;
    pointer.Wheel({200, 150}, {0, 300});
    pointer.Up(1, {200, 150});
    Run(1);
    EXPECT_NEAR(scroll->ContentPosition().y, held, 0.1);
}

TEST_F(ScrollTest, AxesAndTheWholeViewAreSwitchedAtRunTime) {
    ScrollView* scroll = Show();
    scroll->vertical = false;
    Drag({{200, 100}, {200, 130}, {200, 230}});
    EXPECT_EQ(scroll->ContentPosition().y, 0);
    scroll->vertical = true;
    pointer.Move(1, {200, 240});
    EXPECT_GT(scroll->ContentPosition().y, 0);
    scroll->SetEnabled(false);  // in the middle of a drag
    const float at = scroll->ContentPosition().y;
    pointer.Move(1, {200, 300});
    pointer.Up(1, {200, 300});
    Run(1);
    EXPECT_EQ(scroll->ContentPosition().y, at);
}

TEST_F(ScrollTest, NormalizedPositionsNameTheEnds) {
    ScrollView* scroll = Show();
    EXPECT_EQ(scroll->NormalizedPosition().y, 1);
    scroll->SetNormalizedPosition({0, 0});
    EXPECT_FLOAT_EQ(scroll->Content()->Children().back()->WorldRect().min.y, 0);
    scroll->SetNormalizedPosition({0, 0.25f});
    EXPECT_NEAR(scroll->NormalizedPosition().y, 0.25f, 0.001f);
    while (scroll->Content()->Children().size() > 2) scroll->Content()->Children().back()->Destroy();
    Run(3);  // what fits lies at the top
    EXPECT_FLOAT_EQ(scroll->Content()->WorldRect().max.y, 500);
}

TEST_F(ScrollTest, EndsAreThoseOfWhatIsSeenOfAScaledContent) {
    ScrollView* scroll = Show();
    for (const float scale : {0.5f, 2.f}) {
        scroll->Content()->SetScale(scale);
        scroll->SetNormalizedPosition({0, 0});
        EXPECT_NEAR(scroll->Content()->WorldRect().min.y, 0, 0.01f) << scale;
        scroll->SetVelocity({0, -9000});
        Run(5);
        EXPECT_NEAR(scroll->Content()->WorldRect().max.y, 500, 0.01f) << scale;
    }
}

// A tap on a list that runs only stops it.
TEST_F(ScrollTest, CatchingARunningListPressesNothing) {
    ScrollView* scroll = Show();
    scroll->SetVelocity({0, 2000});
    Run(0.1);
    PointerEvent event{.pressed = scroll->object};
    scroll->OnPotentialDrag(event);
    EXPECT_FALSE(event.pressed);
    EXPECT_EQ(scroll->Velocity(), Vec2());
    event.pressed = scroll->object;
    scroll->OnPotentialDrag(event);
    EXPECT_TRUE(event.pressed);
}

}  // namespace
