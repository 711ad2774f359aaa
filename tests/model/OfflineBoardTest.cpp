// What the offline server gives the merge board: outputs, quests, crates.
#include <algorithm>
#include <set>

#include "schema/board_requests.h"
#include "schema/items.h"
#include "schema/land_progress.h"
#include "schema/quests.h"
#include "tests/model/OfflineAnswers.h"

namespace {

const char* const kConfig = R"({
    "root": {"newPlayerConfig": {"initialQuestIds": ["1", "2", "3", "4"]},
             "mergeBoardConfig": {"numberOfMergeGenerationResultsToStore": 12, "itemWeightsGeneratedOnMerge": [{"groupIdAndLevel": "shell-1", "weight": 1}]}},
    "lands": [{"order": 1, "questSetId": "near"}, {"order": 2, "questSetId": "far"}],
    "questSets": [{"questSetId": "near", "questWeights": [{"questId": "1", "weight": 5}, {"questId": "5", "weight": 1}, {"questId": "6", "weight": 1}]},
                  {"questSetId": "far", "questWeights": [{"questId": "7", "weight": 900}]}],
    "itemLevels": [{"groupIdAndLevel": "shell-1", "id": 7}, {"groupIdAndLevel": "crate-1"}],
    "generators": [
        {"generatorId": "rests", "cooldownLengthMins": 5, "maxCapacity": 4, "itemWeights": [{"groupIdAndLevel": "shell-1", "weight": 1}]},
        {"generatorId": "endless", "cacheReqSize": 6, "itemWeights": [{"itemId": 7, "weight": 1}]},
        {"generatorId": "breaks", "maxCapacity": 10, "generatorTemplateType": "Destroyable", "itemWeights": [{"groupIdAndLevel": "shell-1", "weight": 1}]}]})";

class OfflineBoard : public OfflineAnswers {
protected:
    OfflineBoard()
        : OfflineAnswers(
              kConfig,
              R"({"coreInfo": {"landProgress": {"landNumber": 1}}, "gameData": {"activeQuests": ["9", "1"]}, "social": {}})") {
    }
    void Place(int x, const char* generator, int outputs, int generated) {
        MergeItemTO& item = player->gameData->mergeItems.Add();
        item.position.Ensure().Set(x, 0);
        item.generatorInfo.Ensure().generatorId = generator;
        item.generatorInfo->generatedAmount = generated;
        for (int i = 0; i < outputs; ++i)
            item.generatorInfo->generatorOutputs.Add().groupIdAndLevelList.push_back("old-1");
    }
    size_t Outputs(size_t item) { return player->gameData->mergeItems[item].generatorInfo->generatorOutputs.size(); }
};

TEST_F(OfflineBoard, GeneratorsGetWhatTheyHoldRoomFor) {
    struct Row {
        const char* generator;
        int held, generated;
        size_t after;
    };
    const Row rows[] = {{"rests", 4, 0, 4},  {"rests", 1, 90, 4}, {"endless", 20, 90, 26},
                        {"breaks", 2, 7, 3}, {"breaks", 3, 7, 3}, {"none", 0, 0, 0}};
    ReqGetGeneratorCache request;
    for (const Row& row : rows) {
        const int x = static_cast<int>(player->gameData->mergeItems.size());
        Place(x, row.generator, row.held, row.generated);
        request.generatorPositions.Add().Set(x, 0);
    }
    request.generatorPositions.Add().Set(40, 0);
    const auto answer = Ask<RespGetGeneratorCache>(GameRequestType::GetGeneratorCache, request);
    EXPECT_EQ(answer->status, GetGeneratorCacheRespCode::NoError);
    EXPECT_EQ(answer->updatedGenerators.size(), 3u) << "full ones keep nobody waiting";
    for (size_t i = 0; i < std::size(rows); ++i) EXPECT_EQ(Outputs(i), rows[i].after) << rows[i].generator << i;
    request.generatorPositions.clear();
    request.generatorPositions.Add().Set(0, 0);
    EXPECT_EQ(Ask<RespGetGeneratorCache>(GameRequestType::GetGeneratorCache, request)->status,
              GetGeneratorCacheRespCode::NoItemCanBeGenerated);
}

// The player plays on while the answer is on its way. If the game ends before it arrives, its content is added to the
// record as that is by then.
TEST_F(OfflineBoard, WhatComesLateSpoilsNothing) {
    Place(0, "endless", 2, 0);
    Place(1, "rests", 0, 0);
    OfflineGame game{*config, *player, memory, kNowMs};
    ReqGetGeneratorCache request;
    for (const int x : {0, 1}) request.generatorPositions.Add().Set(x, 0);
    AnswerRequest(GameRequestType::GetGeneratorCache, protobuf::MessageWriter::ToBytes(request), game);
    AnswerRequest(GameRequestType::GetQuests, {}, game);
    PlayerGameDataTO& gameData = *player->gameData;
    gameData.mergeItems[0].generatorInfo->generatorOutputs.Erase(0);
    gameData.mergeItems[1].position->Set(2, 0);
    Place(1, "breaks", 1, 0);
    gameData.activeQuests = {"9"};  // "1" is delivered
    for (const RecordChange& change : game.owed) change(*player);
    EXPECT_EQ(Outputs(0), 7u);
    EXPECT_EQ(Outputs(1), 0u);
    EXPECT_EQ(Outputs(2), 1u) << "it is another generator";
    EXPECT_EQ(std::ranges::count(gameData.activeQuests, "1"), 0);
    EXPECT_EQ(gameData.activeQuests.size(), 3u);
}

TEST_F(OfflineBoard, QuestsComeFromTheLandAndNeverTwice) {
    const auto ask = [&] { return Ask<RespGetQuests>(GameRequestType::GetQuests, ReqGetQuests())->activeQuests; };
    auto quests = ask();
    ASSERT_EQ(quests.size(), 4u);
    EXPECT_EQ(quests[0], "9");
    EXPECT_EQ(quests[1], "1");
    EXPECT_EQ((std::set<std::string_view>{quests[2], quests[3]}), (std::set<std::string_view>{"5", "6"}));
    player->gameData->activeQuests = {"1", "5", "6"};
    EXPECT_EQ(ask().size(), 3u) << "the land has no more";
    player->gameData->activeQuests = {};
    player->coreInfo->landProgress->landNumber = 99;
    EXPECT_FALSE(ask().empty()) << "of a land that the game no longer has, guests come as on the one before";
}

TEST_F(OfflineBoard, MergesBringNothingAtFirstThenWhatWasDrawn) {
    player->gameData->mergeGeneratesItemIds = {7, 0};
    ReqGetMergeItemGenerationCache request;
    request.mergeGeneratesItemIdsBefore = player->gameData->mergeGeneratesItemIds;
    const auto more = Ask<RespGetMergeItemGenerationCache>(GameRequestType::GetMergeItemGenerationCache, request)
                          ->refilledMergeGeneratesItemIds;
    EXPECT_EQ(more.size(), 25u);
    EXPECT_EQ(std::ranges::count(more, 7), 10);
    EXPECT_EQ(more[14], 0);
    EXPECT_EQ(player->gameData->mergeGeneratesItemIds.size(), 27u);
}

TEST_F(OfflineBoard, WonItemsArePackedIntoOneCrate) {
    const auto pack = [&] {
        return Ask<RespPackRewardItemsToCrate>(GameRequestType::PackRewardItemsToCrate, ReqPackRewardItemsToCrate())
            ->status;
    };
    EXPECT_EQ(pack(), PackRewardItemsStatus::Error);
    protobuf::MergeFromJson(
        *player,
        R"({"gameData": {"rewardedItems": [{"groupIdAndLevel": "shell-1", "amount": 3}, {"groupIdAndLevel": "pearl-2", "amount": 1}]}})");
    EXPECT_EQ(pack(), PackRewardItemsStatus::NoError);
    ASSERT_EQ(player->gameData->crateHolder.size(), 1u);
    const MergeItemTO& crate = player->gameData->crateHolder[0];
    EXPECT_EQ(crate.generatorInfo->generatorOutputs.size(), 4u);
    EXPECT_EQ(crate.position->x, -1);
    EXPECT_EQ(pack(), PackRewardItemsStatus::Error) << "they are in the crate";
}

}  // namespace
