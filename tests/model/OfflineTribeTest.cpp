#include "model/Days.h"
#include "model/Effects.h"
#include "model/PlayerCurrencyService.h"
#include "offline/Audits.h"
#include "offline/InventedTribes.h"
#include "offline/Replies.h"
#include "offline/Tournaments.h"
#include "offline/TribeDays.h"
#include "offline/Unanswered.h"
#include "schema/friends.h"
#include "schema/model_types.h"
#include "schema/progress.h"
#include "schema/tribe_audits.h"
#include "schema/tribe_requests.h"
#include "schema/tribes.h"
#include "tests/model/OfflineAnswers.h"

namespace {

constexpr int64_t kDay = 86'400'000;

struct OfflineTribeTest : OfflineAnswers {
    OfflineTribeTest()
        : OfflineAnswers(
              R"({"root": {"starRewards": {"amountOfStarsGainedOnMoveLand": 1000}, "tribeServerConfig": {"suggestionSize": 10},
                "tribeConfig": {"maxMemberCapacity": 30, "minStarToJoinOptions": [0, 100, 2000],
                  "tribeChatConfig": {"textMessageLifetimeHours": 168, "cardRequestMessageLifetimeHours": 24, "maxRarityCanRequest": "Rare"},
                  "tribeWishTreeConfig": {"lengthInDays": 7, "progressivePointsRewardForBlockedAttack": 1,
                    "progressivePointsRewardForNewGameState": [{"gameState": "Attack", "progressivePointsReward": 2}, {"gameState": "DoubleAttackOne", "progressivePointsReward": 4}],
                    "regularRewards": [{"level": 1, "progressivePointsRequired": 100}]}}},
                "lands": [{"id": "1", "order": 1}, {"id": "2", "order": 2}], "tribeIcons": [{"name": "owl"}],
                "cardSets": [{"cardSetId": "open", "unlockLevel": 3, "currencyTemplateIds": ["Ferry"]},
                  {"cardSetId": "later", "unlockLevel": 30, "currencyTemplateIds": ["Castle"]}],
                "currencies": [{"id": "Ferry", "currencyType": "Cards"}, {"id": "Castle", "currencyType": "Cards"}]})",
              R"({"playerId": "me", "coreInfo": {"landProgress": {"landNumber": 12}, "currencies": [{"currencyTemplateId": "Stars", "amount": 500}]},
                "gameData": {}, "social": {}})") {}

    OfflineGame At(int64_t nowMs) { return {*config, *player, memory, nowMs, isClientsRecord}; }
    void Join(const char* id) {
        ReqJoinTribe request;
        request.tribeId = id;
        request.joinTribeType = JoinTribeType::RecruitedAndJoin;
        request.notificationId = "invitation";
        memory.Of<TribesThatWait>().byNotification["invitation"] = id;
        Ask<RespJoinTribe>(GameRequestType::JoinTribe, request);
    }
    TribeTO& Tribe() { return *player->tribeInfos.Find(player->coreInfo->playerTribeInfo->tribeId); }
    void LogInAfter(double days) {
        OfflineGame game = At(kNowMs + static_cast<int64_t>(days * kDay));
        BringTribeUpToDate(game);
    }
    // The player has a new tribe of their own, and is its only member.
    void Found() {
        Shared<TribeTO> tribe = FromJson<TribeTO>(
            R"({"tribeId": "own", "tribeBasicInfo": {"tribeId": "own"}, "leaderPlayerInfo": {"playerId": "me"},
              "tribeMembers": [{"playerId": "me", "playerInfo": {"playerId": "me"}}], "tribeWishTreeTO": {"progressivePoints": 50}})");
        tribe->tribeMembers.Find("me")->joinTime = tribe->tribeWishTreeTO->startTime = kNowMs;
        player->tribeInfos.Put("own", tribe);
        player->coreInfo->playerTribeInfo.Ensure().tribeId = "own";
    }
};

}  // namespace

TEST_F(OfflineTribeTest, AfterAWeekEachTribeHasTalkedAndHasAGift) {
    for (int number = 0; number < Sailors::Tribes; number += 7) {
        player->coreInfo->playerTribeInfo.Ensure().tribeId = {};
        Join(("tribe-" + std::to_string(number)).c_str());
        std::set<std::string> heard;
        for (const TribeChatTO& chat : Tribe().tribeChatList) heard.insert(chat.tribeChatId.str());
        const Shared<TribeTO> before = Tribe().Clone();
        LogInAfter(7);
        for (const TribeMemberTO& member : before->tribeMembers) {
            const TribeMemberTO* now = Tribe().tribeMembers.Find(member.playerId);
            EXPECT_NEAR(now ? now->joinTime : member.joinTime, member.joinTime, 1000) << member.playerId.str();
        }
        int news = 0, requests = 0;
        for (const TribeChatTO& chat : Tribe().tribeChatList) {
            news += !heard.contains(chat.tribeChatId.str());
            if (chat.tribeChatType != TribeChatType::CardRequest || chat.expirationTime <= kNowMs + 7 * kDay) continue;
            ++requests;
            EXPECT_EQ(chat.requestedCurrency->currencyTemplateId, "Ferry") << "the player knows no other";
        }
        EXPECT_GE(news, 8) << number;
        EXPECT_GE(requests, 2) << number;
        const TribeWishTreeRewardInfo* first = Tribe().tribeWishTreeTO->regularRewardInfos.Find(1);
        ASSERT_TRUE(first) << number;
        EXPECT_GT(first->reachedTime, Tribe().tribeMembers.Find("me")->joinTime) << number;
    }
}

TEST_F(OfflineTribeTest, WhatThePlayerHasDoneForTheTreeStaysUntilTheNextTree) {
    Join("tribe-1");
    const int64_t before = Tribe().tribeWishTreeTO->progressivePoints;
    OfflineGame game = At(kNowMs);
    WaterWishTree(game, GameState::Attack, false, 5);
    WaterWishTree(game, GameState::Attack, true, 1);
    WaterWishTree(game, GameState::DoubleAttackOne, false, 1);  // one of two shots
    EXPECT_EQ(Tribe().tribeWishTreeTO->progressivePoints, before + 13);
    EXPECT_EQ(TakeDueNotifications(game).size(), 3u);
    LogInAfter(0);
    EXPECT_EQ(Tribe().tribeWishTreeTO->progressivePoints, before + 13);
    EXPECT_EQ(Tribe().tribeMembers.Find("me")->wishTreePoints, 13);
    LogInAfter(7);
    EXPECT_EQ(Tribe().tribeMembers.Find("me")->wishTreePoints, 0);
}

TEST_F(OfflineTribeTest, TheNextLoginPaysWhatTheLastWishTreeStillHeld) {
    config->root->tribeConfig->tribeWishTreeConfig->regularRewards.Clear();
    protobuf::MergeFromJson(
        *config, R"({"rewardMatrix": [{"rewardIdAndLandOrder": "gems", "currencyTemplateId": "Premium", "amount": 5}],
        "root": {"tribeConfig": {"tribeWishTreeConfig": {
          "regularRewards": [{"level": 1, "rewardKeys": ["gems"]}, {"level": 2, "progressivePointsRequired": 1000000}],
          "additionalRewards": [{"level": 1, "progressivePointsRequired": 100, "rewardKeys": ["gems"], "chestIds": ["gold"]},
            {"level": 2, "progressivePointsRequired": 1000000, "rewardKeys": ["gems"]}]}}}})");
    const auto paidAfter = [this](double days) {
        LogInAfter(days);
        OfflineGame game = At(kNowMs + static_cast<int64_t>(days * kDay));
        BeginDayWhenDue(game.Record());
        return TextOf(TakeGiftsOfLastWishTree(game));
    };
    Join("tribe-1");
    paidAfter(7);                                  // the first whole tree
    Tribe().tribeWishTreeTO->startTime += 30'000;  // a tree that begins while the game runs is a little late
    EXPECT_EQ(paidAfter(14), "Premium 10");
    EXPECT_EQ(paidAfter(14), "");
    EXPECT_EQ(player->gameData->rewardChests.Find("gold")->numberOfFreeOpenings, 1);

    isClientsRecord = false;  // a server hears late that something was claimed
    OfflineGame game = At(kNowMs + 21 * kDay);
    const int64_t lastMoment = EndOfWishTree(Tribe(), *config) - 1;
    NoteWhenWishTreeIsOver(game);
    BeginDayWhenDue(game.Record());
    TribeClaimWishTreeRewardAudit claim;
    claim.time = lastMoment;
    claim.additionalRewardLevels = {1};
    TakeAudit(GameAuditChangeType::TribeClaimWishTreeReward, claim, game);
    EXPECT_EQ(paidAfter(21), "Premium 5");
    EXPECT_EQ(player->gameData->rewardChests.Find("gold")->numberOfFreeOpenings, 1);
}

TEST_F(OfflineTribeTest, EachSeasonOfTheTournamentBeginsWithNothingAndPaysTheBest) {
    protobuf::MergeFromJson(
        *config, R"({"rewardMatrix": [{"rewardIdAndLandOrder": "gems", "currencyTemplateId": "Premium", "amount": 50}],
        "root": {"tribeConfig": {"tribeTournamentConfig": {"tournamentId": "regatta", "enable": true, "seasonLengthInDays": 3,
          "daysBetweenSeasons": 1, "tournamentRewards": [{"minPosition": 1, "rewardKeys": ["gems"]}, {"minPosition": 100000}]}}}})");
    TribeTournamentConfig& seasons = *config->root->tribeConfig->tribeTournamentConfig;
    seasons.startTime = kNowMs - kDay;
    Join("tribe-1");
    const auto pointsAfter = [this](double days) {
        BeginDayWhenDue(At(kNowMs + static_cast<int64_t>(days * kDay)).Record());
        return Tribe().tribeBasicInfo->xpTournament;
    };
    Tribe().tribeBasicInfo->xpTournament = 1'000'000;
    OfflineGame game = At(kNowMs);
    NoteTournaments(game);
    EXPECT_EQ(pointsAfter(1.9), 1'000'000);
    OfflineGame inThePause = At(kNowMs + 5 * kDay / 2);
    const auto results = TakeDueNotifications(inThePause);
    ASSERT_EQ(results.size(), 1u);
    const TournamentRewardsNotificationTO& result = *results[0]->tournamentRewardsNotificationTO;
    EXPECT_EQ(result.metaGameId, "regatta");
    EXPECT_EQ(result.position, 1);
    EXPECT_EQ(TextOf(result.rewards), "Premium 50");
    EXPECT_EQ(pointsAfter(3), 0);

    Tribe().tribeBasicInfo->xpTournament = 1;  // when the player leaves for the rest of the season
    OfflineGame next = At(kNowMs + 3 * kDay + 1000);
    NoteTournaments(next);
    OfflineGame later = At(kNowMs + 13 * kDay / 2);
    const auto second = TakeDueNotifications(later);
    ASSERT_EQ(second.size(), 1u);
    const InventedTribes atItsEnd(*config, kNowMs + 6 * kDay - 1);
    int better = 0;
    for (int number = 0; number < Sailors::Tribes; ++number) {
        better += atItsEnd.Head(number)->xpTournament > atItsEnd.Head(1)->xpTournament;
    }
    EXPECT_EQ(second[0]->tournamentRewardsNotificationTO->position, better + 1);

    LogInAfter(6.2);  // what is done in the pause counts for no season
    EXPECT_EQ(pointsAfter(7.1), 0);
    LogInAfter(7.1);
    const InventedTribes inTheNext(*config, kNowMs + static_cast<int64_t>(7.1 * kDay));
    EXPECT_EQ(Tribe().tribeBasicInfo->xpTournament, inTheNext.Head(1)->xpTournament);
}

TEST_F(OfflineTribeTest, ThePlayersPointsOfTodayAndThisWeekBeginAnew) {
    Join("tribe-1");
    LogInAfter(0);
    const auto pointsAfter = [this](double days) {
        LogInAfter(days);
        const TribeMemberTO& own = *Tribe().tribeMembers.Find("me");
        return std::to_string(own.xpToday) + " " + std::to_string(own.xpWeek) + " " + std::to_string(own.xpTotal);
    };
    const auto gain = [this] {
        TribeMemberTO& own = *Tribe().tribeMembers.Find("me");
        for (auto* points : {&own.xpToday, &own.xpWeek, &own.xpTotal}) *points += 20;
    };
    gain();
    EXPECT_EQ(pointsAfter(0), "20 20 20");
    EXPECT_EQ(pointsAfter(1), "0 20 20");
    EXPECT_EQ(pointsAfter(6.99), "0 0 20");
    gain();
    EXPECT_EQ(pointsAfter(7.01), "20 20 40") << "what counts for today counts for this week";
}

TEST_F(OfflineTribeTest, WhoStopsPlayingLeavesAndTheOthersGoOn) {
    player->tribeInfos.Put("tribe-2", FindTribe("tribe-2", *config, kNowMs));
    Join("tribe-1");
    EXPECT_EQ(player->tribeInfos.size(), 1u) << "no other is waited for";
    for (int days = 5; days < 400; days += 5) {
        const int64_t before = Tribe().tribeBasicInfo->xpSum;
        LogInAfter(days);
        EXPECT_GT(Tribe().tribeBasicInfo->xpSum, before) << days;
        const Shared<TribeTO> others = InventedTribes(*config, kNowMs + days * kDay).Whole(1);
        EXPECT_EQ(Tribe().tribeMembers.size(), others->tribeMembers.size() + 1) << days;
        const int64_t midnight = kNowMs - kNowMs % kDay + days * kDay;
        for (const TribeMemberTO& member : std::as_const(Tribe().tribeMembers)) {
            EXPECT_TRUE(member.playerInfo->lastActiveTime >= midnight || member.xpToday == 0) << "not there today";
        }
    }
}

TEST_F(OfflineTribeTest, WhoComesBackFindsTheTribeAsItWasLeft) {
    Join("tribe-1");
    Tribe().tribeBasicInfo->xpSum += 100'000;  // of members who have stopped playing
    const int64_t before = Tribe().tribeBasicInfo->xpSum;
    TribeLeaveAudit leaving;
    leaving.tribeId = "tribe-1";
    OfflineGame game = At(kNowMs);
    TakeAudit(GameAuditChangeType::TribeLeave, leaving, game);
    player->tribeInfos.Clear();  // as after the next login
    player->coreInfo->playerTribeInfo->tribeId = {};
    Join("tribe-1");
    EXPECT_EQ(Tribe().tribeBasicInfo->xpSum, before);
}

TEST_F(OfflineTribeTest, HasTheStarsOfAllWhoAreInIt) {
    Join("tribe-1");
    const int64_t joined = Tribe().tribeBasicInfo->starSum;
    LogInAfter(0);
    EXPECT_EQ(Tribe().tribeBasicInfo->starSum, joined);
    PlayerCurrencyService().TopUpCurrency(*player->coreInfo, "Stars", 20);
    LogInAfter(0);
    EXPECT_EQ(Tribe().tribeBasicInfo->starSum, joined + 20);

    const int32_t members = Tribe().tribeBasicInfo->memberAmount;
    TribeRemoveMemberAudit removal;
    removal.tribeId = "tribe-1";
    removal.memberPlayerId = "me";
    Tribe().tribeBasicInfo->starSum = 21'000;  // a server may know more than it tells of each
    TakeEffect(removal, At(kNowMs).Record());
    EXPECT_EQ(Tribe().tribeBasicInfo->starSum, 21'000 - 520);
    EXPECT_EQ(Tribe().tribeBasicInfo->memberAmount, members - 1);
}

TEST_F(OfflineTribeTest, WhoFoundsATribeIsJoinedByFriendsAndStrangers) {
    Found();
    TribeRecruitMemberAudit invitation;
    invitation.tribeId = "own";
    OfflineGame game = At(kNowMs);
    for (const char* id : {"anna", "ben"}) {
        invitation.targetPlayerId = id;
        TakeAudit(GameAuditChangeType::TribeRecruitMember, invitation, game);
    }
    OfflineGame later = At(kNowMs + 60'000);
    EXPECT_EQ(TakeDueNotifications(later).size(), 2u);
    EXPECT_EQ(Tribe().tribeBasicInfo->memberAmount, 3);
    EXPECT_TRUE(Tribe().tribeApplications.empty());

    invitation.targetPlayerId = "carl";
    TakeAudit(GameAuditChangeType::TribeRecruitMember, invitation, later);
    LogInAfter(2.5);  // the game was closed before he came
    EXPECT_TRUE(Tribe().IsPlayerMember("carl"));
    EXPECT_EQ(Tribe().tribeBasicInfo->memberAmount, 6);
    EXPECT_GT(Tribe().tribeWishTreeTO->progressivePoints, 50);
    // Others also join a player who is never away for a whole day.
    for (const double days : {2.9, 3.3, 3.7, 4.1}) LogInAfter(days);
    EXPECT_EQ(Tribe().tribeBasicInfo->memberAmount, 8);
}

TEST_F(OfflineTribeTest, WhatWasAskedForComesOnceAfterTheNextLogin) {
    Join("tribe-1");
    Shared<TribeChatTO> asked = FromJson<TribeChatTO>(
        R"({"tribeChatId": "asked", "fromPlayerId": "me", "tribeChatType": "CardRequest",
            "requestedCurrency": {"currencyTemplateId": "Ferry", "amount": 1}})");
    asked->expirationTime = kNowMs + kDay;
    Tribe().tribeChatList.Put(asked->tribeChatId, asked);
    Shared<TribeChatTO> forEvent = asked->Clone();  // of an event that is over
    forEvent->tribeChatId = "late";
    forEvent->tribeChatType = TribeChatType::LottoRequest;
    Tribe().tribeChatList.Put(forEvent->tribeChatId, forEvent);
    for (const double days : {0.5, 0.5, 1.5}) {  // killed again before the card was taken, and back when all is over
        LogInAfter(days);
        const std::string stored = memory.Store();
        memory = {};
        memory.Restore(stored);
        OfflineGame game = At(kNowMs + static_cast<int64_t>(days * kDay));
        const auto told = TellUnanswered(game);
        ASSERT_EQ(told.size(), 1u);
        EXPECT_EQ(told[0]->tribeMessageNotificationTO->gift[0].currencyTemplateId, "Ferry");
        const TribeChatTO* shown = Tribe().tribeChatList.Find("asked");
        EXPECT_TRUE(!shown || shown->cardDonated);
    }
}

TEST_F(OfflineTribeTest, NobodyHelpsWhoIsAloneOrHasLeft) {
    Found();
    ReqTribeSendChatMessage request;
    request.tribeId = "own";
    request.tribeChatInfo = FromJson<TribeChatTO>(
        R"({"tribeChatType": "CardRequest", "requestedCurrency": {"currencyTemplateId": "Ferry", "amount": 1}})");
    const auto helped = [&] {
        OfflineGame later = At(kNowMs + 60'000);
        return TakeDueNotifications(later).size();
    };
    Ask<RespTribeSendChatMessage>(GameRequestType::TribeSendChatMessage, request);
    EXPECT_EQ(helped(), 0u);

    player->coreInfo->playerTribeInfo->tribeId = {};
    Join("tribe-1");
    request.tribeId = "tribe-1";
    Ask<RespTribeSendChatMessage>(GameRequestType::TribeSendChatMessage, request);
    player->coreInfo->playerTribeInfo->tribeId = {};
    Join("tribe-2");
    EXPECT_EQ(helped(), 0u);
}

TEST_F(OfflineTribeTest, WhoJoinsATribeWaitsForNoOther) {
    TribeApplyAudit application;
    application.tribeId = "tribe-1";
    const auto answersToApplication = [&](const char* joined) {
        OfflineGame game = At(kNowMs), later = At(kNowMs + 60'000);
        TakeAudit(GameAuditChangeType::TribeApply, application, game);
        if (joined) Join(joined);
        player->coreInfo->playerTribeInfo.Ensure().tribeId = {};  // and leaves it again
        return TakeDueNotifications(later).size();
    };
    EXPECT_EQ(answersToApplication(nullptr), 1u);
    EXPECT_EQ(answersToApplication("tribe-2"), 0u);
}

TEST_F(OfflineTribeTest, TribesThatThePlayerCanJoinAreSuggestedFirst) {
    for (int i = 0; i < 10; ++i) {
        const auto suggested =
            Ask<RespGetOrSearchTribes, ReqGetOrSearchTribes>(GameRequestType::GetOrSearchTribes, "{}");
        ASSERT_EQ(suggested->tribeInfos.size(), 10u);
        bool isOutOfReach = false;
        for (const TribeTO& tribe : suggested->tribeInfos) {
            EXPECT_NE(tribe.tribeBasicInfo->tribeVisibilityType, TribeVisibilityType::Closed);
            EXPECT_GE(tribe.tribeBasicInfo->minStarToJoin > 500, isOutOfReach);
            isOutOfReach = tribe.tribeBasicInfo->minStarToJoin > 500;
        }
    }
}
