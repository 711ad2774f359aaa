// One player on a phone and a tablet, in turns.
#include "engine/template/Templates.h"
#include "game/cards/ChestDialog.h"
#include "tests/net/ServedPlay.h"
#include "tutorial/TutorialProgress.h"

namespace {

class TwoDevices : public testing::Test {
protected:
    ~TwoDevices() override { System::SetOnline({}); }

    // Starts the game on that device, and kills the one that was open.
    void TakeUp(const GameFolder& device) {
        const int64_t nowMs = Time::DeviceUtcMs();
        const bool isFirst = !run;
        run.reset();
        System::SetOnline(true);
        run.emplace(AppSettings{.assetsFolder = ASSETS_FOLDER, .dataFolder = device.path, .seed = ++starts});
        run->beforeFrame = [this] { network.Advance(); };
        run->SetOwnClock();
        if (!isFirst) run->SkipTime(static_cast<double>(nowMs - Time::DeviceUtcMs()) / 1000 + 1);
        if (!guest.empty()) run->Context().secureStorage->SetGuestUserId(guest);
    }
    bool IsInGame() { return run->WaitFor("MainDialog", 60) && run->WaitUntilGone("LoginDialog", 60); }
    void Begin() {
        TakeUp(phone);
        ASSERT_TRUE(run->WaitFor("btnGuestLogin", 60));
        run->Advance(1);
        EXPECT_EQ(run->Tap("btnGuestLogin"), "");
        run->Advance(1);
        EXPECT_EQ(run->Tap("guestButton"), "");
        ASSERT_TRUE(IsInGame());
        guest = run->Context().secureStorage->GetGuestUserId();
        PlayerTO& player = OnServer();
        player.coreInfo->landProgress->landNumber = 12;
        player.gameData->completedTutorialStage = 7;
        for (const std::string& flag : TriggeredTutorialStage::AllFlags(run->Context())) {
            player.gameData->completedTutorialFlags.emplace_back(flag);
        }
        PlayerCurrencyService().TopUpCurrency(*player.coreInfo, CurrencyType::Premium, 1000);  // chests cost them
    }
    PlayerTO& OnServer() { return server.Player(server.LastPlayerId()); }
    void Act(const std::string& what) {
        TutorialProgress::CompleteTutorialFlag(*run->Context().player->gameData, what, *run->Context().gameRpcService);
    }
    bool IsTold(const std::string& textKey) {  // within some seconds, whatever else comes first
        for (int i = 0; i < 10; ++i) {
            run->Advance(1.5);
            Object* text = run->Find("questionText");
            if (text && run->TextOf(*text) == Templates::Translate(textKey)) return true;
            run->Tap(text ? "btnConfirm" : "DailyRewardDialog/claimButton");
        }
        return false;
    }
    void LoseLine() {
        network.refuses = true;
        network.BreakAll();
    }

private:
    const ChosenServer setup;

protected:
    GameServer server;
    LocalNetwork network{server};
    const GameFolder phone{"phone"}, tablet{"tablet"};
    std::optional<GameRun> run;
    std::string guest;
    uint64_t starts = 0;
};

// The server's answer was lost with the game that asked.
TEST_F(TwoDevices, OnlyWhatNobodySawIsToldOf) {
    Begin();
    const struct {
        const char* name;
        bool playsOnTablet, hasUnheard, isTold;
    } rows[] = {{"nobody has played since", false, false, true},
                {"what came was seen on the tablet", true, false, false},
                {"so it was, and the phone has yet to tell what was done there", true, true, false}};
    for (const auto& row : rows) {
        SCOPED_TRACE(row.name);
        TakeUp(phone);
        ASSERT_TRUE(IsInGame());
        run->Advance(20);
        if (row.hasUnheard) {
            LoseLine();
            Act(std::string("phone: ") + row.name);
        }
        network.fate = [](const std::string&) { return std::vector<Delivery>(); };
        ChestDialog::Show(run->Context(), {"gold"}, {}, {});
        run->Advance(1);
        network.fate = {};
        network.refuses = false;
        if (row.playsOnTablet) {
            TakeUp(tablet);
            ASSERT_TRUE(IsInGame());
            Act(std::string("tablet: ") + row.name);
            PlayerCurrencyService().TopUpCurrency(*OnServer().coreInfo, CurrencyType::Standard, 7'000'000);
            run->Advance(20);
        }
        TakeUp(phone);
        ASSERT_TRUE(IsInGame());
        EXPECT_EQ(IsTold("UnseenAnswers_Desc"), row.isTold);
    }
}

}  // namespace
