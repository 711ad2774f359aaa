// The screen of the Snow Trail with a server that is slow, refuses or says nothing.
#include "app/GameReloader.h"
#include "config/GameConfigHandler.h"
#include "engine/ui/Button.h"
#include "events/journey/PlatformGameDialog.h"
#include "schema/config.h"
#include "schema/event_games.h"
#include "schema/land_progress.h"
#include "schema/schedule.h"
#include "tests/game/OfflineGame.h"
#include "ui/DialogQueue.h"
#include "ui/RootUI.h"

namespace {

class JourneyTest : public OfflineGameTest {
protected:
    const PlatformMetaGameTemplate& Event() {
        return dynamic_cast<const PlatformMetaGameTemplate&>(*run.Context().Config().GetMetaGameById("Christmas"));
    }
    void ComeBack() {
        LogIn();
        Player().coreInfo->landProgress->landNumber = 12;
        Player().coreInfo->timeStartMetaGames = 1;
        Shared<GameConfig> config = run.Context().Config().Clone();
        auto always = protobuf::Make<Schedule>();
        always->startTime = "01/01/2000 00:00:00";
        always->endTime = "01/01/2100 00:00:00";
        config->metaGames.Find("Christmas")->schedule = always;
        run.Context().gameConfigHandler->Use(config);
    }
    int32_t Position() { return PlatformActions::Position(run.Context(), Event()); }
    int64_t Spins() { return PlatformActions::Spins(run.Context(), Event()); }
};

TEST_F(JourneyTest, ALoginInTheMiddleEndsIt) {
    ComeBack();
    run.Context().playerCurrencyService->TopUpCurrency(*Player().coreInfo, Event().associatedCurrency, 10);
    LaunchPlatformGame(run.Context(), Event(), {});
    ASSERT_TRUE(run.WaitFor("spinWheelButton"));
    run.Advance(1);
    run.Context().gameReloader->ReShowLoginPage();
    run.Advance(3);
    EXPECT_FALSE(run.Find("PlatformGameDialog"));
    EXPECT_FALSE(run.Context().dialogQueue->queueEnabled()) << "the greetings come first";
}

TEST_F(JourneyTest, TheSeaIsStillWhenNobodyIsThere) {
    ComeBack();
    LaunchPlatformGame(run.Context(), Event(), {});
    ASSERT_TRUE(run.WaitFor("PlatformGamePlatform"));
    const auto isMoving = [this] {
        const Vec2 place = run.Find("PlatformGamePlatform")->WorldPosition();
        run.Advance(0.1);
        return run.Find("PlatformGamePlatform")->WorldPosition() != place;
    };
    run.Advance(3);
    EXPECT_TRUE(isMoving());
    run.Advance(40);
    EXPECT_FALSE(isMoving()) << "a picture that stays the same is not drawn again";
}

// What the screen shows is one thing; what the player has at the next login must be right in any case.
TEST_F(JourneyTest, ASpinEndsAndCountsOnceWhateverTheServerDoes) {
    const struct {
        const char* what;
        ServerTrouble trouble;
        bool leaves, counts;
    } cases[] = {{"answered", {}, false, true},
                 {"late", {.responseSeconds = 12}, false, true},
                 {"refused", {.refuses = true}, false, false},
                 {"lost", {.isSilent = true}, false, true},
                 {"closed before the answer", {.responseSeconds = 4}, true, true}};
    ComeBack();
    run.Context().playerCurrencyService->TopUpCurrency(*Player().coreInfo, Event().associatedCurrency, 10);
    for (const auto& [what, trouble, leaves, counts] : cases) {
        SCOPED_TRACE(what);
        const int32_t position = Position();
        const int64_t spins = Spins();
        LaunchPlatformGame(run.Context(), Event(), {});
        ASSERT_TRUE(run.WaitFor("spinWheelButton"));
        run.Advance(1);
        Server().trouble = trouble;
        ASSERT_EQ(run.Tap("spinWheelButton"), "");
        if (leaves) {
            run.Advance(.3);
            ASSERT_EQ(run.Tap("PlatformGameDialog/closeButton"), "");
            EXPECT_TRUE(run.WaitUntilGone("PlatformGameDialog"));
        }
        run.Advance(32);
        if (run.Find("RewardDialog/confirmButton")) {  // a gift on the way
            EXPECT_EQ(run.Tap("RewardDialog/confirmButton"), "");
            run.Advance(10);
        }
        if (!leaves) {
            EXPECT_TRUE(run.Find("spinWheelButton")->Get<CustomButton>()->IsInteractable());
        }
        run.Restart();
        ComeBack();
        EXPECT_EQ(Position() > position, counts);
        EXPECT_EQ(Spins(), spins - (counts ? 1 : 0));
    }
}

}  // namespace
