// The whole game plays at random against a server on a bad line: answers are late, lost or come twice, the connection
// breaks and comes back, the server starts again, the game is killed. Once the line is well, both records are equal,
// without a new login.
//
//     ./dev monkey bad-line [SECONDS]    plays longer than the tests do
#include <cstdio>
#include <cstdlib>
#include <random>
#include <sstream>

#include "app/LocalPlayerDataStore.h"
#include "config/Products.h"
#include "devtools/Monkey.h"
#include "devtools/SocialMonkey.h"
#include "engine/device/DeviceFiles.h"
#include "engine/device/Threads.h"
#include "engine/scene/Scene.h"
#include "game/cards/ChestDialog.h"
#include "game/slot/Wheel.h"
#include "net/AskServer.h"
#include "net/NotificationRepository.h"
#include "schema/device_files.h"
#include "schema/friends.h"
#include "schema/profiles.h"
#include "shop/bundles/AvailableBundles.h"
#include "tests/net/ServedPlay.h"

namespace {

int FromEnvironment(const char* name, int otherwise) {
    const char* value = std::getenv(name);
    return value ? std::atoi(value) : otherwise;
}

class BadLine : public testing::TestWithParam<int>, protected ServedPlay {
protected:
    BadLine() : ServedPlay(GetParam()), random(static_cast<uint32_t>(GetParam())) { StartServer(); }

    ~BadLine() override {
        network.server = &server;
        lasting.reset();
        Background::Finish();  // it may still be writing the files that are removed next
        std::filesystem::remove_all(client.folder.path + "-server");
    }

    void Begin(int land) {
        LogInAsSomebodyOnLand(land);
        KnowsAllLessons();
        SeesEvents();
        for (const char* friendId : {"anna", "ben", "carla"}) AddFriend(OnServer(), friendId);
        run.Restart();
        ASSERT_TRUE(IsInGame());
        run.beforeFrame = [this] { Worsen(); };
        isBad = true;
    }
    int Below(int end) { return static_cast<int>(random() % static_cast<uint32_t>(end)); }

    void StartServer() {
        const std::string folder = client.folder.path + "-server";
        network.BreakAll();
        if (lasting) {  // what the monkey was given came without a request, so it is not stored yet
            const std::string id = client.Player().playerId.str();
            DeviceFiles::Write(folder + "/" + id, protobuf::MessageWriter::ToBytes(lasting->Player(id)));
        }
        lasting = std::make_unique<GameServer>(folder);
        network.server = lasting.get();
    }
    void Mend() {
        network.refuses = false;
        network.fate = {};
        network.losesRequest = {};
        lasting->Obey({});
    }
    void Refuse() {  // all but free energy, which the game adds by itself
        ServerOrders orders;
        for (int type = 1; type <= static_cast<int>(GameRequestType::AttachFacebook); ++type) {
            orders.refusals[static_cast<GameRequestType>(type)].Ensure().code = 1;
        }
        orders.refusals.erase(GameRequestType::FreeEnergiesSync);
        lasting->Obey(std::move(orders));
    }
    void Worsen() {
        network.Advance();
        if (!isBad || Routines::Now() < nextChange) return;
        nextChange = Routines::Now() + 2 + Below(15);
        Mend();
        const int what = Below(10);
        Tell(std::to_string(what));
        switch (what) {
            case 0:
            case 1:
                network.fate = [](const std::string& frame) { return std::vector<Delivery>{{frame, 5}}; };
                break;
            case 2:  // late, out of order, twice or not at all
                network.fate = [this](const std::string& frame) {
                    const double delay = Below(80) / 10.0;
                    if (Below(4) == 0) return std::vector<Delivery>();
                    if (Below(4) == 0) return std::vector<Delivery>{{frame, delay}, {frame, delay + 1}};
                    return std::vector<Delivery>{{frame, delay}};
                };
                break;
            case 3:
                network.fate = [](const std::string&) { return std::vector<Delivery>(); };
                break;
            case 4:
                network.refuses = true;
                network.BreakAll();
                break;
            case 5:
                network.losesRequest = [this](const std::string&) { return Below(3) == 0; };
                break;
            case 6:
                network.BreakAll();
                break;
            case 7:
                StartServer();
                break;
            case 8:
                Refuse();
                break;
            default:
                break;
        }
    }
    std::string Check() {
        isBad = false;
        Tell("check");
        if (Below(4) == 0) {
            Tell("kill");
            run.Restart();
            Mend();
            if (!IsInGame()) return "no login after a kill";
        }
        Mend();
        for (int i = 0; i < 20; ++i) {
            if (run.Find("ConfirmationPopup/btnConfirm")) run.Tap("ConfirmationPopup/btnConfirm");
            run.Advance(2);
        }
        std::istringstream differences(Compare());
        isBad = true;
        std::string wrong;
        for (std::string line; std::getline(differences, line);) {
            const bool isToldLater = line.find("/generatorOutputs/") != line.npos ||  // with the next move
                                     line.starts_with("/social/targetPlayer/") ||     // who is chosen: with the attack
                                     line.starts_with("/social/tournamentInfo/");  // with the next gain that is shown
            if (!isToldLater) wrong += line + "\n";
        }
        return wrong;
    }
    void Tell(const std::string& what) {
        if (std::getenv("TELL_LINE")) std::printf("%.1f line %s\n", Routines::Now(), what.c_str());
    }

    const int seconds = FromEnvironment("RECORDS_SECONDS", 90);
    std::unique_ptr<GameServer> lasting;
    std::mt19937 random;
    bool isBad = false;
    double nextChange = 0;
};

TEST_P(BadLine, LeavesEqualRecords) {
    constexpr int kLands[] = {12, 5, 20, 8, 33, 3, 16, 50, 27, 10};
    Begin(kLands[GetParam() % std::size(kLands)]);
    EXPECT_EQ(LetMonkeyPlayOn(run, static_cast<uint64_t>(GetParam()), seconds, [this] { return Check(); }), "");
}
TEST_P(BadLine, LeavesEqualRecordsAmongFriends) {
    Begin(18);
    const SocialServer others{
        .setMood = [](SocialServer::Mood) {},
        .letOthersAct =
            [this](int what) {
                lasting->Tell(client.Player().playerId.str(),
                              [what](OfflineGame& game) { return SomebodyActs(game, what); });
            },
        .give =
            [this](const auto& change) {
                change(client.Player());
                change(OnServer());
            },
        .check = [this] { return Check(); },
    };
    EXPECT_EQ(LetMonkeySocialise(run, static_cast<uint64_t>(GetParam()), seconds, others), "");
}
INSTANTIATE_TEST_SUITE_P(Some, BadLine, testing::Range(1, FromEnvironment("RECORDS_SEEDS", 2) + 1));

// Somebody who only looks on. The game asks for nothing but rankings then, and their answers bring news of others.
struct RestingPlayer : testing::Test, protected ServedPlay {
    RestingPlayer() : ServedPlay(0) {}
};
TEST_F(RestingPlayer, HearsOfOthersSoon) {
    LogInAsSomebodyOnLand(18);
    KnowsAllLessons();
    run.Restart();
    ASSERT_TRUE(IsInGame());
    run.Advance(60);
    const auto gifts = [this] {
        return client.Context().notificationRepository->GetNumNotifications(ReceivedNotificationType::SocialGift);
    };
    for (int i = 0; i < 5; ++i) {
        const int before = gifts();
        server.Tell(server.LastPlayerId(),
                    [](OfflineGame& game) { return GenerateSocialGiftNotification(game, true); });
        double seconds = 0;
        for (; seconds < 30 && gifts() == before; seconds += 0.5) run.Advance(0.5);
        EXPECT_LE(seconds, 12);
        run.Advance(3);
    }
}

TEST_F(RestingPlayer, IsHeardOnALineThatIsAlwaysSlow) {
    LogInAsSomebodyOnLand(18);
    KnowsAllLessons();
    network.fate = [](const std::string& frame) { return std::vector<Delivery>{{frame, 16}}; };
    run.Restart();
    ASSERT_TRUE(IsInGame());
    for (int i = 0; i < 4; ++i) {
        const auto poll = std::make_shared<PollCommand>();
        client.Service().ExecuteCmd(poll);
        run.Advance(35);  // another one may be on its way
        EXPECT_TRUE(poll->IsOver()) << i;
        EXPECT_FALSE(run.Find("ConfirmationPopup"));
    }
}

TEST_F(RestingPlayer, SeesWhatAnAttackAndTheWheelHaveBroughtWhenTheLineIsBack) {
    const auto loseLineAndTap = [this](const std::string& field) {
        network.refuses = true;
        network.BreakAll();
        EXPECT_EQ(run.Tap(field), "");
        run.Advance(40);
        network.refuses = false;
    };
    LogInAsSomebodyOnLand(18);
    KnowsAllLessons();
    OnServer().gameData->gameState = GameState::Attack;
    PlayerCurrencyService().TopUpCurrency(*OnServer().coreInfo, CurrencyType::LuckySpinFreeTicket, 1);
    run.Restart();
    ASSERT_TRUE(IsInGame());
    ASSERT_TRUE(run.WaitFor("AttackDialog/m_Button", 20));
    run.Advance(1);
    loseLineAndTap("AttackDialog/m_Button");
    ASSERT_TRUE(run.WaitFor("AttackDialog/completeAttackButton", 30));
    client.Context().rootUI->Open<Wheel>();
    run.Advance(1);
    loseLineAndTap("Wheel/spinButton");
    EXPECT_TRUE(run.WaitFor("Wheel/collectButton", 30));

    PlayerGameDataTO& gameData = *OnServer().gameData;  // the game has yet to ask whose land is attacked
    gameData.gameState = GameState::Attack;
    gameData.revengePlayerId = OnServer().social->targetPlayer->playerInfo->playerId;
    run.Restart();
    ASSERT_TRUE(run.WaitFor("AttackLoadingDialog", 20));
    network.refuses = true;
    network.BreakAll();
    run.Advance(40);
    network.refuses = false;
    EXPECT_TRUE(run.WaitFor("AttackDialog/m_Button", 30));
}

// While players are away the game asks the server for nothing, or it would take them for back.
TEST_F(RestingPlayer, IsGivenWhatWasKeptWhenTheyPlayOn) {
    LogInAsSomebodyOnLand(18);
    KnowsAllLessons();
    run.Restart();
    ASSERT_TRUE(IsInGame());
    run.Advance(30);
    OnServer()
        .coreInfo->currencies.Ensure(CurrencyId(CurrencyType::Energy), &CurrencyAmount::currencyTemplateId)
        .amount = 300;
    const int64_t energy = AmountOf(*OnServer().coreInfo, CurrencyType::Energy);
    Scene& scene = run.GetApp().GetScene();
    scene.FocusChanged(false);
    scene.PauseChanged(true);
    run.SkipTime(5 * 3600);
    scene.FocusChanged(true);
    scene.PauseChanged(false);
    run.Advance(15);
    ASSERT_EQ(run.Tap("ConfirmationPopup/btnConfirm"), "");
    ASSERT_TRUE(IsInGame());
    EXPECT_GT(AmountOf(*OnServer().coreInfo, CurrencyType::Energy), energy);
}

TEST_F(RestingPlayer, IsShownWhatCameWhileNobodyLooked) {
    LogInAsSomebodyOnLand(3);
    KnowsAllLessons();
    const std::pair<const char*, std::function<void()>> cases[] = {{"killed", [this] { run.Restart(); }},
                                                                   {"locked", [this] {
                                                                        Scene& scene = run.GetApp().GetScene();
                                                                        scene.PauseChanged(true);
                                                                        run.SkipTime(2 * 3600);
                                                                        scene.PauseChanged(false);
                                                                        run.Advance(5);
                                                                    }}};
    for (const auto& [name, leave] : cases) {
        SCOPED_TRACE(name);
        run.Restart();
        ASSERT_TRUE(IsInGame());
        run.Advance(30);
        network.fate = [](const std::string& frame) { return std::vector<Delivery>{{frame, 10}}; };
        ChestDialog::Show(client.Context(), {"gold"}, {}, {});
        run.Advance(1);
        network.fate = {};
        leave();
        ASSERT_TRUE(IsInGame());
        EXPECT_TRUE(run.WaitFor("ConfirmationPopup/btnConfirm", 20));
        run.Advance(1);
        EXPECT_EQ(run.Tap("ConfirmationPopup/btnConfirm"), "");
        EXPECT_TRUE(run.WaitFor("ReceivedCardDialog", 5));
        EXPECT_GT(client.Context().localPlayerDataStore->GetNewCardCount(client.Context().Config().cardSets), 0);
    }
}

// Only the device remembers when an offer ends.
TEST_F(RestingPlayer, HasADayForAnOfferHoweverOftenTheGameIsKilled) {
    LogInAsSomebodyOnLand(18);
    const auto hoursLeftAfter = [this](double hours) {
        run.SkipTime(hours * 3600);
        run.Restart();
        EXPECT_TRUE(IsInGame());
        run.Advance(1);
        const BundleProduct* sack = client.Context().Config().GetBundleById("com.tallowbay.game.Weekend");
        return static_cast<double>(ShopHelper::GetTimeToBundleEndMS(client.Context(), *sack)) / 3'600'000;
    };
    EXPECT_NEAR(hoursLeftAfter(60), 24, 0.1);
    EXPECT_NEAR(hoursLeftAfter(7), 17, 0.1);
}

}  // namespace
