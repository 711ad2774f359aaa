// A server with a record of its own does there what the client tells of.
#include "offline/Audits.h"

#include <set>

#include "schema/ads.h"
#include "schema/board_audits.h"
#include "schema/event_audits.h"
#include "schema/friends.h"
#include "schema/items.h"
#include "schema/login_requests.h"
#include "schema/model_types.h"
#include "schema/player_audits.h"
#include "schema/progress.h"
#include "schema/progress_audits.h"
#include "schema/social_audits.h"
#include "tests/model/OfflineAnswers.h"

namespace {

const char* const kConfig = R"({
    "root": {"petsConfig": {"maxMana": 100, "manaPerPotion": 60, "manaGainPerHour": 5}},
    "currencies": [{"id": "card", "currencyType": "Cards"}, {"id": "Standard", "currencyType": "Standard"}],
    "itemLevels": [{"groupIdAndLevel": "shell-1"}, {"groupIdAndLevel": "shell-2", "generatorId": "pool"}, {"groupIdAndLevel": "coin-1"}, {"groupIdAndLevel": "ring-1", "bubbleId": "soap"}],
    "bubbles": [{"bubbleId": "soap", "cooldownTransformToGroupIdAndLevel": "coin-1"}],
    "generators": [{"generatorId": "pool", "initialOutputs": [{"groupIdAndLevelList": ["coin-1"]}]}],
    "metaGames": [{"@SpecialLandMetaGameTemplate": {"id": "night", "schedule": {"startTime": "14/11/2023 00:00:00", "endTime": "15/11/2023 00:00:00"}}}],
    "pets": [{"@QuestPetTemplate": {"petId": "crab", "manaCostPerUsage": 40, "xpGainPerUsage": 3}}],
    "petLevelMatrix": [{"petIdAndLevel": "crab-2", "requiredXp": 10}]})";

class OfflineAudits : public OfflineAnswers {
protected:
    OfflineAudits()
        : OfflineAnswers(
              kConfig,
              R"({"coreInfo": {"timeStartMetaGames": 1, "landProgress": {"landNumber": 1}, "currencies": [{"currencyTemplateId": "Standard", "amount": 700}],
              "lessUsedCurrencies": [{"currencyTemplateId": "card", "amount": 3}]},
              "gameData": {"inactivePets": [{"petId": "crab", "level": 1, "xp": 12, "mana": 70}]}, "social": {}})") {
        isClientsRecord = false;
    }
    void Place(const char* group, int x, int y, MergeItemStatus status = MergeItemStatus::Open) {
        MergeItemTO& item = player->gameData->mergeItems.Add();
        item.groupId = group;
        item.level = 1;
        item.position.Ensure().Set(x, y);
        item.mergeItemStatus = status;
    }
    std::string Board() const {
        std::set<std::string> items;
        for (const MergeItemTO& item : std::as_const(*player).gameData->mergeItems) {
            items.insert(std::to_string(item.position->x) + "," + std::to_string(item.position->y) + " " +
                         item.groupIdAndLevel() + " " + protobuf::NameOf(item.mergeItemStatus));
        }
        std::string text;
        for (const std::string& item : items) text += item + "\n";
        return text;
    }
    template <class Audit>
    void Hear(GameAuditChangeType type, std::string_view json) {
        OfflineGame game{*config, *player, memory, kNowMs, isClientsRecord};
        TakeAudit(type, protobuf::MessageWriter::ToBytes(*FromJson<Audit>(json)), game);
    }
};

TEST_F(OfflineAudits, TheBoardFollowsItsMoves) {
    Place("shell", 0, 0);
    Place("shell", 2, 0);
    Place("ring", 2, 1, MergeItemStatus::CoveredBySand);
    Place("ring", 3, 0, MergeItemStatus::CoveredBlankBySand);
    Place("ring", 3, 1, MergeItemStatus::CoveredBySand);
    Place("coin", 5, 5);
    Place("ring", 6, 6);
    Hear<MoveOrGenerateMergeItemsAudit>(GameAuditChangeType::MoveOrGenerateMergeItems, R"({"moves": [
        {"from": {"x": 0, "y": 0}, "to": {"x": 2, "y": 0}}, {"to": {"x": 0, "y": 0}}, {"from": {"x": 5, "y": 5}, "to": {"x": -1, "y": 0}},
        {"from": {"x": 0, "y": 0}, "to": {"x": 6, "y": 6}}, {"from": {"x": -1, "y": 0}, "to": {"x": 1, "y": 1}}, {"from": {"x": 6, "y": 6}}],
        "generatedItems": [{"groupId": "shell", "level": 1, "position": {"x": 0, "y": 0}, "mergeItemSource": "GeneratorGen"}]})");
    EXPECT_EQ(Board(),
              "0,0 ring-1 Open\n"
              "1,1 coin-1 Open\n"
              "2,0 shell-2 Open\n"
              "2,1 ring-1 Locked\n"
              "3,1 ring-1 CoveredBySand\n");
    EXPECT_EQ(Count(StatType::Merge), 1);
    EXPECT_EQ(Count(StatType::Generate), 1);
    for (const MergeItemTO& item : player->gameData->mergeItems) {
        EXPECT_TRUE(item.level != 2 || item.generatorInfo->generatorOutputs.size() == 1) << "what it begins with";
    }
    Place("ring", 4, 4);
    player->gameData->mergeItems[player->gameData->mergeItems.size() - 1].bubbleStartTime = 5;
    Hear<BubbleExpireToTransformAudit>(GameAuditChangeType::BubbleExpireToTransform,
                                       R"({"itemPositions": [{"x": 4, "y": 4}]})");
    EXPECT_NE(Board().find("4,4 coin-1"), std::string::npos);
}

// What the server has given and the client has not seen yet stays.
TEST_F(OfflineAudits, BalancesChangeByWhatTheClientDid) {
    Hear<SellItemAudit>(GameAuditChangeType::SellItem, R"({"itemPosition": {"x": 9, "y": 9},
        "currenciesBefore": [{"currencyTemplateId": "Standard", "amount": 500}], "currenciesAfter": [{"currencyTemplateId": "Standard", "amount": 530}, {"currencyTemplateId": "Energy", "amount": 2}]})");
    EXPECT_EQ(Balances(), "Standard 730, Energy 2");
    EXPECT_EQ(Count(StatType::CollectCoins), 30) << "the award for coins goes by all that come in";
    Hear<TradeCardsForChestAudit>(GameAuditChangeType::TradeCardsForChest, R"({"chestId": "wood",
        "currenciesBefore": [{"currencyTemplateId": "card", "amount": 3}], "currenciesAfter": [{"currencyTemplateId": "card", "amount": 1}]})");
    EXPECT_EQ(Cards(), "card 1");
    EXPECT_EQ(player->gameData->rewardChests.Find("wood")->numberOfFreeOpenings, 1);
}

TEST_F(OfflineAudits, PetsLearnEatAndWork) {
    Hear<UseManaPotionAudit>(GameAuditChangeType::UseManaPotion, R"({"petId": "crab"})");
    Hear<LevelUpPetAudit>(GameAuditChangeType::LevelUpPet, R"({"petId": "crab"})");
    Hear<LevelUpPetAudit>(GameAuditChangeType::LevelUpPet, R"({"petId": "crab"})");
    Hear<SetActivePetsAudit>(GameAuditChangeType::SetActivePets, R"({"pets": ["crab", "none"]})");
    EXPECT_TRUE(player->gameData->inactivePets.empty());
    const PetTO& crab = *player->coreInfo->activePets.Find("crab");
    EXPECT_EQ(crab.mana, 100);
    EXPECT_EQ(crab.level, 2) << "there is no third level";
    EXPECT_EQ(crab.xp, 2);
}

// The record knows nothing of the event before its first building.
TEST_F(OfflineAudits, TheLandOfAnEventGrows) {
    for (const char* audit : {R"({"metaGameId": "night", "landFeatureNumber": 3})", R"({"metaGameId": "night"})",
                              R"({"metaGameId": "bygone", "landFeatureNumber": 1})"}) {
        Hear<BuildSpecialLandMetaFeatureAudit>(GameAuditChangeType::BuildSpecialLandMetaFeature, audit);
    }
    ASSERT_EQ(player->coreInfo->metaGameProgress.size(), 1u);
    const MetaGameProgress& night = *player->coreInfo->metaGameProgress.Find("night");
    EXPECT_EQ(night.roundsProgress, (std::vector<int32_t>{3, 0}));
    EXPECT_EQ(night.lastClaimedLevel, 2);
}

TEST_F(OfflineAudits, WhatAFriendWritesIsReadOnceItHasBeenSeen) {
    protobuf::MergeFromJson(*player, R"({"social": {"socialChatInfo": [{"friendId": "anna", "socialChats": [
        {"time": 5, "unread": true}, {"time": 6, "unread": true}]}]}})");
    Hear<ReadMessageAudit>(GameAuditChangeType::ReadMessage, R"({"friendPlayerId": "anna", "times": [5, 7]})");
    const auto& lines = std::as_const(*player).social->socialChatInfo.Find("anna")->socialChats;
    EXPECT_FALSE(lines.Find(5)->unread);
    EXPECT_TRUE(lines.Find(6)->unread);
}

// The client tells only that something is due.
TEST_F(OfflineAudits, FreeEnergyIsCountedAlong) {
    FreeEnergiesConfig& free = config->root.Ensure().freeEnergiesConfig.Ensure();
    free.minutesBetweenFreeEnergiesRewarded = 2;
    free.freeEnergiesRewardedPerPeriod = 1;
    free.maxFreeEnergies = 4;
    for (const auto& [minutes, balances] :
         {std::pair(1, "Standard 700"), {7, "Standard 700, Energy 3"}, {7, "Standard 700, Energy 4"}}) {
        player->gameData->lastClaimedFreeEnergies = kNowMs - minutes * 60'000;
        Ask<RespFreeEnergiesSync>(GameRequestType::FreeEnergiesSync, ReqFreeEnergiesSync());
        EXPECT_EQ(Balances(), balances);
    }
}

TEST_F(OfflineAudits, PetsThatHelpGetTiredAndLearn) {
    const auto crab = [&]() -> PetTO& { return *player->coreInfo->activePets.Find("crab"); };
    Hear<FixLandFeatureAudit>(GameAuditChangeType::FixLandFeature, R"({"petsUsed": ["crab"]})");
    Hear<SetActivePetsAudit>(GameAuditChangeType::SetActivePets, R"({"pets": ["crab"]})");
    EXPECT_EQ(crab().mana, 70) << "it was not at work then";
    crab().lastManaSync = kNowMs - 2 * 3'600'000;  // two hours' worth
    Hear<FixLandFeatureAudit>(GameAuditChangeType::FixLandFeature, R"({"petsUsed": ["crab"]})");
    EXPECT_EQ(crab().mana, 70 + 2 * 5 - 40);
    EXPECT_EQ(crab().xp, 15);
    Hear<CompleteQuestAudit>(GameAuditChangeType::CompleteQuest, R"({"questId": "any"})");
    Hear<CompleteQuestAudit>(GameAuditChangeType::CompleteQuest, R"({"questId": "any", "usedPet": true})");
    EXPECT_EQ(crab().mana, 0);
    EXPECT_EQ(crab().xp, 18);
    crab().lastManaSync = kNowMs - 2 * 3'600'000;
    Hear<SetActivePetsAudit>(GameAuditChangeType::SetActivePets, "{}");
    EXPECT_EQ(player->gameData->inactivePets.Find("crab")->mana, 2 * 5) << "until it was relieved";
}

// Offline both are the same record: everything is there already, and only awards count it.
TEST_F(OfflineAudits, TheClientsOwnRecordIsLeftAlone) {
    isClientsRecord = true;
    Place("coin", 1, 1);
    Hear<CompleteQuestAudit>(GameAuditChangeType::CompleteQuest,
                             R"({"itemPositionsUsed": [{"x": 1, "y": 1}], "gameStateAfter": "Attack",
        "currenciesAfter": [{"currencyTemplateId": "Standard", "amount": 99}]})");
    EXPECT_EQ(Board(), "1,1 coin-1 Open\n");
    EXPECT_EQ(Balances(), "Standard 700");
    EXPECT_EQ(Count(StatType::CompleteQuests), 1);
    EXPECT_EQ(Count(StatType::CollectCoins), 99);
}

TEST_F(OfflineAudits, AwardsCountAllThatTheyName) {
    Hear<UseManaPotionAudit>(GameAuditChangeType::UseManaPotion, R"({"petId": "crab", "isFreeManaPotion": true})");
    Hear<UseManaPotionAudit>(GameAuditChangeType::UseManaPotion, R"({"petId": "crab"})");
    Hear<ContinuePickMetaAudit>(GameAuditChangeType::ContinuePickMeta, R"({"watchAd": true})");
    Hear<ClaimCurrencyRewardAdAudit>(GameAuditChangeType::ClaimCurrencyRewardAd, "{}");
    EXPECT_EQ(Count(StatType::WatchAd), 3);
    Hear<BuildSpecialLandMetaFeatureAudit>(GameAuditChangeType::BuildSpecialLandMetaFeature, "{}");
    EXPECT_EQ(Count(StatType::Build), 1) << "on the land of an event";
}

}  // namespace

TEST_F(OfflineAudits, WhatIsClaimedInEventsIsClaimedForGood) {
    Hear<ClaimTravelPassMetaRewardsAudit>(
        GameAuditChangeType::ClaimTravelPassRewards,
        R"({"metaId": "night", "rewardIndexesToClaim": [12], "chestsGained": ["gold", "gold"]})");
    Hear<ClaimLottoMetaRewardsAudit>(GameAuditChangeType::ClaimLottoMetaRewards,
                                     R"({"metaGameId": "night", "rewardIndexesToClaim": [3]})");
    const auto& claimed = player->coreInfo->metaGameProgress.Find("night")->roundsProgress;
    EXPECT_EQ(std::vector<int32_t>(claimed.begin(), claimed.end()), (std::vector<int32_t>{12, 3}));
    EXPECT_EQ(player->gameData->rewardChests.Find("gold")->numberOfFreeOpenings, 2);
}
