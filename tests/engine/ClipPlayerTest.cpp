#include <cmath>

#include "MotionRun.h"
#include "engine/motion/Calm.h"
#include "engine/motion/SpriteAnimation.h"
#include "engine/ui/Widgets.h"

namespace {

class ClipPlayerTest : public MotionRun {
protected:
    ~ClipPlayerTest() override {  // players that are destroyed still tell that they end
        scene.Root().DestroyChildren();
        scene.EndFrame();
    }
    SimpleAnimation* Player(const std::string& settings = {}) {
        auto* player = Show("box 100x100 at=center\n  clips" + settings + R"(
    clip Pop scale=0:2,1:4 ease=linear
    clip Nod loop rotate=0:0,.5:90,1:0 ease=linear
    clip Slide stay length=2 hold=.5,.5 x=0:0,1:100 ease=linear
)")
                           ->Get<SimpleAnimation>();
        player->onAnimationEnd.Add(Unowned([this, player] {
            ++ended;
            EXPECT_FALSE(player->IsPlaying());
        }));
        return player;
    }
    int ended = 0;
};

TEST_F(ClipPlayerTest, AClipEndsOnceAndLeavesTheElementAsItWas) {
    SimpleAnimation* player = Player();
    const Pose& pose = player->object->pose;
    player->GetClip(0)->speed = 2;
    EXPECT_EQ(player->GetClip(0)->SpeedAdjustedLength(), 0.5f);
    player->Play(0);
    EXPECT_EQ(player->CurrentClipName(), "Pop");
    EXPECT_GE(pose.scaleX, 2);
    Steps(2);
    EXPECT_FLOAT_EQ(pose.scaleX, 3);
    Steps(2);
    EXPECT_FLOAT_EQ(pose.scaleX, 4);
    EXPECT_EQ(ended, 0);
    Step(0.125);
    EXPECT_EQ(pose.scaleX, 1);
    EXPECT_EQ(ended, 1);
    player->Stop();  // nothing plays
    EXPECT_EQ(ended, 1);
}

TEST_F(ClipPlayerTest, ItsEndIsToldHoweverItComes) {
    SimpleAnimation* player = Player();
    player->Play("Nod");
    Steps(2);
    player->Play("Nod");  // from its beginning
    EXPECT_EQ(ended, 1);
    Step(0.125);
    EXPECT_EQ(player->GetCurrentClip()->Time(), 0.25f) << "its first pose is one step into it";
    player->Play(-1);
    player->Play(3);
    EXPECT_TRUE(player->IsPlaying());
    player->object->SetActive(false);
    EXPECT_EQ(ended, 2);
    EXPECT_EQ(player->object->pose.rotation, 0);
    player->object->SetActive(true);
    player->Play("Pop");
    player->Play("nothing of that name");
    EXPECT_EQ(ended, 3);
    EXPECT_FALSE(player->IsPlaying());
}

// A listener may start another clip when one ends. If one ended because code plays the next, that next one plays, and
// the listener's clip leaves nothing behind.
TEST_F(ClipPlayerTest, ItsListenersMayPlayOthers) {
    SimpleAnimation* player = Player();
    player->onAnimationEnd.Set(Unowned([player] { player->Play("Nod"); }));
    player->Play("Pop");
    Steps(2);
    player->Play("Slide");
    EXPECT_EQ(player->CurrentClipName(), "Slide");
    EXPECT_EQ(player->object->pose.rotation, 0);
    player->Stop();
    EXPECT_EQ(player->CurrentClipName(), "Nod");

    auto* pictures = Show(R"(image at=center
  flipbook
    clip Turn loop fps=4 sprites=coin,gem
    clip Stand loop fps=4 sprites=star
)")
                         ->Get<SpriteAnimation>();
    pictures->onFrameChanged.Add(Unowned([pictures] {
        if (pictures->IsPlaying("Turn")) pictures->Play("Stand");
    }));
    pictures->Play("Turn");
    Steps(9);
    EXPECT_EQ(pictures->object->Get<Image>()->GetSprite()->name, "star");
    pictures->onFrameChanged.Clear();
    pictures->Stop();
    Steps(4);
    EXPECT_FALSE(pictures->object->Get<Image>()->GetSprite());
}

TEST_F(ClipPlayerTest, AClampedClipHoldsItsEndUntilItIsStopped) {
    SimpleAnimation* player = Player();
    player->Play(2);
    Steps(4);
    EXPECT_EQ(player->object->pose.move.x, 0) << "still at the start";
    Steps(4);
    EXPECT_FLOAT_EQ(player->object->pose.move.x, 50);
    Steps(30);
    EXPECT_FLOAT_EQ(player->object->pose.move.x, 100);
    EXPECT_TRUE(player->IsPlaying());
    player->GetCurrentClip()->SetNormalizedTime(0.5f);
    EXPECT_EQ(player->GetCurrentClip()->Time(), 1);
    player->Stop();
    EXPECT_EQ(player->object->pose.move.x, 0);
}

TEST_F(ClipPlayerTest, StartsByItselfWheneverItBecomesActive) {
    SimpleAnimation* player = Player(" start=Nod startTime=.5");
    EXPECT_EQ(player->GetCurrentClip()->Time(), 0.5f);
    player->object->SetActive(false);
    EXPECT_FALSE(player->IsPlaying());
    player->object->SetActive(true);
    EXPECT_EQ(player->CurrentClipName(), "Nod");
}

TEST_F(ClipPlayerTest, AFlipBookShowsEachPictureInItsTurn) {
    Object* element = Show(R"(image at=center
  flipbook
    clip Turn fps=4 sprites=coin,gem,star
    clip Flash once fps=4 sprites=energy,gem
)");
    auto* player = element->Get<SpriteAnimation>();
    Image* image = element->Get<Image>();
    const auto shown = [&] { return image->GetSprite() ? image->GetSprite()->name : "none"; };
    std::vector<std::string> pictures;
    player->Play("TURN");
    player->PlayQueued("no such clip");
    player->PlayQueued("Flash");
    EXPECT_EQ(player->TotalQueueTime(), 0.75f + 0.5f);
    for (int i = 0; i < 20 && image->IsEnabled(); ++i) {
        pictures.push_back(shown());
        Step(0.125);
    }
    EXPECT_EQ(pictures, (std::vector<std::string>{"coin", "coin", "gem", "gem", "star", "star", "star", "star",
                                                  "energy", "energy", "gem", "gem", "gem", "gem"}));
    EXPECT_FALSE(image->IsEnabled()) << "one that plays once goes at its end";
    player->Play(0);
    EXPECT_TRUE(image->IsEnabled());
    player->Stop();
    EXPECT_EQ(shown(), "none");
}

TEST(SpriteAnimationClipTest, FindsThePictureOfATime) {
    struct Case {
        WrapMode mode;
        float speed, time;
        int picture;
    };
    for (const auto& [mode, speed, time, picture] :
         {Case{WrapMode::ClampForever, 1, 0.35f, 3}, Case{WrapMode::ClampForever, 1, 5, 9},
          Case{WrapMode::ClampForever, 2, 0.35f, 7}, Case{WrapMode::Loop, 1, 1.25f, 2},
          Case{WrapMode::PingPong, 1, 1.25f, 7}, Case{WrapMode::Default, 1, 1.25f, 0},
          Case{WrapMode::Once, 1, 1.25f, 9}}) {
        SpriteAnimationClip clip;
        clip.wrapMode = mode;
        clip.speed = speed;
        clip.frameRate = 10;
        for (int i = 0; i < 10; ++i) {
            auto info = std::make_shared<SpriteInfo>();
            info->name = std::to_string(i);
            clip.sprites.emplace_back(info);
        }
        EXPECT_EQ(clip.GetSpriteAtTime(time)->name, std::to_string(picture)) << time << " " << static_cast<int>(mode);
    }
}

}  // namespace

TEST_F(ClipPlayerTest, ALoopKeepsItsPaceForDays) {
    const Object* coin = Show("box 100x100\n  clips start=Turn\n    clip Turn loop rotate=0:0:360,1:360:360\n");
    for (int i = 0; i < 86'400 / 5; ++i) {
        Calm::Disturb();  // or the loop would rest
        Step(5);
    }
    const float before = coin->pose.rotation;
    Step(0.25);
    EXPECT_NEAR(std::remainder(coin->pose.rotation - before - 90, 360), 0, 0.1);
}

TEST_F(ClipPlayerTest, OnlyLoopsRestWhileNobodyPlays) {
    const Object* flag = Show("box 100x100\n  clips start=Wave\n    clip Wave loop rotate=0:0,1:360 ease=linear\n");
    Steps(11, 1);
    const float atRest = flag->pose.rotation;
    const Object* door = Show("box 100x100\n  clips start=Open\n    clip Open x=0:0,1:100 ease=linear\n");
    Steps(2, 0.25);
    EXPECT_EQ(flag->pose.rotation, atRest);
    EXPECT_GT(door->pose.move.x, 0);
    Calm::Disturb();
    Step(0.25);
    EXPECT_NE(flag->pose.rotation, atRest);
}
