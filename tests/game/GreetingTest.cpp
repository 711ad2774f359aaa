#include "app/FlagService.h"
#include "app/GameReloader.h"
#include "engine/core/Milliseconds.h"
#include "engine/ui/Widgets.h"
#include "events/base/EventRun.h"
#include "events/base/MetaGameUI.h"
#include "game/cards/CollectionDialog.h"
#include "game/news/NewsPopup.h"
#include "model/PlayerService.h"
#include "net/AuthTicketService.h"
#include "net/NotificationRepository.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/friends.h"
#include "schema/notifications.h"
#include "schema/profiles.h"
#include "schema/progress.h"
#include "schema/schedule.h"
#include "schema/tournaments.h"
#include "services/OutsideServices.h"
#include "social/base/FriendsService.h"
#include "social/base/PromptNews.h"
#include "tests/game/Fights.h"
#include "tests/game/OfflineGame.h"
#include "tutorial/TutorialSteps.h"
#include "tutorial/TutorialUIDialog.h"
#include "ui/DialogQueue.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/Greetings.h"
#include "ui/rewards/RewardDialog.h"
#include "ui/rewards/ShowRewards.h"

namespace {

struct GreetingTest : OfflineGameTest {
    MainDialog& Main() { return *run.Context().rootUI->GetMainDialog(); }
    void GoToMergePage() {
        Main().SetPage(MainDialogPageType::Merge);
        run.Advance(2);
    }
};

}  // namespace

TEST_F(GreetingTest, WhoeverWasAwayFindsGiftsOnce) {
    run.SetOwnClock();
    LogIn();
    GoToMergePage();
    EXPECT_FALSE(run.Find("CharacterMessageBubble")) << "nobody has been away";
    const int64_t energy = Balance(CurrencyType::Energy);
    Player().coreInfo->nextLoginTime = run.Context().serverTime->NowMs() + DayMS;  // that day's reward is another
    Server().SaveSoon();
    run.Advance(0.1);
    run.SkipTime(3 * 3600);
    run.Restart();
    LogIn();
    EXPECT_GT(Balance(CurrencyType::Energy), energy) << "whether or not the player goes to the board";
    EXPECT_TRUE(run.WaitFor("CharacterMessageBubble")) << "wherever the player begins";
    EXPECT_FALSE(TutorialSteps::MayLessonBegin(run.Context())) << "its words would take the place of these";
    EXPECT_TRUE(run.WaitUntilGone("CharacterMessageBubble")) << "there is nothing to close";
    EXPECT_TRUE(TutorialSteps::MayLessonBegin(run.Context()));
    const int64_t paid = Balance(CurrencyType::Energy);
    run.Restart();
    LogIn();
    GoToMergePage();
    EXPECT_FALSE(run.Find("CharacterMessageBubble"));
    EXPECT_EQ(Balance(CurrencyType::Energy), paid);
}

// What only invites waits for the board.
TEST_F(GreetingTest, WhoIsLoggedInTwiceHearsSoAndAGuestIsInvitedToConnect) {
    LogIn();
    GlobalContext& context = run.Context();
    context.playerService->MarkDuplicateLogin(true);
    context.ticketService->ticket = "a guest's";
    Greetings::GreetPlayer(context);
    ASSERT_TRUE(run.WaitFor("ConfirmationPopup"));
    EXPECT_TRUE(run.TextOf(*run.Find("questionText")).starts_with("Your game is open on another device"));
    run.Advance(1);
    EXPECT_EQ(run.Tap("btnConfirm"), "");
    GoToMergePage();
    EXPECT_TRUE(run.WaitFor("FacebookLoginPopup"));
}

TEST_F(GreetingTest, AFightThatALoginEndsLetsNoPopupsCome) {
    LogIn();
    Player().gameData->gameState = GameState::Attack;
    Server().SaveSoon();
    run.Advance(0.1);
    run.Restart();
    LogIn();  // the fight goes on
    const auto isLeaving = [this] { return run.Context().rootUI->IsDialogOpen("AttackRaidCrateTransition"); };
    for (int i = 0; i < 1000 && !isLeaving(); ++i) PlayFight(run), run.Advance(0.05);
    ASSERT_TRUE(isLeaving());
    run.Context().gameReloader->ReShowLoginPage();
    run.Advance(3);
    EXPECT_FALSE(run.Context().dialogQueue->queueEnabled()) << "the greetings come first";
}

TEST_F(GreetingTest, AnErasedGameLeavesNothingToTheNext) {
    run.Context().flagService->SetFlag(FlagService::Flag::SkipTutorial, true);  // a lesson would come before it
    LogIn();
    const CurrencyList prize = ListOf(CurrencyType::Premium, 50);
    run.Context().rootUI->Open<RewardDialog>(AmountAlone{.currency = prize[0]});  // a result waits until it is over
    auto result = protobuf::Make<ReceivedNotification>();
    result->notificationType = ReceivedNotificationType::TournamentRewards;
    result->tournamentRewardsNotificationTO.Ensure().rewards = prize;
    run.Context().notificationRepository->OnReceived(result);
    const FriendsService& friends = *run.Context().friendsService;
    Server().CreateNotification(SentNotificationType::SocialGift);
    EXPECT_EQ(friends.GetSocialGiftNotificationCount(), 1);
    bool isShown = false;
    run.Context().dialogQueue->SetQueueEnabled(false);
    run.Context().dialogQueue->AddPopupToQueue(Unowned([&](const Action&) { isShown = true; }));
    run.Context().gameReloader->EraseGame();
    run.Advance(1);
    LogIn();
    run.Advance(5);
    EXPECT_EQ(friends.GetSocialGiftNotificationCount(), 0);
    EXPECT_FALSE(isShown);
    EXPECT_FALSE(run.Find("TournamentRewardDialog"));
}

// The login shows the new balances and offers the chests, so nothing is lost.
TEST_F(GreetingTest, WhatIsAboutToOpenEndsWithALogin) {
    run.SetStartsReady(true);
    LogIn();
    GlobalContext& context = run.Context();
    const auto& events = context.Config().metaGames;
    const auto shipped = std::ranges::find_if(
        events, [](const auto& event) { return &event.GetClass() == &FruitLottoTournamentMetaGameTemplate::Info; });
    ASSERT_NE(shipped, events.end());
    Shared<FruitLottoTournamentMetaGameTemplate> lotto =
        dynamic_cast<const FruitLottoTournamentMetaGameTemplate&>(*shipped).Clone();
    lotto->requiredLand = 0;
    lotto->schedule->startTime = "01/01/2000 00:00:00";
    lotto->schedule->endTime = "01/01/2100 00:00:00";
    Player().coreInfo->timeStartMetaGames = 1;
    ProgressOf(context, *lotto);
    for (const MetaGameReward& column : std::as_const(*lotto).columnRewards) {
        context.playerCurrencyService->TopUpCurrency(*Player().coreInfo, column.cost);
    }
    context.rootUI->Say("in its way");
    MetaGameUI::Of(*lotto)->UpdateProgress(context);
    EXPECT_FALSE(Player().coreInfo->metaGameProgress.Find(lotto->id)->roundsProgress.empty()) << "they are paid";
    context.gameReloader->ReLoginGame();
    ASSERT_TRUE(run.WaitFor("MainDialog"));
    EXPECT_FALSE(run.WaitFor("FruitLottoGameBoardDialog", 5));
}

TEST_F(GreetingTest, NobodyHearsOfAProfileThatWasAskedForBeforeTheLogin) {
    LogIn();
    Server().trouble.isSilent = true;
    run.Context().friendsService->ViewPlayerProfile("somebody");
    run.Context().gameReloader->ReLoginGame();
    ASSERT_TRUE(run.WaitFor("MainDialog"));
    EXPECT_FALSE(run.WaitFor("topMessageDisplayer/messageText", 25)) << "that the connection is lost";
}

TEST_F(GreetingTest, NewsComeOneAfterTheOther) {
    LogIn();
    for (const char* name : {"Mia", "Ole"}) {
        EventInfo news;
        news.playerInfo = protobuf::Make<PlayerInfoTO>();
        news.playerInfo->playerName = name;
        PromptNews(run.Context(), news);
    }
    for (const char* name : {"Mia", "Ole"}) {
        run.Advance(1);
        Object* shown = run.Find("NewsPromptDialog/playerNameText");
        ASSERT_TRUE(shown) << name;
        EXPECT_EQ(run.TextOf(*shown), name);
        run.Advance(3);
    }
    EXPECT_TRUE(run.WaitUntilGone("NewsPromptDialog"));
}

// Of messages that were written before the login, the start announces the last.
TEST_F(GreetingTest, OnlyNewMessagesAreAnnouncedWhenTheyCome) {
    LogIn();
    const int64_t loginMs = run.Context().playerService->GetPlayerLoginTime();
    for (const bool isNew : {false, true}) {
        auto written = protobuf::Make<ReceivedNotification>();
        written->notificationId = isNew ? "new" : "old";
        written->notificationType = ReceivedNotificationType::FriendMessage;
        FriendMessageNotificationTO& message = written->friendMessageNotificationTO.Ensure();
        message.messageType = FriendMessageType::SendMessage;
        message.fromInfo.Ensure().playerId = "mia";
        message.time = loginMs + (isNew ? 1 : -HourMS);
        run.Context().notificationRepository->OnReceived(written);
        EXPECT_EQ(run.WaitFor("NewsPromptDialog", 3), isNew);
    }
}

TEST_F(GreetingTest, WhoHasReadAMessageCanTapWhileNewsPassBy) {
    LogIn();
    PromptNews(run.Context(), {});
    ASSERT_TRUE(run.WaitFor("NewsPromptDialog"));
    const auto tell = [this](const Action& whenRead) { run.Context().rootUI->Say("Hello", whenRead); };
    run.Context().dialogQueue->AddPopupToQueue({&run.Context(), tell});
    ASSERT_TRUE(run.WaitFor("ConfirmationPopup"));
    run.Advance(0.5);
    ASSERT_EQ(run.Tap("btnConfirm"), "");
    ASSERT_TRUE(run.WaitUntilGone("ConfirmationPopup"));
    run.Advance(0.1);
    ASSERT_TRUE(run.Find("NewsPromptDialog"));
    EXPECT_EQ(run.Tap("openMenuButton"), "");
}

TEST_F(GreetingTest, NewsWaitWhileALessonSpeaks) {
    LogIn();
    auto* lesson = run.Context().rootUI->Open<TutorialUIDialog>();
    lesson->ShowGuide({});
    PromptNews(run.Context(), {});
    run.Advance(1);
    EXPECT_FALSE(run.Find("NewsPromptDialog"));
    lesson->HideAll();
    EXPECT_TRUE(run.WaitFor("NewsPromptDialog"));
}

TEST_F(GreetingTest, ALongGameIsNotInterruptedAndNoOldNewsFollow) {
    LogIn();
    GoToMergePage();
    auto* album = run.Context().rootUI->Open<CollectionDialog>();
    bool isShown = false;
    run.Context().dialogQueue->AddPopupToQueueForPage(
        {run.Context().rootUI.get(), [&isShown](const Action&) { isShown = true; }}, MainDialogPageType::Merge);
    EventInfo attack;
    attack.eventType = EventType::Attack;
    PromptNews(run.Context(), attack);
    run.Advance(100);
    EXPECT_FALSE(isShown);
    album->Close();
    run.Advance(2);
    EXPECT_TRUE(isShown);
    EXPECT_FALSE(run.Find("NewsPromptDialog"));
}

TEST_F(GreetingTest, NewsThatWereReadInTheListAreNotToldAgain) {
    LogIn();
    EventInfo attack;
    attack.eventType = EventType::Attack;
    for (const bool isRead : {true, false}) {
        if (isRead) run.Context().rootUI->Open<NewsPopup>(NewsPopupTab::All);
        PromptNews(run.Context(), attack);
        run.Advance(1);
        if (isRead) run.PressKey("Escape");
        EXPECT_EQ(run.WaitFor("NewsPromptDialog", 3), !isRead);
    }
}

TEST_F(GreetingTest, RewardsHaveAnEndWithoutAMainScreen) {
    ASSERT_TRUE(run.WaitFor("btnMockLogin"));
    bool seen = false;
    ShowRewards(run.Context(), {.gachaIds = {"gold"}}, {run.Context().rootUI.get(), [&seen] { seen = true; }});
    run.Advance(0.1);
    EXPECT_TRUE(seen);
}

TEST_F(GreetingTest, AnOfferShowsItselfOnceADay) {
    LogIn();
    GoToMergePage();
    EXPECT_FALSE(run.Find("BundlePopup")) << "not in the first minutes";
    Player().gameData->bundles.Find("com.tallowbay.game.Starter")->lastShowUpTime = 1;
    Server().SaveSoon();
    run.Advance(0.1);
    run.Restart();
    LogIn();
    GoToMergePage();
    ASSERT_TRUE(run.WaitFor("BundlePopup"));
    run.Tap("btnBehindPopup@0.5,0.02");
    run.Advance(1);
    EXPECT_TRUE(run.Find("BundlePopup")) << "a tap that was meant for something else does not close it";
    EXPECT_EQ(run.Tap("closeButton"), "");
    run.Restart();
    LogIn();
    GoToMergePage();
    EXPECT_FALSE(run.Find("BundlePopup"));
}

TEST_F(GreetingTest, ALoginPutsRemindersOffAndAddsNone) {
    struct Phone final : LocalNotifications {
        size_t planned = 0;
        void RegisterChannel(const std::string&, const std::string&, const std::string&) override {}
        std::optional<int> Schedule(const LocalNotification&) override { return static_cast<int>(++planned); }
        void CancelAll() override { planned = 0; }
    };
    auto& place = run.Context().outsideServices->localNotifications;
    place = std::make_unique<Phone>();
    const Phone& phone = static_cast<const Phone&>(*place);
    LogIn();
    const size_t planned = phone.planned;
    EXPECT_GT(planned, 0u);
    run.Context().gameReloader->ReShowLoginPage();
    LogIn();
    EXPECT_EQ(phone.planned, planned);
}

TEST_F(GreetingTest, TheMarkBelowThePagesIsThatOfTheOneShown) {
    LogIn();
    for (const std::string button : {"SlotMachine", "Merge"}) {
        EXPECT_EQ(run.Tap(button), "");
        run.Advance(2);
        EXPECT_NEAR(run.Find("selectionIndicatorPositioner")->WorldRect().Center().x,
                    run.Find(button)->WorldRect().Center().x, 2);
        EXPECT_GT(run.Find(button)->WorldRect().Size().x, run.Find("Land")->WorldRect().Size().x);
    }
}
