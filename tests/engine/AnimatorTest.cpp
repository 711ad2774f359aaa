#include "engine/ui/Animator.h"

#include "MotionRun.h"
#include "engine/motion/Character.h"
#include "engine/template/Fields.h"
#include "engine/ui/Widgets.h"

namespace {

class Door : public Component {
    UI_COMPONENT(Door, Component)
public:
    Ref<Animator> animator;
    std::vector<std::string> calls;
    void OnOpened() { calls.push_back("opened"); }
    void OnClosed() { calls.push_back("closed"); }
    void OnTick() { calls.push_back("tick"); }
    void Glow(float part) { calls.push_back("glow " + std::to_string(static_cast<int>(part * 100))); }
    void Hide() {
        if (hides) object->SetActive(false);
        hides = true;  // the first call comes from the clip it starts with, before it has ever opened
    }
    bool hides = false;
    void Vanish() {
        calls.push_back("vanish");
        object->Destroy();
    }
};
UI_TEMPLATE(Door, animator)
UI_CALLS(Door, OnOpened, OnClosed, OnTick, Glow, Hide, Vanish)
UI_TRIGGERS(Door, animator, {"open", {"OnOpened"}}, {"!open", {"OnClosed"}}, {"Knock", {}}, {"Leave", {"Vanish"}})

class Safe : public Component {  // its UI_CALLS was forgotten
    UI_COMPONENT(Safe, Component)
    Ref<Animator> animator;
};
UI_TEMPLATE(Safe, animator)
UI_TRIGGERS(Safe, animator, {"Open", {"OnOpened"}})

using Calls = std::vector<std::string>;

class AnimatorTest : public MotionRun {
protected:
    Door* Open(const std::string& clips) {
        const std::string name = clips.find("leaf ") == clips.npos ? "" : "leaf: ";
        const std::string start = "Door 100x100 at=center\n  animator: animator start=Shut\n";
        door = Show(start + clips + "  " + name + "image 50x100\n")->Get<Door>();
        leaf = door->object->Find("leaf");
        return door;
    }
    Door* door = nullptr;
    Object* leaf = nullptr;
};

constexpr const char* kDoor = R"(    clip Shut on=!open
      leaf rotate=0:0
      call OnClosed
    clip Open on=open from=Shut
      leaf rotate=0:0,1:90 ease=linear
      call OnOpened
    clip Knocked on=Knock loop
      leaf x=0:0,.25:4,.5:0
      call OnTick at=0
    clip Gone on=Leave
      call Vanish
)";

TEST_F(AnimatorTest, AClipGoesOverIntoTheNextOneWhenWhatItLetFlyHasLanded) {
    const Object* shown = Show(R"(Door 100x100 at=center
  animator: animator start=Shut
    clip Shut loop
    clip Knock then=Shut
      splinters active=.1:0,.2:1
  splinters: particles burst=3 life=.5,.8 hidden
)");
    EXPECT_FLOAT_EQ(shown->Get<Door>()->animator->LengthOf("Knock"), 1);
}

TEST_F(AnimatorTest, ATriggerWaitsForTheClipItMayComeFrom) {
    Open(kDoor);
    door->animator->Play("Knocked");
    door->animator->SetBool("open", true);
    Steps(4);
    EXPECT_EQ(door->animator->CurrentClip(), "Knocked");
    door->animator->Play("Shut");
    Step(0.125);
    EXPECT_EQ(door->animator->CurrentClip(), "Open");

    door->animator->SetTrigger("Knock");
    door->animator->ResetTrigger("Knock");
    Step(0.125);
    EXPECT_EQ(door->animator->CurrentClip(), "Open");
}

TEST_F(AnimatorTest, ABoolActsWhenItChanges) {
    Open(kDoor);
    door->animator->SetBool("open", false);  // the start clip shows that already
    Steps(2);
    EXPECT_EQ(door->calls, Calls{"closed"});
    door->animator->SetBool("open", true);
    door->animator->SetBool("open", false);  // taken back before the step
    Steps(2);
    EXPECT_EQ(door->animator->CurrentClip(), "Shut");
}

TEST_F(AnimatorTest, ItsSpeedChangesOnTheWay) {
    Open(kDoor);
    Step(0.125);
    door->calls.clear();
    door->animator->SetSpeed(2);
    door->animator->SetBool("open", true);
    Steps(2);
    EXPECT_FLOAT_EQ(leaf->pose.rotation, 45);
    EXPECT_EQ(door->calls, Calls{});
    door->animator->SetSpeed(0);
    Steps(9);
    EXPECT_FLOAT_EQ(leaf->pose.rotation, 45);
    door->animator->SetSpeed(2);
    Steps(2);
    EXPECT_EQ(door->calls, Calls{"opened"});
    EXPECT_FLOAT_EQ(leaf->pose.rotation, 90) << "it stays at its end";
}

TEST_F(AnimatorTest, ALoopMakesItsCallsOnceARound) {
    Open(kDoor);
    Step(0.125);
    door->calls.clear();
    door->animator->SetTrigger("Knock");
    Steps(8);  // two rounds, and the beginning of the third
    EXPECT_EQ(door->calls, (Calls{"tick", "tick", "tick"}));
}

TEST_F(AnimatorTest, ACallAtTheBeginningComesBeforeTheClipIsSeen) {
    Open(kDoor);
    Step(0.125);
    door->calls.clear();
    door->animator->Play("Knocked");
    Step(0);
    EXPECT_EQ(door->calls, Calls{"tick"});
}

TEST_F(AnimatorTest, WhoWaitsForALoopGetsItsCallAlsoWhileNobodyPlays) {
    Open(R"(    clip Shut on=!open loop
      leaf rotate=0:0,1:5
      call OnClosed
    clip Creaks on=open loop
      leaf rotate=0:0,1:90
      call OnOpened at=.5
)");
    Steps(11, 1);
    door->calls.clear();
    door->animator->SetBool("open", true);
    Steps(6);
    EXPECT_EQ(door->calls, Calls{"opened"});
    const float atRest = leaf->pose.rotation;
    Steps(6);
    EXPECT_EQ(leaf->pose.rotation, atRest);
}

TEST_F(AnimatorTest, CallsAtTheEndComeAlsoWhenAnotherClipFollows) {
    Open(R"(    clip Shut
    clip Open on=open then=Shut length=.5
      call OnOpened
)");
    door->animator->SetBool("open", true);
    Steps(4);  // exactly its length
    EXPECT_EQ(door->calls, Calls{"opened"});
    EXPECT_EQ(door->animator->CurrentClip(), "Shut");
}

TEST_F(AnimatorTest, ClipsOnAPartCallTheScreenThatDrivesThem) {
    door = Show(R"(Door 100x100 at=center
  box
    box
      animator: animator start=Shut
        clip Shut length=1
          call Glow(.25) at=0
          call Glow(1) at=.25
)")
               ->Get<Door>();
    Steps(2);
    EXPECT_EQ(door->calls, (Calls{"glow 25", "glow 100"}));
    std::vector<std::string> mistakes;
    Templates::Build(
        "test", "Door\n  box\n    animator: animator start=Shut\n      clip Shut\n        call Glow(much)\n", mistakes);
    EXPECT_EQ(mistakes, Calls{"test:5:9: 'Glow' does not take 'much' as its argument"});
}

// A trigger without a clip, an element switched off in the middle, and a screen that its own clip destroys.
TEST_F(AnimatorTest, NobodyWaitsForEver) {
    Open("    clip Shut\n    clip Open on=open length=1\n      call OnOpened\n");
    door->animator->SetBool("open", false);
    EXPECT_EQ(door->calls, Calls{});
    Step(0.125);
    EXPECT_EQ(door->calls, Calls{"closed"});

    door->calls.clear();
    door->animator->SetBool("open", true);
    Steps(2);
    door->object->SetActive(false);
    Steps(9);
    door->object->SetActive(true);
    Steps(8);
    EXPECT_EQ(door->calls, Calls{"opened"});

    door->object->SetActive(false);  // with nothing left to call it begins anew
    door->object->SetActive(true);
    EXPECT_EQ(door->animator->CurrentClip(), "Shut");

    const Ref<Door> gone = door;
    door->animator->SetTrigger("Leave");
    Steps(2);
    EXPECT_FALSE(gone);
}

TEST_F(AnimatorTest, OwedCallsComeOnceWhateverBecomesOfTheirClip) {
    struct Case {
        const char* name;
        std::function<void(Animator&)> happens;
        Calls expected;
    };
    const auto hide = [this](bool hidden) { door->object->SetActive(!hidden); };
    const Case cases[] = {
        {"another clip comes",
         [&](Animator& a) { a.SetTrigger("open"), Steps(2), a.SetTrigger("!open"); },
         {"opened", "closed"}},
        {"both at once", [](Animator& a) { a.SetTrigger("open"), a.SetTrigger("!open"); }, {"opened", "closed"}},
        {"the same again", [&](Animator& a) { a.SetTrigger("open"), Steps(2), a.SetTrigger("open"); }, {"opened"}},
        {"code plays another", [&](Animator& a) { a.Play("Open"), Steps(2), a.Play("Shut"); }, {"opened", "closed"}},
        {"stopped", [&](Animator& a) { a.SetTrigger("open"), Steps(2), a.Stop(); }, {"opened"}},
        {"hidden before", [&](Animator& a) { hide(true), a.SetTrigger("!open"); }, {"closed"}},
        {"hidden, then another",
         [&](Animator& a) { a.SetTrigger("open"), Steps(2), hide(true), a.SetTrigger("!open"); },
         {"opened", "closed"}},
        {"played, then shown", [&](Animator& a) { hide(true), a.Play("Open"), hide(false); }, {"opened"}},
    };
    for (const auto& [name, happens, expected] : cases) {
        Open(
            "    clip Shut on=!open length=1\n      call OnClosed\n    clip Open on=open length=1\n      call "
            "OnOpened\n");
        Steps(9);
        door->calls.clear();
        happens(*door->animator);
        Steps(17);
        EXPECT_EQ(door->calls, expected) << name;
        hide(false);
        Steps(17);
        EXPECT_EQ(door->calls, expected) << name << ", then shown";
        door->object->Destroy();
    }
}

TEST_F(AnimatorTest, AnOwedCallThatNobodyKnowsIsAMistakeOfTheTemplate) {
    std::vector<std::string> mistakes;
    Templates::Build("test", "Safe\n", mistakes);
    EXPECT_EQ(mistakes, Calls{"test:1:1: Safe has no UI_CALLS for OnOpened, which 'Open' owes"});
}

// Popups that are kept for the next time are hidden by their own closing clip.
TEST_F(AnimatorTest, AScreenThatItsOwnClipSwitchesOffOpensAgain) {
    Open(R"(    clip Shut on=!open
      self scale=0:0
      call OnClosed
      call Hide
    clip Open on=open
      self scale=0:0,.5:1
      call OnOpened
)");
    Step(0.125);
    door->animator->SetBool("open", true);
    Steps(5);
    door->animator->SetBool("open", false);
    Step(0.125);
    EXPECT_FALSE(door->object->IsActive());
    door->object->SetActive(true);
    door->animator->SetBool("open", true);
    Steps(5);
    EXPECT_EQ(door->object->pose.scale, 1);
}

TEST_F(AnimatorTest, ADisabledOneKeepsItsTriggers) {
    door = Show("Door 9x9 at=center\n  animator: animator disabled\n    clip Open on=open\n      call OnOpened\n")
               ->Get<Door>();
    door->animator->SetTrigger("open");
    Steps(3);
    EXPECT_EQ(door->calls, Calls{});
    door->animator->SetEnabled(true);
    Step(0.125);
    EXPECT_EQ(door->calls, Calls{"opened"});
}

TEST_F(AnimatorTest, LeavesNothingBehindWhenAnotherClipBegins) {
    Open(R"(    clip Shut
    clip Open on=open
      leaf x=0:5 scale=0:2 color=0:#ff0000 grey=0:1 fill=0:.5 width=0:.5 active=0:0 sprite=0:coin
      call OnOpened
)");
    leaf->SetActive(true);
    door->animator->SetBool("open", true);
    Step(0.125);
    EXPECT_FALSE(leaf->IsActive());
    EXPECT_EQ(leaf->pose.tint, (Color{1, 0, 0, 1}));
    EXPECT_EQ(leaf->ShownScale(), (Vec2{2, 2}));
    EXPECT_EQ(leaf->Get<Image>()->GetSprite()->name, "coin");
    door->animator->Play("Shut");
    EXPECT_TRUE(leaf->IsActive());
    EXPECT_FALSE(leaf->Get<Image>()->GetSprite());
    EXPECT_EQ(leaf->Stretch(), (Vec2{1, 1}));
    EXPECT_EQ(leaf->pose.move.x + leaf->pose.scale + leaf->pose.grey + leaf->pose.fill, 2);
}

TEST_F(AnimatorTest, WhatIsSwitchedOnComesAtItsKeyAndStaysUntilTheNext) {
    Open(R"(    clip Shut on=!open
      leaf active=0:0,.5:1,1:0
      call OnClosed
)");
    std::string seen;
    for (int i = 0; i < 9; ++i, Step(0.125)) seen += leaf->IsActive() ? '1' : '0';
    EXPECT_EQ(seen, "000011110");
}

TEST_F(AnimatorTest, ARowThatCollapsesLetsTheOthersMoveUp) {
    Object* list = Show(R"(Door+column 100x300 align=start
  animator: animator
    clip Open on=open
      first height=0:1,.5:0
      call OnOpened
  first: box 100x80
  box 100x80
)");
    list->Get<Door>()->animator->SetBool("open", true);
    const Object& second = *list->Children()[1];
    const float before = second.WorldRect().max.y;
    Steps(4);
    EXPECT_FLOAT_EQ(second.WorldRect().max.y - before, 80 * scene.CanvasScale());
}

TEST_F(AnimatorTest, TargetsThatAreDestroyedDuringAClipAreLeftOut) {
    Open(kDoor);
    door->animator->SetBool("open", true);
    Steps(3);
    leaf->Destroy();
    Steps(9);
    EXPECT_EQ(door->calls.back(), "opened");
}

TEST_F(AnimatorTest, ACharacterPlaysWhatIsQueuedAtTheEndOfARound) {
    auto* cat = Show(R"(Character 100x200 at=center
  animator: animator start=Idle
    clip Idle
      tail rotate=0:0,.5:9
    clip Wave
      tail rotate=0:0,1:9
  tail: box
)")
                    ->Get<Character>();
    EXPECT_EQ(cat->Duration("Wave"), 1);
    EXPECT_EQ(cat->Duration("Dance"), 0);
    EXPECT_EQ(cat->FigureSize(), (Vec2{100, 200}));

    cat->SetAnimation("Wave", false);
    cat->AddAnimation("Idle", true);
    Steps(7);
    EXPECT_EQ(cat->CurrentAnimation(), "Wave");
    Steps(2);
    EXPECT_EQ(cat->CurrentAnimation(), "Idle");
    Steps(20);
    EXPECT_GT(cat->object->Find("tail")->pose.rotation, 0) << "it goes round";
    cat->AddAnimation("Wave", false);
    Steps(6);
    EXPECT_EQ(cat->CurrentAnimation(), "Wave");
}

}  // namespace
