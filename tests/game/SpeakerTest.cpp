// Who speaks to the player: with a figure and a name, or with a picture alone.
#include "app/Pools.h"
#include "tests/game/OfflineGame.h"
#include "ui/RootUI.h"
#include "ui/widgets/guides/CharacterMessageBubble.h"

using Speakers = OfflineGameTest;

TEST_F(Speakers, TakeTurnsAndTellWhenTheyHaveGone) {
    LogIn();
    GlobalContext& context = run.Context();
    auto* bubble = Instantiate<CharacterMessageBubble>(*context.prefabPool->LoadPrefab("CharacterMessageBubble"),
                                                       &context.rootUI->DialogLayer());
    bubble->InitDependencies(context);
    std::string heard;
    const auto hears = [&](const char* what) { return Unowned([&heard, what] { heard += what; }); };
    bubble->ShowMessage("Morning.", "quest_builder", {.showBackground = true}, hears("the builder"));
    run.Advance(0.5);
    ASSERT_TRUE(run.Find("speakerNameText"));
    EXPECT_EQ(run.TextOf(*run.Find("speakerNameText")), "Bram");
    bubble->ShowMessages({"Land ahead.", "Soon."}, Sprite(), {.showBackground = true}, hears("a parrot"));
    run.Advance(0.4);
    EXPECT_FALSE(run.Find("speakerNameText"));
    bubble->OnClick();
    run.Advance(0.1);
    EXPECT_EQ(run.TextOf(*run.Find("messageText")), "Land ahead.") << "a tap that was meant for something else";
    bubble->OnClick();
    run.Advance(1);
    EXPECT_EQ(run.TextOf(*run.Find("messageText")), "Soon.") << "half a second is enough to look";
    EXPECT_EQ(heard, "");
    bubble->OnClick();
    run.Advance(1);
    EXPECT_EQ(heard, "a parrot") << "who was interrupted is not waited for";
    bubble->object->Destroy();
}
