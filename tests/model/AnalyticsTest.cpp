// What other companies' services hear of what players do.
#include "analytics/AnalyticsHelper.h"

#include "app/EnvBuildConfig.h"
#include "app/PlayerCache.h"
#include "app/SecureStorage.h"
#include "schema/config_types.h"
#include "schema/model_types.h"
#include "schema/quests.h"
#include "schema/spin.h"
#include "schema/translation.h"
#include "schema/tribe.h"
#include "services/StandIns.h"
#include "social/base/PushNotificationService.h"
#include "tests/model/Session.h"

namespace {

class AnalyticsTest : public SessionTest {
protected:
    AnalyticsTest() {
        context.buildConfig->devMode = false;
        Heard();
    }
    // What the events service was told, without what every event tells of the player.
    std::string Heard() {
        std::string heard;
        for (const std::string& told : events.Told()) {
            heard += (heard.empty() ? "" : "; ") + told.substr(0, told.find(" playerName="));
        }
        events.Forget();
        return heard;
    }
    std::string HeardWhole() {
        const std::string heard = events.Told().empty() ? "" : events.Told().back();
        events.Forget();
        return heard;
    }
    bool Tells(const std::string& property) { return HeardWhole().find(" " + property) != std::string::npos; }

    StandIn& events = dynamic_cast<StandIn&>(*context.outsideServices->eventAnalytics);
    StandIn& attribution = dynamic_cast<StandIn&>(*context.outsideServices->attribution);
    StandIn& revenue = dynamic_cast<StandIn&>(*context.outsideServices->gameAnalytics);
    const AnalyticsHelper& helper = *context.analyticsHelper;
};

TEST_F(AnalyticsTest, EveryEventTellsOfThePlayer) {
    PlayerTO& player = *context.player;
    player.stats->installTime = Now() - 2 * 86'400'000 + 60'000;
    const std::string record = protobuf::ToJson(player);
    helper.SendEvent("a");
    const std::string plain = HeardWhole();
    EXPECT_TRUE(plain.starts_with("Track a playerName= playerId=anna ")) << plain;
    for (const char* told :
         {" social=Guest", " land=5", " spins_balance=2", " coins_balance=0", " days_since_install=1"}) {
        EXPECT_NE(plain.find(told), plain.npos) << told;
    }
    for (const char* absent : {"tester", "first_pay", "tribe_id", "ua_"}) EXPECT_EQ(plain.find(absent), plain.npos);
    EXPECT_EQ(protobuf::ToJson(player), record);

    player.stats->installTime -= 60'000;
    player.coreInfo->isTester = true;
    player.coreInfo->playerTribeInfo.Ensure().tribeId = "t1";
    player.stats->channel = "Organic";
    context.secureStorage->SetAppleId("x");
    context.secureStorage->SetFacebookId("y");
    for (const char* told :
         {"days_since_install=2", "tester=true", "belong_to_tribe_id=t1", "ua_channel=Organic", "social=Facebook"}) {
        helper.SendEvent("b");
        EXPECT_TRUE(Tells(told)) << told;
    }
}

TEST_F(AnalyticsTest, OnlyPlayersAreReported) {
    const struct {
        bool devMode;
        const char* environment;
        bool isTracked, isRevenue;
    } rows[] = {{true, "dev", false, false}, {true, "stage", true, false}, {false, "prod", true, true}};
    for (const auto& row : rows) {
        context.buildConfig->devMode = row.devMode;
        context.buildConfig->envName = row.environment;
        revenue.Forget();
        attribution.Forget();
        helper.LogIAPSuccess({.storeProductId = "gems_1", .usdCents = 499}, {});
        EXPECT_EQ(!Heard().empty(), row.isTracked) << row.environment;
        EXPECT_EQ(!attribution.Told().empty(), row.isTracked) << row.environment;
        EXPECT_EQ(!revenue.Told().empty(), row.isRevenue) << row.environment;
    }
}

TEST_F(AnalyticsTest, CurrenciesAreReportedByKind) {
    const struct {
        const char *rewards, *gained;
    } rows[] = {
        {"Standard 100, Energy 5",
         "Track gain_coins channel=Quest currency=Standard amount=100 detail=q1; "
         "Track gain_energy channel=Quest currency=Energy amount=5 detail=q1"},
        {"Standard 100, Standard 50", "Track gain_coins channel=Quest currency=Standard amount=100 detail=q1"},
        {"CS1_1_1star 1, WildCard_Gold 2, CS1_1_1star 4", "Track gain_cards channel=Quest currency=Cards amount=3"},
        {"Shields 1", "Track gain_shields channel=Quest currency=Shields amount=1"},
        {"Stars 7", ""},
    };
    for (const auto& row : rows) {
        helper.LogGainCurrency("Quest", Amounts(row.rewards), "q1");
        EXPECT_EQ(Heard(), row.gained);
    }
    helper.LogClaimMetaGameReward("Candy", 3, 40, Amounts("Standard 500, Energy 0, XPPotion 2, Standard 1"));
    EXPECT_EQ(Heard(),
              "Track activity_reward metaGameId=Candy reward_no=3 total_symbol_collected=40 Coins=500 "
              "XPPotion=2; Track gain_coins channel=MetaGame currency=Standard amount=500 detail=Candy; "
              "Track gain_energy channel=MetaGame currency=Energy amount=0 detail=Candy");
}

TEST_F(AnalyticsTest, APurchaseIsToldToAllWhoCount) {
    helper.LogIAPSuccess({.storeProductId = "gems_1", .usdCents = 499, .purchaseType = "Shop", .iapType = "Product"},
                         Amounts("Premium 80"));
    EXPECT_EQ(Heard(),
              "Track iap_success type=constant purchaseType=Shop iapType=Product para_1= price_usd=4.99 "
              "store_item_id=gems_1; Track gain_gems channel=Purchase currency=Premium amount=80 detail=");
    EXPECT_EQ(revenue.Told().back(), "ReportPurchase USD 499 product gems_1 Shop");
    EXPECT_EQ(attribution.Told().back(),
              "Report Af_Purchase account_id=anna af_currency=USD af_revenue=4.99 current_level=5 iap_type=Product "
              "package_id=gems_1 pay_success=True purchase_type=Shop ta_account_id=anna ta_distinct_id=" +
                  context.outsideServices->eventAnalytics->DistinctId());
    helper.LogIAPSuccess({.storeProductId = "b", .description = "Big bundle", .usdCents = 100}, {});
    EXPECT_EQ(revenue.Told().back(), "ReportPurchase USD 100 bundle b Shop");
}

TEST_F(AnalyticsTest, ASpinIsNamedByWhatItBrought) {
    const std::vector<SlotSymbolType> strip = {SlotSymbolType::Coin, SlotSymbolType::LargeCoin, SlotSymbolType::Shield};
    const struct {
        const char *reels, *won;  // reels: for each of them the place in `strip` at which it stops
        GameState state;
        const char* result;
    } rows[] = {
        {"001", "Standard 9", GameState::DoubleAttackOne, "attack result_detail=3"},
        {"001", "", GameState::Steal, "steal result_detail=3"},
        {"001", "Energy 2", GameState::DoubleAttackTwo, "none result_detail=0"},
        {"222", "", GameState::Base, "shield result_detail=3"},
        {"220", "", GameState::Base, "none result_detail=0"},
        {"001", "Energy 2, Standard 500", GameState::Base, "energy result_detail=3"},
        {"222", "Standard 5", GameState::Base, "shield result_detail=3"},
        {"001", "Candy 5", GameState::Base, "activity result_detail=3"},
        {"110", "Standard 100", GameState::Base, "large result_detail=2"},
        {"000", "Standard 100", GameState::Base, "coin result_detail=3"},
        {"299", "Standard 100", GameState::Base, "shield result_detail=3"},  // 9 is a symbol that is not on the strip
        {"992", "Standard 0", GameState::Base, "shield result_detail=3"},
        {"999", "Standard 100", GameState::Base, "none result_detail=0"},
    };
    for (const auto& row : rows) {
        RespSpin response;
        for (const char reel : std::string(row.reels)) response.reelPositions.push_back(reel - '0');
        response.currencies = Amounts(row.won);
        response.newGameState = row.state;
        helper.LogSpin(response, 5, false, strip);
        const std::string heard = Heard(), expected = std::string("Track spin result=") + row.result + " ";
        EXPECT_EQ(heard.substr(0, expected.size()), expected) << row.reels << " " << row.won;
    }
}

TEST_F(AnalyticsTest, OtherEvents) {
    context.playerCache->facebookFriendPlayerIDs = {"bob"};
    context.player->stats->installTime = Now() - 125'000;
    QuestTemplate quest;
    quest.questId = "q";
    quest.gameStateAfterClaiming = GameState::Steal;
    const CurrencyList lost = Amounts("Standard 8");
    const struct {
        std::function<void()> log;
        const char* heard;
    } rows[] = {
        {[&] { helper.LogAttackOrRaid({.target = ReportedFight::Revenge, .isAttack = true}, lost); },
         "Track attack_raid result=success coin=8 is_revenge=1 revenge_target=revenge brag=0 is_attack=1"},
        {[&] {
             AnalyticsHelper::LogAttackedOrRaidedStatic(context, {.attackerId = "bob", .timeMs = 7, .lost = &lost});
         },
         "Track interactions result=stolen from=friend time=7 fromPlayerId=bob coin_lost=8"},
        {[&] { AnalyticsHelper::LogAttackedOrRaidedStatic(context, {.attackerId = "eve", .isAttack = true}); },
         "Track interactions result=attacked from=player time=0 fromPlayerId=eve"},
        {[&] { helper.LogCompleteQuest(quest, lost); },
         "Track complete_quest questName=q gameState=Steal coin=8 energy=0 isTutorialQuest=false"},
        {[&] { helper.LogTutorialStep(2, "First Build"); },
         "Track fte step=2 seconds_since_install=1250 action=First Build type=initial"},
        {[&] { helper.LogMysteryBox(GameState::DoubleAttackOne); }, "Track mysterybox_double_attack"},
        {[&] { helper.LogMysteryBox(GameState::Base); }, ""},
        {[&] { helper.LogWatchedRewardVideo("spinsWhenEmptyAdReward", true); },
         "Track rewarded_video name=Free_spin source=spinsWhenEmptyAdReward ad_result=1"},
        {[&] {
             helper.LogTribeWishTreeClaim("t", {3, 9, 4}, {});
         },
         "Track tribe_wish_tree_claim tribeId=t regularRewardLevelList=[3,9,4] regularRewardLevelMax=9 "
         "additionalRewardLevelList=[] additionalRewardLevelMax=0"},
        {[&] { helper.LogAdShowFail("ShowRewardedAd", "broken"); },
         "Track ADShowFail from=ShowRewardedAd detail= error=broken"},
        {[&] { helper.LogUIEvent("open_album", "CS1"); }, "Track open_album value=CS1"},
        {[&] { helper.LogUINavigationBarPress(MainDialogPageType::Shop, MainDialogPageType::Merge, true); },
         "Track navigation_bar_Shop previousPage=Merge changeSuccessful=true"},
    };
    for (const auto& row : rows) {
        row.log();
        EXPECT_EQ(Heard(), row.heard);
    }
}

TEST_F(AnalyticsTest, PlayersAreReachedInTheirLanguage) {
    auto& push = dynamic_cast<StandInPushNotifications&>(*context.outsideServices->pushNotifications);
    const PushNotificationService& service = *context.pushNotificationService;
    const auto audits = [&](const char* subscription) {
        push.subscriptionId = subscription;
        service.Init();
        return ActionsTest::Heard();
    };
    EXPECT_EQ(audits(""), (std::vector<std::string>{}));
    EXPECT_EQ(audits("s1"), (std::vector<std::string>{R"(14 SetOneSignalId {"oneSignalId": "s1"})"}));
    EXPECT_EQ(audits("s1"), (std::vector<std::string>{}));

    push.Forget();
    PlayerInfoTO target;
    service.SendAttackNotification(target);
    EXPECT_TRUE(push.Told().empty()) << "nobody knows where they are";
    target.oneSignalId = "s2";
    target.language = Language::German;
    service.SendStealNotification(target);
    context.player->coreInfo->linkedFacebookId = "f";
    context.player->coreInfo->playerName = "Ann";
    service.SendAttackNotification(target);
    ASSERT_EQ(push.Told().size(), 2u);
    EXPECT_EQ(push.Told()[1], R"(Post {"contents":{"en":"Ann hat dein Land angegriffen. Komm und repariere es."},)"
                              R"("headings":{"en":"Kanonen in der Bucht"},"include_player_ids":["s2"]})");
}

// A login tells who has come, and the first minute of a player or of their account in the social network.
TEST_F(AnalyticsTest, FirstMinutes) {
    const auto reported = [&](int64_t installedMs, int64_t linkedMs) {
        PlayerTO& player = *context.player;
        player.stats->installTime = Now() - installedMs;
        player.coreInfo->linkedFacebookId = linkedMs < 0 ? "" : "f";
        player.coreInfo->timeLinkedFacebook = Now() - linkedMs;
        helper.InitAnalytics();
        return Heard();
    };
    EXPECT_EQ(reported(59'999, -1), "Track first_open");
    EXPECT_EQ(reported(60'000, 60'000), "");
    EXPECT_TRUE(reported(60'000, 59'999).starts_with("Track account_link; Track reward_received type=FB_login "));
    helper.LogSyncSuccessEvent();
    EXPECT_TRUE(Heard().starts_with("LogIn anna; SetUserProperties"));
    helper.LogShowMainDialog();
    EXPECT_EQ(Heard(), "Track show_main_dialog; TrackOnce new_device");
}

}  // namespace
