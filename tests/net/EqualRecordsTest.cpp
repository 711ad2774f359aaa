// What an action does to the player's record is written once, for the game and for the server. Here the whole game
// plays at random against a server, and every half minute both records are compared, whole.
//
//     ./dev monkey served [SECONDS]    plays longer than the tests do
#include <cstdlib>
#include <set>

#include "app/GameReloader.h"
#include "devtools/Monkey.h"
#include "devtools/Pupil.h"
#include "devtools/SocialMonkey.h"
#include "engine/ui/Button.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Widgets.h"
#include "game/news/NewsPopup.h"
#include "model/Effects.h"
#include "model/PlayerService.h"
#include "model/TribeHelper.h"
#include "net/AskServer.h"
#include "schema/friends.h"
#include "schema/tribe_requests.h"
#include "tests/net/ServedPlay.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/widgets/controls/ToggleButton.h"

namespace {

int FromEnvironment(const char* name, int otherwise) {
    const char* value = std::getenv(name);
    return value ? std::atoi(value) : otherwise;
}

class EqualRecords : public testing::TestWithParam<int>, protected ServedPlay {
protected:
    EqualRecords() : ServedPlay(GetParam()) {}
};

TEST_P(EqualRecords, AfterRandomPlay) {
    constexpr int kLands[] = {12, 5, 20, 8, 33, 3, 16, 50, 27, 10};
    LogInAsSomebodyOnLand(kLands[GetParam() % std::size(kLands)]);
    const int seconds = FromEnvironment("RECORDS_SECONDS", 90);
    EXPECT_EQ(LetMonkeyPlayOn(run, static_cast<uint64_t>(GetParam()), seconds, [this] { return Compare(); }), "");
}
INSTANTIATE_TEST_SUITE_P(Some, EqualRecords, testing::Range(1, FromEnvironment("RECORDS_SEEDS", 2) + 1));

// With answers that come late, not at all, or refuse.
class EqualRecordsAmongFriends : public testing::TestWithParam<int>, protected ServedPlay {
protected:
    EqualRecordsAmongFriends() : ServedPlay(GetParam()) {}

    void SetMood(SocialServer::Mood mood) {
        using Mood = SocialServer::Mood;
        network.fate = {};
        server.orders.refusals.clear();
        isAnswerMissing |= mood == Mood::Late || mood == Mood::Silent;
        if (mood == Mood::Late)
            network.fate = [](const std::string& frame) { return std::vector<Delivery>{{frame, 5}}; };
        if (mood == Mood::Silent) network.fate = [](const std::string&) { return std::vector<Delivery>(); };
        if (mood != Mood::Refuses) return;
        const auto refusal = protobuf::Make<RpcError>();
        Shared<RpcError>(refusal)->code = 50001;
        for (const GameRequestType type :
             {GameRequestType::TribeSendChatMessage, GameRequestType::JoinTribe, GameRequestType::CreateTribe,
              GameRequestType::ProcessTribeDonateCardMessage, GameRequestType::ProcessSocialGiftCard,
              GameRequestType::OpenChest, GameRequestType::GetOrSearchTribes, GameRequestType::GetLeaderboard}) {
            server.orders.refusals[type] = refusal;
        }
    }
    SocialServer Server() {
        return {.setMood = [this](SocialServer::Mood mood) { SetMood(mood); },
                .letOthersAct =
                    [this](int what) {
                        server.Tell(server.LastPlayerId(),
                                    [what](OfflineGame& game) { return SomebodyActs(game, what); });
                    },
                .give =
                    [this](const auto& change) {
                        change(client.Player());
                        change(OnServer());
                    },
                .check = [this] { return CheckAll(); }};
    }
    // What was never answered is in the server's record all the same; a new login brings it.
    std::string CheckAll() {
        if (std::exchange(isAnswerMissing, false)) {
            run.Restart();
            if (!IsInGame()) return "no login after a restart";
        }
        std::string difference;
        for (int i = 0; i < 8; ++i) {  // what others have answered meanwhile may be on its way
            client.Context().gameRpcService->ExecuteCmd(std::make_shared<PollCommand>());
            run.Advance(2);
            difference = Compare();
            if (difference.empty()) break;
        }
        return difference;
    }
    bool isAnswerMissing = false;
};

TEST_P(EqualRecordsAmongFriends, AfterGivingTakingAndAsking) {
    LogInAsSomebodyOnLand(18);
    KnowsAllLessons();
    SeesEvents();
    for (const char* friendId : {"anna", "ben", "carla"}) AddFriend(OnServer(), friendId);
    run.Restart();
    ASSERT_TRUE(IsInGame());
    const int seconds = FromEnvironment("RECORDS_SECONDS", 90);
    EXPECT_EQ(LetMonkeySocialise(run, static_cast<uint64_t>(GetParam()), seconds, Server()), "");
}
INSTANTIATE_TEST_SUITE_P(Some, EqualRecordsAmongFriends, testing::Range(1, FromEnvironment("RECORDS_SEEDS", 2) + 1));

struct EqualRecordsOfOldPlayers : testing::Test, protected ServedPlay {
    EqualRecordsOfOldPlayers() : ServedPlay(0) {}
    void OpenChat() {
        client.Context().rootUI->GetMainDialog()->SetPageImmediate(MainDialogPageType::Tribe);
        run.Advance(1);
        run.Find("playerTribeScreen/toggleButtons#2")->Get<ToggleButton>()->Set(true);
        run.Advance(1);
    }
    void Press(const std::string& field) {  // whatever greets the player lies above it
        run.Find(field)->GetInChildren<CustomButton>()->onClick();
        run.Advance(1);
    }
};
// It comes in a crate with the next login, since new boards have it from the start.
TEST_F(EqualRecordsOfOldPlayers, WhoGetANewGenerator) {
    LogInAsSomebodyOnLand(18);
    KnowsAllLessons();
    std::erase_if(OnServer().gameData->mergeItems.elements,
                  [](const auto& item) { return Shared<const MergeItemTO>(item)->groupId == "curios"; });
    PlayerCurrencyService().TopUpCurrency(*OnServer().coreInfo, CurrencyType::Stars, 160);
    run.Restart();
    ASSERT_TRUE(IsInGame());
    MergeItemService& board = *client.Context().mergeItemService;
    const Shared<MergeItemTO> crate = board.AddNextCrateToGridFromHolder();
    ASSERT_TRUE(crate);
    run.Advance(130);  // its lock takes time
    const Shared<MergeItemTO> generator = board.DispenseItem(crate).item;
    ASSERT_TRUE(generator);
    EXPECT_EQ(generator->groupIdAndLevel(), "curios-1");
    run.Advance(1);  // more of its items come
    ASSERT_TRUE(board.DispenseItem(generator).item);
    EXPECT_EQ(Compare(), "");
    run.Restart();
    ASSERT_TRUE(IsInGame());
    EXPECT_TRUE(std::as_const(client.Player()).gameData->crateHolder.empty()) << "it comes once";
}

// What others bring meanwhile goes into the record that the login brings, not into the one before.
TEST_F(EqualRecordsOfOldPlayers, WhoAreHelpedWhileTheyLogInAgain) {
    LogInAsSomebodyOnLand(18);
    server.Tell(server.LastPlayerId(),
                [](OfflineGame& game) { return GenerateTribeHelpNotification(game, TribeChatType::LottoRequest); });
    client.Context().gameRpcService->ExecuteCmd(std::make_shared<PollCommand>());
    run.Advance(0.5);
    network.fate = [](const std::string& frame) { return std::vector<Delivery>{{frame, 5}}; };
    client.Context().gameReloader->ReLoginGame();
    ASSERT_TRUE(IsInGame());
    network.fate = {};
    run.Advance(6);
    EXPECT_EQ(std::as_const(client.Player()).gameData->crateHolder.size(), 1u);
    EXPECT_EQ(Compare(), "");
}

TEST_F(EqualRecordsOfOldPlayers, WhoAreSpokenToWhileALoginIsAskedForAgain) {
    LogInAsSomebodyOnLand(18);
    FoundTribe();
    network.fate = [](const std::string&) { return std::vector<Delivery>(); };
    client.Context().gameRpcService->ExecuteCmd(std::make_shared<SyncCommand>());
    run.Advance(1);
    server.Tell(server.LastPlayerId(), [](OfflineGame& game) { return GenerateTribeChatNotification(game, 0); });
    network.fate = {};
    run.Advance(10);
    const auto said = [](const PlayerTO& player) {
        return player.tribeInfos.Find(player.coreInfo->playerTribeInfo->tribeId)->tribeChatList.size();
    };
    EXPECT_EQ(said(OnServer()), 1u);
    EXPECT_EQ(said(client.Player()), 1u);
}

TEST_F(EqualRecordsOfOldPlayers, WhoLogInAgainBeforeTheAnswerToAWish) {
    LogInAsSomebodyOnLand(18);
    FoundTribe();
    OpenChat();
    Press("askButton");
    Press("SendCardElement#1");
    network.fate = [](const std::string&) { return std::vector<Delivery>(); };
    Press("TribeAskSelectionPopup/confirmButton");
    client.Context().gameReloader->ReLoginGame();
    network.fate = {};
    ASSERT_TRUE(IsInGame());
    run.Advance(30);
    EXPECT_EQ(OnServer().coreInfo->playerTribeInfo->amountCardRequestToday, 1);
    EXPECT_EQ(Compare(), "");
}

// Whether the server has heard it or not, and whatever ends the game before its answer.
TEST_F(EqualRecordsOfOldPlayers, WhoSpeakToTheirTribeJustBeforeTheGameBeginsAnew) {
    LogInAsSomebodyOnLand(18);
    FoundTribe();
    size_t said = 0;
    for (const bool isHeard : {true, false}) {
        for (const bool isKilled : {true, false}) {
            const std::string words = "Line " + std::to_string(++said);
            OpenChat();
            network.fate = [](const std::string&) { return std::vector<Delivery>(); };
            network.refuses = !isHeard;
            if (!isHeard) network.BreakAll();
            run.Find("chatInput")->Get<TextInput>()->SetText(words);
            Press("sendButton");
            const std::string row = "playerTribeScreen/messageText#" + std::to_string(said);
            EXPECT_TRUE(run.Find(row)) << words << " is there at once";
            network.fate = {};
            network.refuses = false;
            isKilled ? run.Restart() : client.Context().gameReloader->ReLoginGame();
            ASSERT_TRUE(IsInGame());
            OpenChat();
            run.Advance(5);
            ASSERT_TRUE(run.Find(row)) << words << " is lost";
            EXPECT_EQ(run.Find(row)->Get<Text>()->GetText(), words);
            EXPECT_FALSE(run.Find("playerTribeScreen/messageText#" + std::to_string(said + 1)))
                << words << " is there twice";
            EXPECT_EQ((*std::as_const(OnServer()).tribeInfos.begin()).tribeChatList.size(), said);
        }
    }
    EXPECT_EQ(Compare(), "");
}

TEST_F(EqualRecordsOfOldPlayers, WhoAreRemovedFromTheirTribe) {
    LogInAsSomebodyOnLand(18);
    FoundTribe();
    server.Tell(server.LastPlayerId(),
                [](OfflineGame& game) { return GenerateTribeNotification(game, TribeMessageType::RemoveMember); });
    EXPECT_EQ(Compare(), "");
    run.Restart();
    ASSERT_TRUE(IsInGame());
    EXPECT_TRUE(std::as_const(client.Player()).coreInfo->playerTribeInfo->tribeId.empty());
}

TEST_F(EqualRecordsOfOldPlayers, WhoReadThatTheyWereRemovedAlsoWhenTheRecordComesWithTheNews) {
    LogInAsSomebodyOnLand(18);
    KnowsAllLessons();
    run.Restart();
    ASSERT_TRUE(IsInGame());
    FoundTribe();
    run.Advance(30);
    for (int i = 0; i < 10; ++i) {  // whatever greets the player
        run.PressKey("Escape");
        run.Advance(1);
    }
    server.Tell(server.LastPlayerId(),
                [](OfflineGame& game) { return GenerateTribeNotification(game, TribeMessageType::RemoveMember); });
    Shared<PlayerTO> copy = OnServer().Clone();
    copy->coreInfo->playerTribeInfo->LeaveTribe();
    server.orders.header.Ensure().player = copy;
    client.Context().gameRpcService->ExecuteCmd(std::make_shared<PollCommand>());
    run.Advance(1);
    server.orders.header = {};
    EXPECT_TRUE(run.WaitFor("NewsPromptDialog"));
}

TEST_F(EqualRecordsOfOldPlayers, WhoseLettersAreOver) {
    LogInAsSomebodyOnLand(18);
    for (PlayerTO* record : {&client.Player(), &OnServer()}) {
        for (MailboxMailInfo& letter : record->social->mailboxMails) letter.expiredTime = 1;
    }
    ASSERT_FALSE(std::as_const(*client.Player().social).mailboxMails.empty());
    client.Context().rootUI->Open<NewsPopup>(NewsPopupTab::Mailbox);
    run.Advance(1);
    EXPECT_EQ(Compare(), "");
}

class EqualRecordsOfNewcomers : public testing::Test, protected ServedPlay {
protected:
    EqualRecordsOfNewcomers() : ServedPlay(0) {
        run.SetStartsReady(false);
        AskPlayerAtOnce();
    }
    // When the connection is lost, the game does not try to mend it silently first.
    void AskPlayerAtOnce() { client.Context().buildConfig->netConfig.maxAutoReconnectingMillsecs = 0; }
    void PlayFirstSession(const std::function<std::string()>& interrupt) {
        const auto interruptAndCompare = [&] {
            const std::string wrong = interrupt();
            return wrong.empty() ? Compare() : wrong;
        };
        EXPECT_EQ(pupil.PlayFirstSession(interruptAndCompare), "");
        EXPECT_EQ(Compare(), "");
        EXPECT_EQ(OnServer().gameData->completedTutorialStage, 7);
        EXPECT_EQ(std::as_const(OnServer()).coreInfo->landProgress->landNumber, 2);
    }
    std::string LoseConnection() {
        network.refuses = true;
        network.BreakAll();
        if (!run.WaitFor("ConfirmationPopup/btnConfirm")) return "nobody tells that the connection is lost";
        network.refuses = false;
        run.Advance(0.5);
        const std::string wrong = run.Tap("ConfirmationPopup/btnConfirm");
        if (!wrong.empty()) return wrong;
        return run.WaitUntilGone("ConfirmationPopup") && run.WaitUntilGone("LoadingDialog") ? "" : "it stays lost";
    }
    Pupil pupil{run};
};

TEST_F(EqualRecordsOfNewcomers, HoweverOftenTheGameIsKilled) {
    PlayFirstSession([this] {
        const std::string wrong = Compare();
        return wrong.empty() ? pupil.KillGame() : wrong;
    });
}
// The message about it lies above the lesson, which then goes on.
TEST_F(EqualRecordsOfNewcomers, HoweverOftenTheConnectionIsLost) {
    PlayFirstSession([this] { return LoseConnection(); });
}

// Lessons of later lands, all at once: each comes to its end.
TEST_F(EqualRecordsOfNewcomers, HoweverOftenTheConnectionIsLostInLaterLessons) {
    ASSERT_TRUE(pupil.LogIn());
    OnServer().coreInfo->landProgress->landNumber = 17;
    OnServer().gameData->completedTutorialStage = 7;
    run.Restart();
    AskPlayerAtOnce();
    ASSERT_TRUE(pupil.LogIn());
    std::set<std::string> done;
    for (int step = 0; step < 100; ++step) {
        const std::string what = pupil.DoNext();
        run.Advance(1);
        if (!done.insert(what).second) continue;
        EXPECT_EQ(LoseConnection(), "") << what;
        EXPECT_EQ(Compare(), "") << what;
    }
    for (const char* flag : {"UnlockTribes", "UnlockPeaceShield", "UnlockPets", "UnlockSlotMachineTutorialFlag",
                             "SlotIntroduction", "InventoryTutorialFlag"}) {
        EXPECT_TRUE(PlayerService::HasCompletedTutorialFlag(*OnServer().gameData, flag)) << flag;
    }
}

TEST_F(EqualRecordsOfNewcomers, WhoTapAnythingButWhatIsAsked) {
    EXPECT_EQ(LetMonkeyBegin(run, 1, 300), "");
    EXPECT_EQ(Compare(), "");
}

}  // namespace
