// Limits of rules that are numbers only: one below, exactly there, one above.
#include <gtest/gtest.h>

#include "config/GameConfig.h"
#include "engine/core/Milliseconds.h"
#include "model/AdPool.h"
#include "model/Days.h"
#include "model/Effects.h"
#include "model/TribeHelp.h"
#include "model/TribeHelper.h"
#include "offline/Logins.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/friends.h"
#include "schema/model_types.h"
#include "schema/player.h"
#include "schema/tribe.h"
#include "schema/tribes.h"
#include "tests/model/Records.h"

TEST(Limits, ATribesLevelIsReachedWithItsLastPoint) {
    TribeConfig rules;
    for (const auto& [level, points] : {std::pair(1, 0), {2, 100}, {3, 250}}) {
        TribeLevel& added = rules.tribeLevels.Add();
        added.level = level;
        added.totalXpsToLevelUp = points;
    }
    const struct {
        int64_t points, level;
    } cases[] = {{0, 1}, {99, 1}, {100, 2}, {101, 2}, {249, 2}, {250, 3}, {9999, 3}};
    for (const auto& [points, level] : cases) EXPECT_EQ(TribeHelper::LevelOf(rules, points), level) << points;
}

TEST(Limits, ALandHasItsOwnVideosFromTheFirstDayOn) {
    GameConfig config;
    for (const int32_t land : {1, 9}) {
        auto row = protobuf::Make<AdPoolIdsMatrix>();
        row->landOrder = land;
        row->adPoolIds.push_back("land" + std::to_string(land));
        config.root.Ensure().adPoolIdsMatrix.Put(land, row);
    }
    PlayerGameDataTO gameData;
    for (const auto& [land, videos] : {std::pair(8, "land1"), {9, "land9"}, {10, "land9"}}) {
        gameData.adsInfo.Ensure().landNumberToday = land;
        EXPECT_EQ(RewardHelper::GetAdPoolIds(config, gameData)[0], videos) << land;
    }
}

TEST(Limits, ACallForHelpEndsWithItsTime) {
    TribeChatTO request;
    request.tribeChatType = TribeChatType::CardRequest;
    request.expirationTime = 1000;
    for (const int64_t now : {999, 1000, 1001}) {
        EXPECT_EQ(IsRequestOver(request, GameConfig(), now), now >= 1000) << now;
    }
}

TEST(Limits, TheFirstWeekHasSevenDays) {
    const auto config = FromJson<GameConfig>(
        R"({"root": {"dailyLoginConfig": {"dailyLoginRewardsInitialGroups": [{"dailyLoginRewardsGroupId": 1}]}}})");
    Shared<PlayerTO> player =
        FromJson<PlayerTO>(R"({"coreInfo": {"landProgress": {"landNumber": 1}}, "gameData": {}, "social": {}})");
    OfflineMemory memory;
    for (int day = 1; day <= 8; ++day) {
        OfflineGame game{*config, *player, memory, 1'700'000'000'000 + day * DayMS};
        EXPECT_EQ(CountLoginDay(game, game.nowMs - HourMS).isInitial, day <= 7) << day;
    }
}

TEST(Limits, EachKindOfHelpHasItsOwn) {
    const auto config = FromJson<GameConfig>(R"({"root": {"tribeConfig": {"tribeXpAndCurrencyRewards": {
          "tribeXpGainedOnSendCard": 1, "tribeXpGainedOnHelpLotto": 2, "tribeXpGainedOnHelpChristmas": 3, "tribeXpGainedOnHelpJigsaw": 4},
        "tribeChatConfig": {"maxCardRequestPerDay": 11, "cardRequestMessageLifetimeHours": 12,
          "lottoAmountPerHelp": 21, "lottoAmountPerRequest": 22, "maxLottoRequestPerDay": 23, "lottoRequestMessageLifetimeHours": 24,
          "christmasAmountPerHelp": 31, "christmasAmountPerRequest": 32, "maxChristmasRequestPerDay": 33, "christmasRequestMessageLifetimeHours": 34,
          "jigsawAmountPerHelp": 41, "jigsawAmountPerRequest": 42, "maxJigsawRequestPerDay": 43, "jigsawRequestMessageLifetimeHours": 44}}}})");
    const struct {
        TribeChatType kind;
        int xp, atOnce, wanted, perDay, lifetimeHours;
    } cases[] = {{TribeChatType::CardRequest, 1, 1, 1, 11, 12},
                 {TribeChatType::LottoRequest, 2, 21, 22, 23, 24},
                 {TribeChatType::ChristmasRequest, 3, 31, 32, 33, 34},
                 {TribeChatType::JigsawRequest, 4, 41, 42, 43, 44}};
    for (const auto& row : cases) {
        SCOPED_TRACE(protobuf::NameOf(row.kind));
        TribeChatTO request;
        request.tribeChatType = row.kind;
        const TribeHelp help = TribeHelpFor(request, *config);
        EXPECT_EQ(help.xp, row.xp);
        EXPECT_EQ(help.atOnce, row.atOnce);
        EXPECT_EQ(help.wanted, row.wanted);
        EXPECT_EQ(help.perDay, row.perDay);
        EXPECT_EQ(help.lifetimeHours, row.lifetimeHours);
    }
}

TEST(Limits, WhatADayAllowsIsAllowedAgainTheNext) {
    const auto config = FromJson<GameConfig>(
        R"({"root": {"tribeConfig": {"tribeWishTreeConfig": {}, "tribeTournamentConfig": {}},
          "tribeMarketConfig": {"tribeMarketResetPeriodDays": 7}}})");
    Shared<PlayerTO> player =
        FromJson<PlayerTO>(R"({"coreInfo": {"playerTribeInfo": {}}, "gameData": {}, "social": {}})");
    const int64_t end = EndOfDay(1'700'000'000'000);
    const auto beginDay = [&](int64_t nowMs) { BeginDayWhenDue({*player, *config, nowMs}); };
    beginDay(end);
    PlayerTribeInfo& tribe = *player->coreInfo->playerTribeInfo;
    std::vector<int32_t*> counts{&tribe.amountJoinToday, &CardRequestsToFriends(*player).done,
                                 &player->gameData->adsInfo.Ensure().currentAdPoolIndex};
    for (const TribeChatType kind : {TribeChatType::CardRequest, TribeChatType::LottoRequest,
                                     TribeChatType::ChristmasRequest, TribeChatType::JigsawRequest}) {
        counts.push_back(&RequestsToTribe(*player, kind, {}, end).done);
    }
    for (const char* eventId : {"eggs", "hugs"}) {
        counts.push_back(&RequestsToTribe(*player, TribeChatType::MetaRequest, eventId, end).done);
    }
    for (const CurrencyType kind : {CurrencyType::Energy, CurrencyType::Cards, CurrencyType::Pumpkin}) {
        counts.push_back(&GiftsToday(*player, kind).amountSendToday);
        counts.push_back(&GiftsToday(*player, kind).amountReceiveToday);
    }
    for (int32_t* count : counts) *count = 3;
    CountMarketPurchase(*player->coreInfo, "chest", 1);

    beginDay(end);
    for (size_t i = 0; i < counts.size(); ++i) EXPECT_EQ(*counts[i], 3) << i;
    beginDay(end + SecondMS);
    for (size_t i = 0; i < counts.size(); ++i) EXPECT_EQ(*counts[i], 0) << i;
    EXPECT_EQ(player->coreInfo->tribeMarketPurchaseInfos.size(), 1u) << "the market's week is longer";
    beginDay(end + 7 * DayMS);
    EXPECT_TRUE(player->coreInfo->tribeMarketPurchaseInfos.empty());
}
