// A player's way through the first lands by actions alone: what the record holds and what the server has heard.
#include "codec/Codec.h"
#include "config/GameConfigHandler.h"
#include "engine/device/DeviceFiles.h"
#include "game/lands/BuildingActions.h"
#include "game/lands/NextLandActions.h"
#include "game/pets/PetService.h"
#include "model/LandHelper.h"
#include "model/MetaGameService.h"
#include "net/AuditChange.h"
#include "schema/ads.h"
#include "schema/board_audits.h"
#include "schema/config_types.h"
#include "schema/currency_types.h"
#include "schema/events.h"
#include "schema/land_progress.h"
#include "schema/land_requests.h"
#include "schema/lands.h"
#include "schema/pets.h"
#include "schema/progress.h"
#include "schema/tribe.h"
#include "tests/model/Session.h"
#include "tribes/base/TribeActions.h"
#include "ui/main/GameLogicHandler.h"

namespace {

class LandStoryTest : public SessionTest {
protected:
    LandStoryTest() { Land().landNumber = 1; }
    LandProgressTO& Land() { return *context.player->coreInfo->landProgress; }
    int64_t& Coins() {
        return context.playerCurrencyService->GetCurrency(*context.player->coreInfo, CurrencyType::Standard)->amount;
    }
    // Each building up to its last level, for exactly what it costs.
    int64_t BuildLand() {
        const GameConfig& config = context.Config();
        const LandTemplate& land = *config.GetLandById(Land().landNumber);
        int64_t spent = 0;
        bool completed = false;
        for (const LandFeatureTemplate& feature : land.landFeatures) {
            for (int level = 0; level < static_cast<int>(feature.levels.size()); ++level) {
                EXPECT_FALSE(completed);
                Coins() = LandHelper::GetLandFeaturePurchaseCost(config, land, level, feature.id);
                spent += Coins();
                const UpgradeLandResult result =
                    BuildingActions::UpgradeLand(context, land.order, feature.featureOrder);
                EXPECT_EQ(result.status, UpgradeLandResultStatus::NoError);
                EXPECT_EQ(Coins(), 0);
                completed = result.landCompleted;
            }
        }
        EXPECT_TRUE(completed);
        return spent;
    }
    bool MoveOn() {
        return NextLandActions::GoToNextLandIfComplete(context,
                                                       {&context,
                                                        [this](const RespMoveLand& response) {
                                                            reached.push_back(context.LandNumber());
                                                            brought = response.rewards;
                                                        }},
                                                       {&context, [this] { ++refusals; }});
    }
    bool HasHeard(std::string_view start) {
        return std::any_of(server->audits.begin(), server->audits.end(),
                           [&](const std::string& audit) { return audit.starts_with(start); });
    }

    GameLogicHandler& logic = *context.gameLogicHandler;
    std::vector<int> reached;
    CurrencyList brought;
    int refusals = 0;
};

TEST_F(LandStoryTest, FromTheFirstLandToATribe) {
    PlayerTO& player = *context.player;
    EXPECT_FALSE(MoveOn());
    for (int land = 1; land < 10; ++land) {
        SCOPED_TRACE(land);
        const int64_t total = context.Config().GetLandById(land)->totalBuildingCost;
        const int64_t stars = Balance(CurrencyType::Stars);
        server->audits.clear();
        const int64_t spent = BuildLand();
        EXPECT_NEAR(static_cast<double>(spent), static_cast<double>(total), 0.05 * static_cast<double>(total));
        EXPECT_EQ(Balance(CurrencyType::Stars) - stars, static_cast<int64_t>(server->audits.size()));

        // Somebody attacks before the player moves on.
        LandFeatureProgressTO& attacked = Land().featureProgress[0];
        attacked.destroyed = true;
        EXPECT_FALSE(MoveOn());
        Coins() = 1'000'000'000;
        EXPECT_TRUE(BuildingActions::FixLandFeature(context, land, attacked.featureOrderNumber, false).landCompleted);

        const int64_t gems = Balance(CurrencyType::Premium);
        EXPECT_TRUE(MoveOn());
        EXPECT_TRUE(MoveOn()) << "a second tap: the server will not pay twice";
        EXPECT_EQ(Land().landNumber, land);
        run.Advance(2);
        EXPECT_EQ(Land().landNumber, land + 1);
        EXPECT_TRUE(Land().featureProgress.empty());
        EXPECT_EQ(reached.back(), land + 1);
        EXPECT_EQ(refusals, 0) << "who is there hears nothing of the second answer";
        int64_t gemsBrought = 0;
        for (const CurrencyAmount& reward : brought) {
            if (reward.currencyTemplateId == "Premium") gemsBrought += reward.amount;
        }
        EXPECT_EQ(Balance(CurrencyType::Premium), gems + gemsBrought);
        EXPECT_EQ(HasHeard("21 StartInitialMetaGames "), land + 1 == 3) << "the first events begin on land 3";
        EXPECT_EQ(player.gameData->inactivePets.empty(), land + 1 < 6);
    }
    EXPECT_EQ(reached.size(), 9u);

    bool joined = false;
    const auto gulls = FromJson<TribeTO>(R"({"tribeId": "gulls", "tribeBasicInfo": {"tribeVisibilityType": "Open"}})");
    player.tribeInfos.Put("gulls", gulls);
    TribeActions::JoinTribe(context, *gulls, {&context, [&](bool is) { joined = is; }});
    run.Advance(2);
    EXPECT_TRUE(joined);
    EXPECT_EQ(player.coreInfo->playerTribeInfo->tribeId, "gulls");
    EXPECT_TRUE(TribeActions::LeaveTribe(context));

    // The first pet learns until it rises.
    const std::string pet = player.gameData->inactivePets.begin()->petId.str();
    EXPECT_TRUE(context.petService->AddActivePet(player, pet));
    const int64_t stars = Balance(CurrencyType::Stars);
    PetTO& active = *player.coreInfo->activePets.Find(pet);
    while (active.level == 1 && Balance(CurrencyType::XPPotion) < 100) {
        context.playerCurrencyService->TopUpCurrency(*player.coreInfo, CurrencyType::XPPotion, 2);
        EXPECT_EQ(context.petService->UseXPPotion(active, player, false), UseXPPotionStatus::NoError);
    }
    EXPECT_EQ(active.level, 2);
    EXPECT_GT(Balance(CurrencyType::Stars), stars);
    EXPECT_TRUE(HasHeard("28 SetActivePets ") && HasHeard("30 UseXpPotion ") && HasHeard("31 LevelUpPet "));

    // Three days of play, one session in the morning, one in the evening.
    for (int session = 0; session < 6; ++session) {
        context.serverTime->AddDebugMinutes(12 * 60);
        logic.AddFreeEnergy();
        context.gameLogicHandler->GiveFreeSlotSpins();
        EXPECT_GE(Balance(CurrencyType::Energy), 100);
        EXPECT_GE(Spins(), 50);
        for (const CurrencyType type : {CurrencyType::Energy, CurrencyType::Spins}) {
            const int64_t all = Balance(type);
            EXPECT_EQ(context.playerCurrencyService->ConsumeCurrency(*player.coreInfo, type, all).status,
                      ConsumeCurrencyStatus::Success);
        }
    }
}

TEST_F(LandStoryTest, AServerThatRefusesLeavesThePlayerOnTheLand) {
    BuildLand();
    server->trouble.refuses = true;
    ExpectNoChange("refused", [&] {
        EXPECT_TRUE(MoveOn());
        run.Advance(2);
    });
    EXPECT_EQ(refusals, 2) << "asked twice";
    server->trouble = {.responseSeconds = 30};
    EXPECT_TRUE(MoveOn());
    run.Advance(25);
    EXPECT_EQ(refusals, 3) << "the button is back";
    EXPECT_EQ(Land().landNumber, 1);
    run.Advance(6);
    EXPECT_EQ(Land().landNumber, 2) << "the server had moved the player all the same";
}

// An event of builders brings items with each step and more with the last one. It doubles the rewards for the land,
// even if the player moves on after the event's end.
TEST_F(LandStoryTest, AnEventOfBuildersPaysMore) {
    auto& config = const_cast<GameConfig&>(context.Config());
    const auto running = MetaGameService::GetFirstMetaGameTemplateOfType<MoveLandIdleMetaGameTemplate>(config);
    auto& event = const_cast<MoveLandIdleMetaGameTemplate&>(*running);
    event.itemRewardsForUpgradingBuilding.Add(
        FromJson<MergeItemAmount>(R"({"groupIdAndLevel": "coins-1", "amount": 2})"));
    event.itemRewardsForFinishingLand.Add(FromJson<MergeItemAmount>(R"({"groupIdAndLevel": "energy-3", "amount": 1})"));
    constexpr int64_t kMsInHour = 3'600'000, kEventsBefore = 121;
    context.player->coreInfo->timeStartMetaGames = Now() - kEventsBefore * kMsInHour;
    Land().landNumber = 5;
    const auto& items = context.player->gameData->rewardedItems;
    int32_t& won = MetaGameService::GetMetaGameProgress(*context.player, event, config, Now()).lastClaimedLevel;
    won = static_cast<int32_t>(event.rewards.size());
    BuildLand();
    EXPECT_TRUE(items.empty()) << "there is nothing left to win for them";
    won = 0;
    Land().featureProgress.clear();
    server->audits.clear();
    BuildLand();
    EXPECT_EQ(items.Find("coins-1")->amount, 2 * static_cast<int>(server->audits.size()));
    EXPECT_EQ(items.Find("energy-3")->amount, 1);

    context.player->coreInfo->timeStartMetaGames -= kMsInHour * 100;
    ASSERT_FALSE(MetaGameService::IsInProgress(*context.player, config, event, Now()));
    EXPECT_TRUE(MoveOn());
    run.Advance(2);
    const auto& usual = config.GetLandById(5)->rewardsForReachingLand;
    ASSERT_EQ(brought.size(), usual.size() + 1);  // stars come as well, and are not doubled
    for (size_t i = 0; i < usual.size(); ++i) EXPECT_EQ(brought[i].amount, 2 * usual[i].amount);
}

// The last land there is pays with its last step, since the player cannot move on. When an update adds another land, it
// must not pay again.
TEST_F(LandStoryTest, ALandThatIsAddedLaterPaysForNoOther) {
    Shared<GameConfig> later = context.Config().Clone(), earlier = later->Clone();
    earlier->lands.Erase(2);
    context.gameConfigHandler->Use(earlier);
    const int64_t gems = Balance(CurrencyType::Premium);
    BuildLand();
    server->MockGameRpcService::QueueAuditChange(std::make_shared<UpgradeLandFeatureAuditChange>());
    const int64_t paid = Balance(CurrencyType::Premium);
    EXPECT_GT(paid, gems);
    context.gameConfigHandler->Use(later);
    EXPECT_TRUE(MoveOn());
    run.Advance(2);
    EXPECT_EQ(Land().landNumber, 2);
    EXPECT_EQ(Balance(CurrencyType::Premium), paid);
}

// The game is closed after it has asked and before the answer comes.
TEST_F(LandStoryTest, WhatTheServerHasDecidedIsNotLost) {
    BuildLand();
    EXPECT_TRUE(MoveOn());
    run.Advance(0.1);
    const auto saved = protobuf::MessageReader::Read<PlayerTO>(*DeviceFiles::Read(MockGameRpcService::PlayerFile()));
    run.Advance(2);
    EXPECT_EQ(saved->coreInfo->landProgress->landNumber, 2);
    EXPECT_EQ(TextOf(saved->coreInfo->currencies), TextOf(context.player->coreInfo->currencies));
}

}  // namespace
