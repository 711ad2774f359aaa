#include <gtest/gtest.h>

#include "app/GameRpcService.h"
#include "app/LocalisationRepository.h"
#include "app/Names.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "net/AuditChange.h"
#include "schema/ads.h"
#include "schema/audit_types.h"
#include "schema/config.h"
#include "schema/items.h"
#include "schema/land_progress.h"
#include "schema/lands.h"
#include "schema/progress.h"
#include "tutorial/TutorialProgress.h"

namespace {

struct HearingServer : GameRpcService {
    void ExecuteCmd(std::shared_ptr<BackEndServiceCommand>, bool) override {}
    void QueueAuditChange(std::shared_ptr<IAuditChange> change) override { heard.push_back(change->AuditType()); }
    std::vector<GameAuditChangeType> heard;
};

struct PlayerServiceTest : testing::Test {
    PlayerServiceTest() {
        player.coreInfo.Ensure().landProgress.Ensure().landNumber = 2;
        player.gameData.Ensure();
        player.stats.Ensure();
        config.root.Ensure();
        for (int order = 1; order <= 3; ++order) {
            Shared<LandTemplate> land = protobuf::Make<LandTemplate>();
            land->order = order;
            for (int feature = 1; feature <= 2; ++feature) {
                LandFeatureTemplate& added = land->landFeatures.Add();
                added.featureOrder = feature;
                for (int level = 0; level < 3; ++level) added.levels.Add();
            }
            config.lands.Put(order, std::move(land));
        }
    }
    LandFeatureProgressTO& Build(int feature, int level) {
        LandFeatureProgressTO& built = player.coreInfo->landProgress->featureProgress.Add();
        built.featureOrderNumber = feature;
        built.levelNumber = level;
        return built;
    }
    void AddItem(const char* group, int level, MergeItemStatus status) {
        MergeItemTO& item = player.gameData->mergeItems.Add();
        item.groupId = group;
        item.level = level;
        item.mergeItemStatus = status;
    }

    GameConfig config;
    PlayerTO player;
};

}  // namespace

TEST_F(PlayerServiceTest, ALandIsCompletedWhenEachFeatureStandsAtItsHighestLevel) {
    const PlayerCoreTO& core = *player.coreInfo;
    EXPECT_TRUE(PlayerService::IsLandCompleted(1, core, config));
    EXPECT_FALSE(PlayerService::IsLandReached(3, core, config));
    Build(1, 2);
    EXPECT_FALSE(PlayerService::IsLandCompleted(2, core, config)) << "one is not built";
    LandFeatureProgressTO& second = Build(2, 1);
    EXPECT_FALSE(PlayerService::IsLandCompleted(2, core, config)) << "one is not finished";
    second.levelNumber = 2;
    EXPECT_TRUE(PlayerService::IsLandCompleted(2, core, config));
    second.destroyed = true;
    EXPECT_FALSE(PlayerService::IsLandCompleted(2, core, config)) << "one was attacked";
    EXPECT_TRUE(PlayerService::DoesPlayerLandHaveDestroyedFeatures(core));
}

TEST_F(PlayerServiceTest, ItemsAreCountedEach) {
    AddItem("boat", 1, MergeItemStatus::Open);
    AddItem("boat", 1, MergeItemStatus::Locked);
    AddItem("boat", 12, MergeItemStatus::Open);
    const struct {
        std::vector<std::string> wanted;
        bool there;
    } cases[] = {{{"boat-1"}, true},
                 {{"boat-1", "boat-12"}, true},
                 {{"boat-1", "boat-1"}, false},  // the other is locked
                 {{"boat-2"}, false},
                 {{}, true}};
    for (const auto& [wanted, there] : cases) {
        EXPECT_EQ(PlayerService::DoesPlayerHaveOpenMergeItems(*player.gameData, wanted), there) << wanted.size();
    }
}

TEST_F(PlayerServiceTest, WhoHasPaidIsAskedByCountry) {
    player.gameData->countryCode = CountryCode(2);  // Belgium
    const auto paysAt = [&](double usd) {
        player.stats->totalUSDSpent = usd;
        return PlayerService::IsPayUser(player, config, true);
    };
    EXPECT_TRUE(paysAt(0.01)) << "no condition: any payment counts";
    Shared<AdsRemoveCondition> condition = protobuf::Make<AdsRemoveCondition>();
    condition->minSpentUSDCents = 500;
    config.root->adsRemoveConditions.Put(protobuf::NameOf(CountryCode(2)), condition);
    EXPECT_FALSE(paysAt(5));
    EXPECT_TRUE(paysAt(5.01));
}

TEST_F(PlayerServiceTest, LessonsAreToldOnce) {
    HearingServer server;
    TutorialProgress::CompleteTutorialFlag(*player.gameData, "wheel", server);
    TutorialProgress::CompleteTutorialFlag(*player.gameData, "wheel", server);
    TutorialProgress::IncreasePlayerTutorialStageNumber(*player.gameData, 7, server);
    EXPECT_EQ(PlayerHelper::GetPlayerTutorialStage(*player.gameData, 7)->stageNumber, 1);
    const std::vector<GameAuditChangeType> expected = {GameAuditChangeType::CompleteTutorialFlag,
                                                       GameAuditChangeType::CompleteTutorialStage};
    EXPECT_EQ(server.heard, expected);
}

TEST_F(PlayerServiceTest, WithoutANameTheIdGivesOne) {
    LocalisationRepository texts(Language::English);
    texts.AddMockTranslation("Standard_PlayerNamePrefix", "Sailor");
    player.playerId = "p1";
    const std::string name = GetPlayerName(texts, player);
    EXPECT_TRUE(name.starts_with("Sailor") && name.size() > 6 && name.size() <= 14) << name;
    EXPECT_EQ(GetPlayerName(texts, player), name);
    player.coreInfo->playerName = " \u3164";
    EXPECT_EQ(GetPlayerName(texts, player), name) << "it shows nothing";
    player.coreInfo->playerName = "Ann";
    EXPECT_EQ(GetPlayerName(texts, player), "Ann");
    EXPECT_EQ(PlayerService::GetPlayerProfileIconName("gone", config, "p1"), "");
    config.root->playerProfileSpriteNames = {"one", "two"};
    EXPECT_NE(PlayerService::GetPlayerProfileIconName("gone", config, "p1"), "");
    EXPECT_EQ(PlayerService::GetPlayerProfileIconName("two", config, "p1"), "two");
}

TEST_F(PlayerServiceTest, AServersCopyReplacesWhatItHas) {
    PlayerTO copy;
    copy.coreInfo.Ensure().playerName = "Server";
    player.playerId = "me";
    const PlayerGameDataTO* before = std::as_const(player.gameData).get();
    player.SetNonNullPlayerElements(copy);
    EXPECT_EQ(player.coreInfo->playerName, "Server");
    EXPECT_EQ(std::as_const(player.gameData).get(), before);
    EXPECT_EQ(player.playerId, "me");
}
