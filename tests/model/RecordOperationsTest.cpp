// What the player's records answer by themselves.
#include <gtest/gtest.h>

#include "schema/config.h"
#include "schema/friends.h"
#include "schema/items.h"
#include "schema/land_progress.h"
#include "schema/profiles.h"
#include "schema/progress.h"
#include "schema/shop.h"
#include "schema/tribe.h"
#include "tests/model/Records.h"

namespace {

TEST(MergeItems, MergeWithOneOfTheirKindIntoTheNextLevel) {
    const auto config = FromJson<GameConfig>(R"({"itemLevels": [{"groupIdAndLevel": "tree-4"}]})");
    const char* const open = R"({"groupId": "tree", "level": 3, "position": {"x": 1}})";
    const char* const locked = R"({"groupId": "tree", "level": 3, "position": {"x": 2}, "mergeItemStatus": "Locked"})";
    const char* const covered =
        R"({"groupId": "tree", "level": 3, "position": {"x": 2}, "mergeItemStatus": "CoveredOpenBySand"})";
    const struct {
        const char *item, *other;
        bool merges, mergesBack;
    } cases[] = {
        {open, open, true, true},  // in the same cell even: two items
        {open, locked, true, true},
        {locked, locked, false, false},
        {open, covered, false, false},
        {locked, covered, false, false},
        {open, R"({"groupId": "tree", "level": 3, "position": {}, "bubbleStartTime": 5})", false, false},
        {open, R"({"groupId": "Tree", "level": 3, "position": {}})", false, false},
        {open, R"({"groupId": "tree", "level": 4, "position": {}})", false, false},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(std::string(row.item) + row.other);
        const auto item = FromJson<MergeItemTO>(row.item), other = FromJson<MergeItemTO>(row.other);
        EXPECT_EQ(item->CanMerge(*other, *config), row.merges);
        EXPECT_EQ(other->CanMerge(*item, *config), row.mergesBack);
        EXPECT_FALSE(item->CanMerge(*item, *config));
    }
    const auto top = FromJson<MergeItemTO>(R"({"groupId": "tree", "level": 4, "position": {}})");
    EXPECT_TRUE(top->IsMaxLevel(*config));
    EXPECT_FALSE(top->CanMerge(*top->Clone(), *config));
}

TEST(MergeItems, TellWhatTheyAre) {
    const auto config =
        FromJson<GameConfig>(R"({"generators": [{"generatorId": "box", "generatorTemplateType": "Crate"},
                                                                {"generatorId": "well"}]})");
    const struct {
        const char* generator;
        bool isCrate;
    } cases[] = {{"box", true}, {"well", false}, {"gone", false}};
    auto item = FromJson<MergeItemTO>(R"({"groupId": "a-b", "level": 2, "position": {"x": 2, "y": 5}})");
    EXPECT_FALSE(item->IsGenerator() || item->IsCrate(*config));
    for (const auto& row : cases) {
        item->generatorInfo.Ensure().generatorId = row.generator;
        EXPECT_EQ(item->IsCrate(*config), row.isCrate) << row.generator;
    }
    EXPECT_EQ(item->ToString(),
              "a-b-2: Position: x:2, y:5 Status: Open, Required Level: 0, Source: Unspecified, Use Cooldown: False, "
              "Cooldown Start Time: 0 generatorInfo: (gone, Output Count:0)");
}

TEST(Records, LandProgress) {
    auto land = FromJson<LandProgressTO>(R"({"featureProgress": [{"featureOrderNumber": 2, "levelNumber": -1}]})");
    EXPECT_FALSE(land->IsLandUpgraded());
    land->GetOrCreateLandFeatureProgress(3).levelNumber = 0;
    land->GetOrCreateLandFeatureProgress(1);
    land->GetOrCreateLandFeatureProgress(3).levelNumber += 2;
    EXPECT_TRUE(land->IsLandUpgraded());
    EXPECT_EQ(land->NumberOfCompletedUpgrades(), 3);
    EXPECT_EQ(land->featureProgress.size(), 3u);
}

TEST(Records, ABundlesPurchasesCountForOneRunOfItsSchedule) {
    constexpr int64_t kMonday = 1'736'121'600'000, kDay = 86'400'000;  // 6 January 2025
    const auto weekly = FromJson<BundleProduct>(R"({"schedule": {"availableDaysOfWeek": [1, 2]}})");
    const struct {
        int64_t bought;
        bool reset, resetWithoutSchedule;
    } cases[] = {{kMonday - 1, true, false}, {kMonday, false, false}, {0, true, false}};
    for (const auto& row : cases) {
        BundleInfoTO info;
        info.lastPurchaseTime = row.bought;
        EXPECT_EQ(info.ShouldResetPurchases(*weekly, kMonday + kDay), row.reset) << row.bought;
        EXPECT_EQ(info.ShouldResetPurchases(BundleProduct(), kMonday), row.resetWithoutSchedule) << row.bought;
    }
}

TEST(Records, WhoMayAnswerApplications) {
    auto tribe = FromJson<TribeTO>(R"({"leaderPlayerInfo": {"playerId": "anna"},
        "tribeMembers": [{"playerId": "anna"}, {"playerId": "bram", "isManager": true}, {"playerId": "carla"}],
        "tribeApplications": [{"playerId": "dario"}, {"playerId": "carla", "accepted": true}]})");
    const struct {
        const char* player;
        bool manager, member, applied, pending;
    } cases[] = {{"anna", false, true, false, true},
                 {"bram", true, true, false, true},
                 {"carla", false, true, false, false},
                 {"dario", false, false, true, false},
                 {"", false, false, false, false}};
    for (const auto& row : cases) {
        SCOPED_TRACE(row.player);
        EXPECT_EQ(tribe->IsPlayerManager(row.player), row.manager);
        EXPECT_EQ(tribe->IsPlayerMember(row.player), row.member);
        EXPECT_EQ(tribe->HasPlayerAppliedToJoinTribe(row.player), row.applied);
        EXPECT_EQ(tribe->HasAnyPendingApplications(row.player), row.pending);
    }
    tribe->tribeApplications.Find("dario")->accepted = true;
    EXPECT_FALSE(tribe->HasAnyPendingApplications("anna"));
    tribe->leaderPlayerInfo = nullptr;
    EXPECT_FALSE(tribe->IsPlayerLeader(""));
}

TEST(Records, LeaderboardsAndRaidTargets) {
    const auto board = FromJson<LeaderBoardTO>(R"({"players": [{"playerId": "first"}, {"playerId": "second"}]})");
    const std::pair<int, const char*> cases[] = {{-5, ""}, {0, ""}, {1, "first"}, {2, "second"}, {3, ""}};
    for (const auto& [position, id] : cases) {
        const Shared<PlayerInfoTO> player = board->GetPlayerByPosition(position);
        EXPECT_EQ(player->playerId, id) << position;
    }
    auto social = FromJson<PlayerSocialDataTO>(R"({"targetPlayer": {"playerInfo": {"playerId": "attacked"}}})");
    EXPECT_EQ(social->GetRaidTargetPlayer(), social->targetPlayer);
    social->targetPlayerForRaid.Ensure();
    EXPECT_EQ(social->GetRaidTargetPlayer(), social->targetPlayerForRaid);
}

}  // namespace
