// Energy, shields, colours, bundles and tribes: what the player's record and the server get, and what is refused.
#include "app/LocalisationRepository.h"
#include "game/lands/NextLandActions.h"
#include "model/PlayerCurrencyService.h"
#include "model/WishTree.h"
#include "offline/InventedTribes.h"
#include "schema/board.h"
#include "schema/currency_types.h"
#include "schema/friends.h"
#include "schema/land_progress.h"
#include "schema/notifications.h"
#include "schema/profiles.h"
#include "schema/shop.h"
#include "schema/tribe.h"
#include "schema/tribes.h"
#include "services/StandIns.h"
#include "shop/AdService.h"
#include "social/GiftActions.h"
#include "social/base/FriendsService.h"
#include "tests/model/Session.h"
#include "tribes/TribeNotificationListener.h"
#include "tribes/base/TribeActions.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/GameLogicHandler.h"
#include "ui/main/PeaceShieldStatusUI.h"

namespace {

class GameActionsTest : public SessionTest {
protected:
    void Give(std::string_view amounts) {
        context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, Amounts(amounts));
    }
    void SetLand(int land) { context.player->coreInfo->landProgress->landNumber = land; }
    void StoreTribe(std::string_view json) {
        const auto tribe = FromJson<TribeTO>(json);
        context.player->tribeInfos.Put(tribe->tribeId, tribe);
    }
    TribeTO& Tribe(std::string_view id) { return *context.player->tribeInfos.Find(id); }

    GameLogicHandler& logic = *context.gameLogicHandler;
};

constexpr int64_t kMsInMinute = 60'000;

// One energy every 2 minutes up to 100.
TEST_F(GameActionsTest, EnergyComesBackOverDays) {
    SetLand(1);
    Give("Energy 90");
    int64_t& lastClaimed = context.player->gameData->lastClaimedFreeEnergies;
    lastClaimed = context.serverTime->NowMs();
    const struct {
        int minutes, spent, energy;
    } steps[] = {{1, 0, 90}, {1, 0, 90}, {5, 0, 92}, {1440, 0, 100}, {1440, 100, 100}, {3, 100, 1}, {0, 0, 1}};
    for (const auto& step : steps) {
        SCOPED_TRACE(step.minutes);
        EXPECT_TRUE(context.playerCurrencyService->ConsumeCurrencies(*context.player->coreInfo,
                                                                     Amounts("Energy " + std::to_string(step.spent))));
        context.serverTime->AddDebugMinutes(step.minutes);
        logic.AddFreeEnergy();
        EXPECT_EQ(Balance(CurrencyType::Energy), step.energy);
        EXPECT_NEAR(static_cast<double>(lastClaimed), static_cast<double>(context.serverTime->NowMs()), 1000);
    }
    lastClaimed = context.serverTime->NowMs() + 1000 * kMsInMinute;  // the clock was wrong
    logic.AddFreeEnergy();
    EXPECT_EQ(Balance(CurrencyType::Energy), 1);
    lastClaimed = 0;
    logic.AddFreeEnergy();
    EXPECT_EQ(Balance(CurrencyType::Energy), 100);
    Give("Energy 30");
    context.serverTime->AddDebugMinutes(60);
    logic.AddFreeEnergy();
    EXPECT_EQ(Balance(CurrencyType::Energy), 130) << "more than free energy brings is kept";
    EXPECT_EQ(Balance(CurrencyType::Spins), 2) << "the slot machine is still locked";
}

TEST_F(GameActionsTest, TheMainScreenBringsEnergyAgainAndAgain) {
    Give("Energy 50");
    context.player->gameData->lastClaimedFreeEnergies = context.serverTime->NowMs();
    context.rootUI->ShowMainDialog();
    run.Advance(1);
    for (int i = 1; i <= 3; ++i) {
        context.serverTime->AddDebugMinutes(2);
        run.Advance(1);
        EXPECT_EQ(Balance(CurrencyType::Energy), 50 + i);
    }
}

TEST_F(GameActionsTest, APeaceShieldLengthensTheOneThatIsUp) {
    SetLand(12);
    Give("PeaceShield 2, PeaceShieldSilver 1, Energy 5");
    const auto hoursLeft = [&] {
        const int64_t end = context.player->coreInfo->peaceShieldEndTime;
        return (end - context.serverTime->NowMs() + kMsInMinute / 2) / (60 * kMsInMinute);
    };
    int activated = 0;
    const auto activate = [&](const char* currency) {
        const bool isUp = PeaceShieldStatusUI::Activate(context, currency, Action::Unowned([&] { ++activated; }));
        run.Advance(3.5);  // it is shown
        return isUp;
    };
    EXPECT_TRUE(activate("PeaceShield"));
    EXPECT_EQ(hoursLeft(), 8);
    EXPECT_TRUE(activate("PeaceShieldSilver"));
    EXPECT_EQ(hoursLeft(), 12);
    context.serverTime->AddDebugMinutes(60 * 100);
    EXPECT_TRUE(activate("PeaceShield"));
    EXPECT_EQ(hoursLeft(), 8);
    EXPECT_EQ(activated, 3);
    ASSERT_EQ(server->audits.size(), 3u);
    const std::string& heard = server->audits[0];
    EXPECT_TRUE(heard.starts_with("40 ActivatePeaceShield ") &&
                heard.ends_with(R"("activatedAmount": 1, "currencyTemplateId": "PeaceShield"})"))
        << heard;

    ExpectNoChange("none left", [&] { EXPECT_FALSE(activate("PeaceShield")); });
    ExpectNoChange("no shield", [&] { EXPECT_FALSE(activate("Energy")); });
    Give("PeaceShield 1");
    SetLand(11);
    ExpectNoChange("not unlocked", [&] { EXPECT_FALSE(activate("PeaceShield")); });
    EXPECT_EQ(activated, 3);
}

TEST_F(GameActionsTest, ColoursOfTheBoardAreChosenOnceUnlocked) {
    SetLand(6);
    EXPECT_TRUE(logic.SetMergeGridColors(2));
    EXPECT_EQ(context.player->coreInfo->landGridColorsSetId, 2);
    EXPECT_EQ(server->audits, std::vector<std::string>{R"(79 SaveLandGridColorsSet {"landGridColorsSetId": 2})"});
    for (const int refused : {2, 3, 99}) {  // it is in use, it is for land 11, there is none
        ExpectNoChange("colours", [&] { EXPECT_FALSE(logic.SetMergeGridColors(refused)) << refused; });
    }
}

TEST_F(GameActionsTest, ALinkedAccountBringsItsGiftOnce) {
    NextLandActions::ClaimFacebookConnectionReward(context);
    run.Advance(2);
    EXPECT_EQ(Balance(CurrencyType::Premium), 0) << "there is none";
    context.player->coreInfo->linkedFacebookId = "fb";
    for (int i = 0; i < 2; ++i) NextLandActions::ClaimFacebookConnectionReward(context);
    run.Advance(2);
    EXPECT_EQ(Balance(CurrencyType::Premium), 25);
    EXPECT_TRUE(context.player->stats->fbClaimed);
    EXPECT_TRUE(run.Find("FacebookLoginRewardPopup"));
}

TEST_F(GameActionsTest, ALinkedAccountThatBringsNothingSaysNothing) {
    const_cast<GameConfig&>(context.Config()).root.Ensure().newPlayerConfig.Ensure().rewardForFacebookLogin.clear();
    context.player->coreInfo->linkedFacebookId = "fb";
    NextLandActions::ClaimFacebookConnectionReward(context);
    run.Advance(2);
    EXPECT_TRUE(context.player->stats->fbClaimed);
    EXPECT_FALSE(run.Find("FacebookLoginRewardPopup"));
}

class BundleTest : public GameActionsTest {
protected:
    BundleTest() {
        auto& config = const_cast<GameConfig&>(context.Config());
        protobuf::MergeFromJson(config, R"({"metaGames": [{"@LadderMetaGameTemplate": {
            "id": "steps", "stages": [{"bundleId": "step", "numberInStage": 2}],
            "schedule": {"availableDaysOfWeek": [1, 2, 3, 4, 5, 6, 7]}}}]})");
        context.player->coreInfo->timeStartMetaGames = 1;
        config.inGameBundles.Put("step", bundle);
        config.bundleProductsMatrix.Put("step-1", FromJson<BundleProductMatrix>(R"({"iapIdAndLandOrder": "step-1",
            "currencies": [{"currencyTemplateId": "Energy", "amount": 50}]})"));
        Give("Premium 25");
    }
    bool Buy() {
        return logic.PurchaseInGameCurrencyBundle(
            *bundle, "steps", Action::Unowned([this] { answers.push_back("bought"); }),
            Callback<const char*>::Unowned([this](const char* why) { answers.push_back(why); }));
    }
    const Shared<InGameCurrencyBundleProduct> bundle = FromJson<InGameCurrencyBundleProduct>(
        R"({"id": "step", "cost": [{"currencyTemplateId": "Premium", "amount": 10},
                                   {"currencyTemplateId": "Premium", "amount": 5}]})");
    std::vector<std::string> answers;
};

TEST_F(BundleTest, WhatHappensMeanwhileIsKept) {
    EXPECT_TRUE(Buy());
    EXPECT_FALSE(Buy()) << "a second tap";
    EXPECT_FALSE(context.playerCurrencyService->HasEnoughCurrency(*context.player->coreInfo, Amounts("Premium 11")))
        << "nobody buys something else with the same gems";
    Give("Premium 100, Spins 3");
    EXPECT_EQ(Balance(CurrencyType::Energy), 0);
    run.Advance(2);
    EXPECT_EQ(answers, std::vector<std::string>{"bought"});
    EXPECT_EQ(TextOf(context.player->coreInfo->currencies), "Spins 5, Premium 110, Energy 50");
    EXPECT_TRUE(Buy());
}

TEST_F(BundleTest, ThePlayerHearsOfARefusal) {
    server->trouble.refuses = true;
    ExpectNoChange("refused", [&] {
        EXPECT_TRUE(Buy());
        run.Advance(2);
    });
    EXPECT_EQ(answers, std::vector<std::string>(2, "BuyProduct_ValidationFailureMessagePrefix"));  // asked twice
    Balance(CurrencyType::Premium);
    EXPECT_TRUE(context.playerCurrencyService->ConsumeCurrencies(*context.player->coreInfo, Amounts("Premium 11")));
    ExpectNoChange("too dear", [&] { EXPECT_FALSE(Buy()); });  // each price by itself could be paid
    EXPECT_EQ(answers.size(), 2u);
}

TEST_F(GameActionsTest, TribesAreJoinedAndLeft) {
    std::vector<bool> answers;
    const auto told = Callback<bool>::Unowned([&](bool joined) { answers.push_back(joined); });
    StoreTribe(
        R"({"tribeId": "gulls", "tribeBasicInfo": {"minStarToJoin": 50}, "leaderPlayerInfo": {"playerId": "bram"},
                   "tribeMembers": [{"playerId": "bram"}]})");
    SetLand(10);
    ExpectNoChange("too few stars", [&] { TribeActions::JoinTribe(context, Tribe("gulls"), told); });
    run.Advance(0.5);
    Object* message = run.Find("topMessageDisplayer");
    ASSERT_TRUE(message);
    EXPECT_EQ(run.TextOf(*message), context.localisation->GetTranslation("TribeInfo_StarRequirementNotMet"));
    Give("Stars 50");
    SetLand(9);
    ExpectNoChange("not unlocked", [&] { TribeActions::JoinTribe(context, Tribe("gulls"), told); });
    EXPECT_EQ(std::exchange(answers, {}), std::vector<bool>(4, false)) << "each was asked twice";

    SetLand(10);
    TribeActions::JoinTribe(context, Tribe("gulls"), told);
    run.Advance(2);
    EXPECT_EQ(answers, std::vector<bool>{true});
    EXPECT_EQ(context.player->coreInfo->playerTribeInfo->tribeId, "gulls");
    EXPECT_TRUE(Tribe("gulls").IsPlayerMember("anna"));
    EXPECT_EQ(Tribe("gulls").tribeBasicInfo->memberAmount, 2);
    ExpectNoChange("in a tribe", [&] { TribeActions::JoinTribeAfterInvite(context, "n1", "terns", told); });
    EXPECT_FALSE(answers.back());

    context.player->coreInfo->playerTribeInfo->tribeName = "Gulls";  // servers note it
    EXPECT_TRUE(TribeActions::LeaveTribe(context));
    EXPECT_EQ(context.player->ToPlayerInfoTO()->tribeName, "");
    EXPECT_EQ(server->audits, std::vector<std::string>{R"(57 TribeLeave {"tribeId": "gulls"})"});
    EXPECT_FALSE(Tribe("gulls").IsPlayerMember("anna"));
    ExpectNoChange("in no tribe", [&] { EXPECT_FALSE(TribeActions::LeaveTribe(context)); });
    server->memory.Of<TribesThatWait>().byNotification["n1"] = "terns";
    TribeActions::JoinTribeAfterInvite(context, "n1", "terns", told);
    run.Advance(2);
    EXPECT_TRUE(answers.back());
    EXPECT_GT(Tribe("terns").tribeMembers.size(), 1u);
}

TEST_F(GameActionsTest, ApplicationsAreCountedByTheDay) {
    SetLand(10);
    Give("Stars 50");
    const char* const tribes[] = {"one", "two", "three"};  // three a day
    const auto suggest = [&] {
        for (const char* id : tribes) {
            StoreTribe(std::string(R"({"tribeId": ")") + id +
                       R"(", "tribeBasicInfo": {"tribeVisibilityType": "Approve"}})");
        }
    };
    suggest();
    bool joined = false;
    const auto join = [&](const char* id) {
        server->memory.Of<TribesThatWait>().byNotification["n"] = id;
        TribeActions::JoinTribeAfterSuccessfulApplication(context, "n", id,
                                                          Callback<bool>::Unowned([&](bool is) { joined = is; }));
        run.Advance(2);
        return joined;
    };
    EXPECT_TRUE(join("one"));
    EXPECT_TRUE(TribeActions::LeaveTribe(context));
    suggest();
    for (const char* id : tribes) EXPECT_TRUE(TribeActions::ApplyToJoinTribe(context, Tribe(id)));
    EXPECT_EQ(server->audits.back(), R"(53 TribeApply {"tribeId": "three"})");
    EXPECT_EQ(Tribe("two").tribeApplications.Find("anna")->playerInfo->playerId, "anna");
    ExpectNoChange("applied already", [&] { EXPECT_FALSE(TribeActions::ApplyToJoinTribe(context, Tribe("two"))); });
    StoreTribe(R"({"tribeId": "four", "tribeBasicInfo": {"tribeVisibilityType": "Approve"}})");
    EXPECT_TRUE(TribeActions::ApplyToJoinTribe(context, Tribe("four"))) << "the day's limit is for joining";
    EXPECT_TRUE(join("two")) << "the tribes that were asked may still say yes";
    EXPECT_FALSE(Tribe("two").HasPlayerAppliedToJoinTribe("anna"));
    EXPECT_TRUE(TribeActions::LeaveTribe(context));

    StoreTribe(R"({"tribeId": "open", "tribeBasicInfo": {}})");
    ExpectNoChange("open", [&] { EXPECT_FALSE(TribeActions::ApplyToJoinTribe(context, Tribe("open"))); });
    const auto joinOpen = [&] {
        TribeActions::JoinTribe(context, Tribe("open"), Callback<bool>::Unowned([&](bool is) { joined = is; }));
        run.Advance(2);
        return joined;
    };
    ExpectNoChange("nor can others be joined", [&] { EXPECT_FALSE(joinOpen()); });
    context.serverTime->AddDebugMinutes(1440);
    EXPECT_TRUE(joinOpen());
}

TEST_F(GameActionsTest, WhoMayRemoveWhom) {
    const struct {
        const char *role, *member;
        bool allowed;
    } cases[] = {{"leader", "manager", true},   {"leader", "plain", true},  {"manager", "leader", false},
                 {"manager", "manager", false}, {"manager", "plain", true}, {"plain", "plain", false},
                 {"leader", "stranger", false}};
    context.player->coreInfo->playerTribeInfo.Ensure().tribeId = "gulls";
    for (const auto& [role, member, allowed] : cases) {
        SCOPED_TRACE(std::string(role) + " " + member);
        StoreTribe(R"({"tribeId": "gulls", "leaderPlayerInfo": {"playerId": "leader"}, "tribeMembers": [
            {"playerId": "anna"}, {"playerId": "leader"}, {"playerId": "manager", "isManager": true}, {"playerId": "plain"}]})");
        TribeTO& tribe = Tribe("gulls");
        if (role == std::string_view("leader")) tribe.leaderPlayerInfo->playerId = "anna";
        if (role == std::string_view("manager")) tribe.tribeMembers.Find("anna")->isManager = true;
        const auto stranger = FromJson<TribeMemberTO>(R"({"playerId": "stranger"})");
        const TribeMemberTO* removed = tribe.tribeMembers.Find(member);
        if (!removed) removed = stranger.get();
        if (allowed) {
            EXPECT_TRUE(TribeActions::RemoveMemberFromTribe(context, *removed));
            EXPECT_FALSE(tribe.IsPlayerMember(member));
            EXPECT_EQ(
                server->audits.back(),
                std::string(R"(58 TribeRemoveMember {"tribeId": "gulls", "memberPlayerId": ")") + member + R"("})");
        } else {
            ExpectNoChange("removal", [&] { EXPECT_FALSE(TribeActions::RemoveMemberFromTribe(context, *removed)); });
        }
    }
}

TEST_F(GameActionsTest, AfterAVideoThatWasNotThereOthersAreShown) {
    auto& network = dynamic_cast<StandInAdverts&>(*context.outsideServices->adverts);
    const auto watch = [&](ServiceResult answer) {
        network.answer = answer;
        int paid = 0;
        context.adService->ShowVideoAd(Callback<bool>::Unowned([&paid](bool isDue) { paid += isDue ? 1 : 0; }));
        run.Advance(30);
        return paid;
    };
    for (const int time : {1, 2}) EXPECT_EQ(watch(ServiceResult::Success), 1) << time;
    EXPECT_EQ(watch(ServiceResult::Failed), 0);
    watch(ServiceResult::Failed);
    EXPECT_TRUE(context.adService->HadNoVideo());
    run.Advance(301);
    EXPECT_FALSE(context.adService->HadNoVideo());
    EXPECT_EQ(watch(ServiceResult::Success), 1);

    network.Load(Advert::Interstitial, {});
    run.Advance(1);
    for (const bool isVideo : {true, false}) {  // one that never tells of its end
        network.answer.reset();
        isVideo ? context.adService->ShowVideoAd({}) : context.adService->ShowInterstitial();
        run.Advance(181);
        EXPECT_EQ(watch(ServiceResult::Success), 1) << isVideo;
    }
}

TEST_F(GameActionsTest, CardsThatWereNotHandedOverWaitAndCountForNoDay) {
    const auto claimed = [&] { return GiftActions::Claimed(context, CurrencyType::Cards).done; };
    context.friendsService->CacheNewNotification(SocialGiftNotificationData{
        "g1", FromJson<SocialGiftNotificationTO>(
                  R"({"isCard": true, "gift": [{"currencyTemplateId": "CS1_1_1star", "amount": 1}]})")});
    server->trouble.refuses = true;
    EXPECT_EQ(GiftActions::ClaimCards(context, "g1", {}).size(), 1u);
    EXPECT_EQ(claimed(), 1);
    run.Advance(3);
    EXPECT_EQ(claimed(), 0);
    EXPECT_EQ(context.friendsService->GetSocialGiftNotificationCount(), 1);
}

TEST_F(GameActionsTest, ALeaderHearsOfAllWhoApply) {
    context.player->coreInfo->playerTribeInfo.Ensure().tribeId = "gulls";
    StoreTribe(R"({"tribeId": "gulls", "tribeBasicInfo": {}, "tribeMembers": [{"playerId": "anna"}]})");
    TribeNotificationListener listener(context);
    for (const char* id : {"bram", "carla"}) {
        auto told = FromJson<ReceivedNotification>(R"({"tribeMessageNotificationTO": {
            "tribeId": "gulls", "messageType": "ApplyRequest", "joinedTribeMemberTO": {}}})");
        told->tribeMessageNotificationTO->joinedTribeMemberTO->playerId = id;
        listener.OnNotificationReceived(*told);
    }
    EXPECT_EQ(Tribe("gulls").tribeApplications.size(), 2u);
}

TEST_F(GameActionsTest, OlderNewsOfTheTribeLeaveWhatItsLeaderHasDone) {
    const std::string leader = context.player->playerId.str();
    context.player->coreInfo->playerTribeInfo.Ensure().tribeId = "gulls";
    StoreTribe(R"({"tribeId": "gulls", "leaderPlayerInfo": {"playerId": ")" + leader + R"("}, "tribeBasicInfo":
                   {"tribeSlogan": "new", "minStarToJoin": 50, "memberAmount": 1, "xpLevel": 4}})");
    TribeNotificationListener listener(context);
    const auto hear = [&](const std::string& type) {
        listener.OnNotificationReceived(*FromJson<ReceivedNotification>(
            R"({"tribeMessageNotificationTO": {"tribeId": "gulls", "messageType": ")" + type +
            R"(", "joinedTribeMemberTO": {"playerId": "anna"},
                  "tribeBasicInfo": {"tribeSlogan": "old", "minStarToJoin": 10, "memberAmount": 3, "xpLevel": 3}}})"));
    };
    const TribeBasicInfo& head = *Tribe("gulls").tribeBasicInfo;
    hear("ApplyRequest");
    EXPECT_EQ(head.memberAmount, 1);
    hear("MemberJoin");
    EXPECT_EQ(head.minStarToJoin, 50);
    EXPECT_EQ(head.tribeSlogan, "new");
    EXPECT_EQ(head.memberAmount, 2) << "somebody was removed meanwhile";
    EXPECT_EQ(head.xpLevel, 4);
    hear("InfoUpdate");
    EXPECT_EQ(head.minStarToJoin, 10) << "another officer's choice";
}

TEST_F(GameActionsTest, LateNewsOfAFightLeaveWhatThePlayerHasGainedSinceAndTheTreeOfTheNextTribe) {
    const std::string me = context.player->playerId.str();
    context.player->coreInfo->playerTribeInfo.Ensure().tribeId = "gulls";
    StoreTribe(R"({"tribeId": "gulls", "tribeBasicInfo": {}, "tribeWishTreeTO": {"progressivePoints": 40},
                   "tribeMembers": [{"playerId": ")" +
               me + R"(", "xpToday": 10, "xpWeek": 10, "xpTotal": 25}]})");
    TribeNotificationListener listener(context);
    for (const std::string tree :
         {R"("gulls", "wishTreeProgressivePoints": 42)", R"("the one before", "wishTreeProgressivePoints": 900)"}) {
        listener.OnNotificationReceived(*FromJson<ReceivedNotification>(
            R"({"tribeMessageNotificationTO": {"messageType": "WishTreeProgressUpdate", "tribeId": )" + tree +
            R"(, "joinedTribeMemberTO": {"playerId": ")" + me + R"(", "xpTotal": 15, "wishTreePoints": 2}}})"));
    }
    const TribeMemberTO& own = *Tribe("gulls").tribeMembers.Find(me);
    EXPECT_EQ(own.xpToday, 10);
    EXPECT_EQ(own.wishTreePoints, 2);
    EXPECT_EQ(Tribe("gulls").tribeWishTreeTO->progressivePoints, 42);
}

TEST_F(GameActionsTest, ALeaderLeavesAsTheLastOne) {
    const struct {
        const char *leader, *members;
        bool mayLeave;
    } cases[] = {{"bram", R"({"playerId": "bram"}, {"playerId": "anna"})", true},
                 {"anna", R"({"playerId": "bram"}, {"playerId": "anna"})", false},
                 {"anna", R"({"playerId": "bram"})", false},
                 {"anna", R"({"playerId": "anna"})", true},
                 {"anna", "", true}};
    context.player->coreInfo->playerTribeInfo.Ensure().tribeId = "gulls";
    for (const auto& row : cases) {
        SCOPED_TRACE(std::string(row.leader) + row.members);
        StoreTribe(std::string(R"({"tribeId": "gulls", "leaderPlayerInfo": {"playerId": ")") + row.leader +
                   R"("}, "tribeMembers": [)" + row.members + "]}");
        EXPECT_EQ(TribeActions::CanLeaveTribe(context, Tribe("gulls")), row.mayLeave);
        if (!row.mayLeave) ExpectNoChange("leader", [&] { EXPECT_FALSE(TribeActions::LeaveTribe(context)); });
    }
}

TEST_F(GameActionsTest, TheWishTreeGivesWhatTheTribeReachedWithThePlayer) {
    const auto reward = FromJson<WishTreeReward>(
        R"({"level": 2, "requiredLandLevel": 5, "requiredTribeLevel": 3, "progressivePointsRequired": 300})");
    const struct {
        int land, tribeLevel, points, reached, joined;
        bool met;
    } cases[] = {{5, 3, 300, 1000, 999, true},  {5, 3, 300, 1000, 1000, false}, {5, 3, 300, 0, 5000, true},
                 {4, 3, 300, 1000, 999, false}, {5, 2, 300, 1000, 999, false},  {5, 3, 299, 1000, 999, false}};
    for (const auto& row : cases) {
        SCOPED_TRACE(
            testing::PrintToString(std::vector{row.land, row.tribeLevel, row.points, row.reached, row.joined}));
        auto tribe =
            FromJson<TribeTO>(R"({"tribeWishTreeTO": {"regularRewardInfos": [{"level": 2}]}, "tribeBasicInfo": {}})");
        tribe->tribeBasicInfo->xpLevel = row.tribeLevel;
        tribe->tribeWishTreeTO->progressivePoints = row.points;
        tribe->tribeWishTreeTO->regularRewardInfos.Find(2)->reachedTime = row.reached;
        SetLand(row.land);
        EXPECT_EQ(WishTree::HasMetTribeRewardRequirements(*context.Player().coreInfo, *reward, *tribe, row.joined),
                  row.met);
    }
}

}  // namespace
