// What the player hears of attacks and raids on the own land: in play, and after having been away.
#include "config/GameConfig.h"
#include "game/combat/FightActions.h"
#include "game/news/NewsPopup.h"
#include "model/PlayerService.h"
#include "net/NotificationRepository.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/friends.h"
#include "schema/land_progress.h"
#include "schema/model_types.h"
#include "schema/profiles.h"
#include "schema/progress.h"
#include "tests/game/OfflineGame.h"
#include "tests/model/Records.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

namespace {

class SufferedFightTest : public OfflineGameTest {
protected:
    void Hear(const std::string& notification) {
        run.Context().notificationRepository->OnReceived(FromJson<ReceivedNotification>(notification));
    }
    size_t News() { return std::as_const(*Player().social).recentEvents.size(); }
};

}  // namespace

TEST_F(SufferedFightTest, EachIsToldOnce) {
    LogIn();
    run.Advance(6);  // somebody may have come with the login
    Player().coreInfo->landProgress->GetOrCreateLandFeatureProgress(0).levelNumber = 2;
    PlayerCurrencyService().GetCurrency(*Player().coreInfo, CurrencyType::Shields)->amount = 3;
    const int64_t now = run.Context().serverTime->NowMs(), coins = Balance(CurrencyType::Standard);
    const size_t news = News();
    const std::string by = R"({"attackerPlayerInfo": {"playerId": "m", "playerName": "Red Moira"}, "time": )" +
                           std::to_string(now + 1) + ", ";
    for (int i = 0; i < 3; ++i) {  // later answers bring them again
        Hear(R"({"notificationId": "a", "notificationType": 2, "attackNotificationTO": )" + by +
             R"("attackInRevenge": true}})");
        Hear(R"({"notificationId": "r", "notificationType": 3, "raidNotificationTO": )" + by +
             R"("lostCurrencies": [{"currencyTemplateId": "Standard", "amount": 100}]}})");
    }
    EXPECT_EQ(News(), news + 2);
    EXPECT_EQ(Balance(CurrencyType::Shields), 2);
    EXPECT_EQ(Balance(CurrencyType::Standard), coins - 100);
    int prompts = 0;
    Ref<Object> shown;  // the next one comes as soon as the last has gone
    for (int step = 0; step < 300 && (prompts < 2 || shown); ++step) {
        run.Advance(0.2);
        Object* const prompt = run.Find("NewsPromptDialog");
        prompts += prompt && prompt != shown.get();
        shown = prompt;
    }
    EXPECT_EQ(prompts, 2);

    // The news open with what is new: first the fights, then the letter that is still unread.
    for (const bool isNew : {true, false}) {
        run.Restart();
        LogIn();
        EXPECT_EQ(run.Tap("openMenuButton"), "");
        run.Advance(1);
        EXPECT_EQ(run.Tap("newsButton"), "");
        ASSERT_TRUE(run.WaitFor("NewsPopup"));
        run.Advance(1);
        EXPECT_EQ(run.Find("NewsPopup/playerNameText") != nullptr, isNew);
    }
}

TEST_F(SufferedFightTest, NobodyComesWhileAPeaceShieldIsUp) {
    LogIn();
    const int64_t now = run.Context().serverTime->NowMs();
    for (const bool isUp : {true, false}) {
        Player().coreInfo->peaceShieldEndTime = isUp ? now + 3'600'000 : now;
        const size_t news = News();
        Server().CreateNotification(SentNotificationType::Attack);
        Server().CreateNotification(SentNotificationType::Raid);
        EXPECT_EQ(News(), news + (isUp ? 0 : 2));
    }
    const auto& news = std::as_const(*Player().social).recentEvents;
    for (size_t i = news.size() - 2; i < news.size(); ++i) {
        EXPECT_TRUE(RevengeActions::CanBeRevenged(news[i], run.Context())) << "who came can be paid back";
    }
}

TEST_F(SufferedFightTest, OnlyAttacksThatCountAreDefended) {
    LogIn();
    run.Advance(6);
    Player().social->recentAttackedTimes.clear();
    Player().coreInfo->landProgress->GetOrCreateLandFeatureProgress(0).levelNumber = 2;
    PlayerCurrencyService().GetCurrency(*Player().coreInfo, CurrencyType::Shields)->amount = 3;
    const int before = PlayerService::GetStatAmount(StatType::Defend, Player());
    for (int i = 0; i < 5; ++i) {  // strangers may only attack so often
        Server().CreateNotification(SentNotificationType::Attack);
        run.Advance(1);
    }
    EXPECT_EQ(Balance(CurrencyType::Shields), 1);
    EXPECT_EQ(PlayerService::GetStatAmount(StatType::Defend, Player()), before + 2);
}

TEST_F(SufferedFightTest, OnlyTheLatestAreNews) {
    LogIn();
    const_cast<GameConfig&>(run.Context().Config()).root->newsMaxSize = 2;
    for (const std::string id : {"1", "2", "3"}) {
        Hear(R"({"notificationId": ")" + id + R"(", "notificationType": 3, "raidNotificationTO": {"time": )" + id +
             R"(, "attackerPlayerInfo": {"playerId": "m", "playerName": "Red Moira"}}})");
    }
    run.Context().rootUI->Open<NewsPopup>(NewsPopup::Options{});
    run.Advance(1);
    EXPECT_TRUE(run.Find("NewsPopup/NewsElement#2"));
    EXPECT_FALSE(run.Find("NewsPopup/NewsElement#3"));
}

TEST_F(SufferedFightTest, PetsOnDutyHoldOffAttacksAndSaveCoins) {
    LogIn();
    PlayerCoreTO& core = *Player().coreInfo;
    constexpr int kFights = 30;
    int heldOff = 0;
    for (int i = 0; i < kFights; ++i) {
        Player().social->recentAttackedTimes.clear();  // or the record would leave out so many in a row
        for (const char* id : {"turtle", "dog"}) {
            PetTO& pet = core.activePets.Ensure(id, &PetTO::petId);
            pet.level = 10;
            pet.mana = 100;
            pet.lastManaSync = run.Context().serverTime->NowMs();
        }
        PlayerCurrencyService().GetCurrency(core, CurrencyType::Standard)->amount = 10'000'000;
        Server().CreateNotification(SentNotificationType::Attack);
        const auto& news = std::as_const(*Player().social).recentEvents;
        heldOff += !news[news.size() - 1].usedSuccessfulPets.empty();
        Server().CreateNotification(SentNotificationType::Raid);
        EXPECT_GE(Balance(CurrencyType::Standard), 10'000'000 - 40'000) << "six tenths of 100,000 are saved";
    }
    EXPECT_NEAR(heldOff, 0.6 * kFights, 10);
}
