// What the player does on small boards. Cells are written row by row, "." is an empty one; behind an item's id stands
// its state: ! locked, ~ under sand, ^ to be seen under sand, # sand without an item, * in a bubble.
#include <sstream>

#include "game/board/ItemBubbleHandler.h"
#include "game/board/items/MergeItemService.h"
#include "model/PlayerCurrencyService.h"
#include "schema/board.h"
#include "schema/board_requests.h"
#include "schema/config.h"
#include "schema/config_types.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"
#include "schema/model_types.h"
#include "schema/progress.h"
#include "tests/model/ActionsTest.h"

namespace {

using Item = MergeItemService::Item;

constexpr std::string_view kStates = "!~^#*";

const char* const kConfig = R"({
    "root": {"mergeBoardConfig": {"width": 4, "height": 2, "genOnMergeExcludedGroupIds": ["x"]},
             "newPlayerConfig": {"levelThatAdPoolUnlocks": 99},
             "inventoryConfig": {"landRequired": 2, "unlockSlotsPrices": [
                 {"currencyTemplateId": "Premium", "amount": 5}, {"currencyTemplateId": "Premium", "amount": 8}]},
             "bubbleConfig": {"numberOfTopQuest": 1, "zeroEnergyChanceToGenBubble": 99,
                              "bubbleChanceConfigs": [{"minEnergy": 0, "chanceToGenBubble": -1}, {"minEnergy": 50, "chanceToGenBubble": 99}]},
             "crateCooldownConfig": {"oneOutputIncSeconds": 30, "capCooldownSeconds": 120}},
    "itemLevels": [{"groupIdAndLevel": "a-1", "id": 1, "rewardKeyForSale": "sale"}, {"groupIdAndLevel": "a-2", "id": 2, "bubbleId": "small"},
                   {"groupIdAndLevel": "a-3", "id": 3}, {"groupIdAndLevel": "b-1", "id": 4}, {"groupIdAndLevel": "x-1"},
                   {"groupIdAndLevel": "x-2"}, {"groupIdAndLevel": "part-1"},
                   {"groupIdAndLevel": "part-2", "itemType": "Generator", "generatorId": "shop"},
                   {"groupIdAndLevel": "nest-1", "itemType": "Generator", "generatorId": "nest"},
                   {"groupIdAndLevel": "crate-1", "itemType": "Generator", "generatorId": "crate", "useCooldownSeconds": 60,
                    "applyDynamicCooldown": true, "costToRemoveCooldown": {"currencyTemplateId": "Premium", "amount": 3}},
                   {"groupIdAndLevel": "crate-2", "itemType": "Generator", "generatorId": "crate", "useCooldownSeconds": 60},
                   {"groupIdAndLevel": "coin-1", "itemType": "GainCurrency", "rewardKeyForGainCurrency": "few",
                    "additionalRewardKeyForGainCurrency": "gem"},
                   {"groupIdAndLevel": "fruit-1", "id": 6, "itemType": "GainCurrency", "rewardKeyForGainCurrency": "fruit"},
                   {"groupIdAndLevel": "ring-1", "id": 7, "itemType": "GainCurrency", "rewardKeyForGainCurrency": "ring"},
                   {"groupIdAndLevel": "piece-1", "id": 5, "itemType": "GainCurrency", "rewardKeyForGainCurrency": "piece"}],
    "generators": [{"generatorId": "shop", "itemWeights": [{"groupIdAndLevel": "A-1", "weight": 1}],
                    "initialOutputs": [{"groupIdAndLevelList": ["a-1"]}, {"groupIdAndLevelList": ["b-1"]}]},
                   {"generatorId": "nest", "generatorTemplateType": "Destroyable", "maxCapacity": 2},
                   {"generatorId": "crate", "generatorTemplateType": "Crate"}],
    "bubbles": [{"bubbleId": "small", "cooldownMins": 5, "cooldownTransformToGroupIdAndLevel": "coin-1",
                 "costToBreak": {"currencyTemplateId": "Premium", "amount": 4}}],
    "currencies": [{"id": "Standard"}, {"id": "Premium", "currencyType": "Premium"}, {"id": "LottoFruit1", "currencyType": "LottoFruit"},
                   {"id": "JigsawEvent", "currencyType": "JigsawEvent"}],
    "metaGames": [{"@FruitLottoTournamentMetaGameTemplate": {"id": "lotto", "associatedCurrencies": ["LottoFruit1"], "schedule": {"startTime": "01/01/2020 00:00:00", "endTime": "01/01/2099 00:00:00"},
                    "columnRewards": [{"level": 1, "cost": [{"currencyTemplateId": "LottoFruit1", "amount": 5}]},
                                      {"level": 2, "cost": [{"currencyTemplateId": "LottoFruit1", "amount": 8}]}]}},
                  {"@BingoTournamentMetaGameTemplate": {"id": "bingo", "associatedCurrency": "Ring", "currencyAmountRequiredToCallBingo": 2, "schedule": {"startTime": "01/01/2020 00:00:00", "endTime": "01/01/2099 00:00:00"}}},
                  {"@JigsawLottoTournamentMetaGameTemplate": {"id": "jigsaw", "associatedCurrency": "JigsawEvent", "width": 5, "height": 6, "schedule": {"startTime": "01/01/2020 00:00:00", "endTime": "01/01/2099 00:00:00"}}}],
    "quests": [{"questId": "poor", "itemLevelsRequired": ["a-3"], "rewardKeys": ["sale"]},
               {"questId": "rich", "itemLevelsRequired": ["x-2", "a-3"], "rewardKeys": ["gem", "few"]},
               {"questId": "best", "itemLevelsRequired": ["x-2"], "rewardKeys": ["many"]}],
    "rewardMatrix": [{"rewardIdAndLandOrder": "many", "currencyTemplateId": "Standard", "amount": 99},
                     {"rewardIdAndLandOrder": "sale", "currencyTemplateId": "Standard", "amount": 7},
                     {"rewardIdAndLandOrder": "few", "currencyTemplateId": "Standard", "amount": 10},
                     {"rewardIdAndLandOrder": "fruit", "currencyTemplateId": "LottoFruit1", "amount": 1},
                     {"rewardIdAndLandOrder": "ring", "currencyTemplateId": "Ring", "amount": 1},
                     {"rewardIdAndLandOrder": "piece", "currencyTemplateId": "JigsawEvent", "amount": 1},
                     {"rewardIdAndLandOrder": "gem", "currencyTemplateId": "Premium", "amount": 1}]})";

class BoardActionsTest : public ActionsTest {
protected:
    BoardActionsTest()
        : ActionsTest(kConfig, R"({"coreInfo": {"landProgress": {"landNumber": 5}}, "stats": {},
                                 "gameData": {"inventorySlotAmount": 2}})") {}

    void Set(const std::string& cells) {
        gameData.mergeItems.clear();
        std::istringstream words(cells);
        std::string word;
        for (int i = 0; words >> word; ++i) {
            if (word == ".") continue;
            const size_t state = kStates.find(word.back());
            if (state != kStates.npos) word.pop_back();
            Item item = context.Config().GetMergeItemLevelById(word)->CreateMergeItemTO(i % 4, i / 4);
            board.InitNewGeneratorInfo(*item);
            constexpr MergeItemStatus kStatus[] = {MergeItemStatus::Locked, MergeItemStatus::CoveredBySand,
                                                   MergeItemStatus::CoveredOpenBySand,
                                                   MergeItemStatus::CoveredBlankBySand, MergeItemStatus::Open};
            if (state != kStates.npos) item->mergeItemStatus = kStatus[state];
            if (state == 4) item->bubbleStartTime = Now();
            gameData.mergeItems.Add(item);
        }
        gameData.mergeGeneratesItemIds.assign(20, 0);
        board.RefreshMergeItemGrid();
    }
    std::string Cells() const {
        std::string text;
        for (int i = 0; i < 8; ++i) {
            const Item item = board.GetMergeItem(Position(i % 4, i / 4));
            text += i ? " " : "";
            if (!item) {
                text += ".";
                continue;
            }
            text += item->groupIdAndLevel();
            if (item->bubbleStartTime) text += "*";
            if (item->mergeItemStatus == MergeItemStatus::Locked) text += "!";
            if (item->mergeItemStatus == MergeItemStatus::CoveredBySand) text += "~";
            if (item->mergeItemStatus == MergeItemStatus::CoveredOpenBySand) text += "^";
            if (item->mergeItemStatus == MergeItemStatus::CoveredBlankBySand) text += "#";
        }
        return text;
    }
    Item At(int cell) const { return board.GetMergeItem(Position(cell % 4, cell / 4)); }
    DropResult Drop(int from, int to) { return board.DropItem(At(from), Position(to % 4, to / 4)).result; }
    int64_t& Balance(CurrencyType type) {
        return context.playerCurrencyService->GetCurrency(*context.player->coreInfo, type)->amount;
    }

    MergeItemService& board = *context.mergeItemService;
    PlayerGameDataTO& gameData = *context.player->gameData;
};

}  // namespace

TEST_F(BoardActionsTest, ADropMergesChangesPlacesMovesOrDoesNothing) {
    using enum DropResult;
    const struct {
        const char* what;
        const char* before;
        int from, to;
        DropResult result;
        const char* after;
    } cases[] = {
        {"to a free cell", "a-1 . . . . . . .", 0, 6, Moved, ". . . . . . a-1 ."},
        {"onto its like", "a-1 a-1 . . . . . .", 0, 1, Merged, ". a-2 . . . . . ."},
        {"onto a stuck one of its kind", "a-1 a-1! . . . . . .", 0, 1, Merged, ". a-2 . . . . . ."},
        {"a stuck one", "a-1! a-1 . . . . . .", 0, 1, Refused, "a-1! a-1 . . . . . ."},
        {"onto another stuck one", "a-1 b-1! . . . . . .", 0, 1, Refused, "a-1 b-1! . . . . . ."},
        {"onto another", "a-1 b-1 . . . . . .", 0, 1, Swapped, "b-1 a-1 . . . . . ."},
        {"the last levels", "a-3 a-3 . . . . . .", 0, 1, Swapped, "a-3 a-3 . . . . . ."},
        {"onto sand", "a-1 a-1~ . . . . . .", 0, 1, Refused, "a-1 a-1~ . . . . . ."},
        {"a bubble", "a-1* a-1 . . . . . .", 0, 1, Swapped, "a-1 a-1* . . . . . ."},
        {"beside covers", "a-1 a-1 b-1~ b-1~ . a-1# . .", 0, 1, Merged, ". a-2 b-1! b-1~ . . . ."},
        {"beside a shop", "a-1 a-1 part-2~ . . b-1^ . .", 0, 1, Merged, ". a-2 part-2 . . b-1 . ."},
        {"onto itself", "a-1 . . . . . . .", 0, 0, Refused, "a-1 . . . . . . ."},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.what);
        Set(row.before);
        EXPECT_EQ(Drop(row.from, row.to), row.result);
        EXPECT_EQ(Cells(), row.after);
        board.SendMoveOrGenerateMergeItemsAudit();
        EXPECT_EQ(Heard().size(), row.result == Refused ? 0u : 1u);
    }
    Set("a-1 . . . . . . .");
    EXPECT_EQ(board.DropItem(At(0), Position(4, 0)).result, Refused) << "off the board";
}

TEST_F(BoardActionsTest, MergedPartsBecomeAShopThatHasSomethingToGive) {
    Set("part-1 part-1 . . . . . .");
    Balance(CurrencyType::Energy) = 1;
    Drop(0, 1);
    EXPECT_EQ(At(1)->generatorInfo->generatorOutputs.size(), 2u);
    EXPECT_EQ(board.DispenseItem(At(1)).result, DispenseResult::Placed);
    EXPECT_EQ(Cells(), "a-1 part-2 . . . . . .");
    EXPECT_EQ(board.DispenseItem(At(1)).result, DispenseResult::OutOfEnergy);
    EXPECT_EQ(At(1)->generatorInfo->generatorOutputs.size(), 1u);
}

TEST_F(BoardActionsTest, EnergyIsTakenOnlyForWhatIsPlaced) {
    const struct {
        const char* cells;
        const char* output;
        DispenseResult result;
    } cases[] = {{"part-2 . . . . . . .", "a-1", DispenseResult::Placed},
                 {"part-2 . . . . . . .", "gone-1", DispenseResult::NoOutputs},
                 {"part-2 . . . . . . .", nullptr, DispenseResult::NoOutputs},
                 {"part-2 b-1 b-1 b-1 b-1 b-1 b-1 b-1", "a-1", DispenseResult::GridFull},
                 {"part-2! . . . . . . .", "a-1", DispenseResult::Waiting}};
    for (const auto& row : cases) {
        SCOPED_TRACE(row.output ? row.output : "none");
        Set(row.cells);
        Balance(CurrencyType::Energy) = 5;
        auto& outputs = At(0)->generatorInfo->generatorOutputs;
        outputs.clear();
        if (row.output) outputs.Add().groupIdAndLevelList.emplace_back(row.output);
        EXPECT_EQ(board.DispenseItem(At(0)).result, row.result);
        EXPECT_EQ(Balance(CurrencyType::Energy), row.result == DispenseResult::Placed ? 4 : 5);
    }
}

// The answer tells the whole new queue, or only what is added to it.
TEST_F(BoardActionsTest, WhatIsTakenBeforeMoreOutputsComeIsNotGivenTwice) {
    const char* const answers[] = {
        R"({"outputIncrease": [{"position": {}, "generatorInfo": {"generatorOutputs": [{"groupIdAndLevelList": ["a-2"]}]}}]})",
        R"({"updatedGenerators": [{"position": {}, "generatorInfo": {"generatorOutputs": [
               {"groupIdAndLevelList": ["a-1"]}, {"groupIdAndLevelList": ["b-1"]}, {"groupIdAndLevelList": ["a-2"]}]}}]})"};
    server->trouble.isSilent = true;
    for (const char* answer : answers) {
        SCOPED_TRACE(answer);
        Set("part-2 . . . . . . .");
        Balance(CurrencyType::Energy) = 5;
        bool isOver = false;
        board.AskForOutputs({At(0)}, Unowned([&] { isOver = true; }));
        EXPECT_EQ(board.DispenseItem(At(0)).result, DispenseResult::Placed);
        server->lastCommand->ReceivedResponseBodyPayload(
            protobuf::MessageWriter::ToBytes(*FromJson<RespGetGeneratorCache>(answer)));
        EXPECT_TRUE(isOver);
        while (board.DispenseItem(At(0)).result == DispenseResult::Placed) {
        }
        EXPECT_EQ(Cells(), "part-2 b-1 . . a-1 a-2 . .");
    }
}

TEST_F(BoardActionsTest, ABonusComesToTheNearestCellUnlessABubbleDid) {
    Set("a-1 a-1 . . . . . .");
    gameData.mergeGeneratesItemIds[0] = 4;
    Drop(0, 1);
    board.PostSuccessfulMergeActions(At(1));
    EXPECT_EQ(Cells(), "b-1 a-2 . . . . . .") << "of equally near ones the leftmost";
    EXPECT_EQ(At(0)->mergeItemSource, MergeItemSource::MergeGen);
    EXPECT_EQ(gameData.mergeGeneratesItemIds.size(), 19u);

    const struct {
        int32_t item;
        bool isEventRunning;
        int64_t pieces;
        bool comes;
    } cases[] = {
        {5, true, 29, true}, {5, true, 30, false}, {5, false, 0, false}, {6, true, 30, true}, {6, false, 0, false}};
    for (const auto& row : cases) {
        Set("a-1 a-1 . . . . . .");
        context.player->coreInfo->timeStartMetaGames = row.isEventRunning;
        Balance(CurrencyType::JigsawEvent) = row.pieces;
        gameData.mergeGeneratesItemIds[0] = row.item;
        Drop(0, 1);
        board.PostSuccessfulMergeActions(At(1));
        EXPECT_EQ(static_cast<bool>(At(0)), row.comes) << row.item << " with " << row.pieces << " pieces";
    }

    board.onItemMerged.Add({&context, [&](Item merged) { board.TrySpawnBubbleMergeItem(merged, "a-2"); }});
    Set("a-1 a-1 . . . . . .");
    Drop(0, 1);
    board.PostSuccessfulMergeActions(At(1));
    EXPECT_EQ(Cells(), "a-2* a-2 . . . . . .");
    EXPECT_EQ(gameData.mergeGeneratesItemIds.size(), 20u);
}

TEST_F(BoardActionsTest, ABubbleIsBoughtFreeOrBecomesSomethingElse) {
    Set("a-2* a-2 . . . . . .");
    Balance(CurrencyType::Premium) = 3;
    EXPECT_EQ(board.TryRemoveBubble(At(0)), PayResult::NotEnoughCurrency);
    EXPECT_EQ(Drop(0, 1), DropResult::Swapped);
    Balance(CurrencyType::Premium) = 4;
    EXPECT_EQ(board.TryRemoveBubble(At(1)), PayResult::Done);
    EXPECT_EQ(Balance(CurrencyType::Premium), 0);
    EXPECT_EQ(board.TryRemoveBubble(At(1)), PayResult::Refused) << "it is one no longer";
    EXPECT_EQ(Drop(0, 1), DropResult::Merged);

    Set("a-2* a-2 . . . . . .");
    EXPECT_EQ(board.GetBubbleEndTime(*At(0)) - At(0)->bubbleStartTime, 300'000);
    EXPECT_TRUE(board.TransformBubble(At(0)));
    EXPECT_EQ(Cells(), "coin-1 a-2 . . . . . .");
}

TEST_F(BoardActionsTest, RewardCratesWaitInTheHolderUnlessTheirCellIsFree) {
    Set("a-1 . . . . . . .");
    protobuf::MessageList<MergeItemTO> crates;
    const Position cells[] = {{-1, -1}, {3, -2}, {2, 1}, {0, 0}};
    for (const Position& cell : cells) {
        crates.Add(context.Config().GetMergeItemLevelById("crate-1")->CreateMergeItemTO(cell.x, cell.y));
        board.InitNewGeneratorInfo(crates[crates.size() - 1]);
    }
    crates.Add(context.Config().GetMergeItemLevelById("a-1")->CreateMergeItemTO(3, 0));  // is no crate
    board.CreateMergeItemCrates(crates);
    EXPECT_EQ(Cells(), "a-1 . . . . . crate-1 .");
    ASSERT_EQ(gameData.crateHolder.size(), 3u);
    gameData.crateHolder[2].level = 2;
    EXPECT_TRUE(board.AddNextCrateToGridFromHolder());
    EXPECT_EQ(Cells(), "a-1 crate-2 . . . . crate-1 .") << "the last one first";
    EXPECT_EQ(gameData.crateHolder[1].level, 1) << "and it waits no longer";
    Set("a-1 a-1 a-1 a-1 a-1 a-1 a-1 a-1");
    EXPECT_FALSE(board.AddNextCrateToGridFromHolder());
    EXPECT_EQ(gameData.crateHolder.size(), 2u);
}

TEST_F(BoardActionsTest, MergedCratesHoldWhatBothHeld) {
    Set("crate-1 crate-1 . . . . . .");
    for (int cell : {0, 1}) At(cell)->generatorInfo->generatorOutputs.Add().groupIdAndLevelList.emplace_back("a-1");
    EXPECT_EQ(Drop(0, 1), DropResult::Merged);
    EXPECT_EQ(At(1)->generatorInfo->generatorOutputs.size(), 2u);
}

TEST_F(BoardActionsTest, ACrateWaitsByItsContentsAndTheFirstIsOpenedForNothing) {
    Set("crate-1 crate-1 crate-2 . . . . .");
    auto& outputs = At(0)->generatorInfo->generatorOutputs;
    for (int i = 0; i < 3; ++i) outputs.Add();
    const ItemLevelTemplate& level = *context.Config().GetMergeItemLevelById("crate-1");
    EXPECT_EQ(board.GetUseCooldownSeconds(*At(0), level), 120);
    EXPECT_EQ(board.GetUseCooldownSeconds(*At(1), level), 60);
    EXPECT_EQ(board.GetUseCooldownSeconds(*At(2), *context.Config().GetMergeItemLevelById("crate-2")), 60);

    EXPECT_TRUE(board.CanGoIntoInventory(*At(0)));
    EXPECT_TRUE(board.StartItemCooldown(At(0)));
    EXPECT_FALSE(board.StartItemCooldown(At(0)));
    EXPECT_FALSE(board.CanGoIntoInventory(*At(0)));
    EXPECT_EQ(board.DispenseItem(At(0)).result, DispenseResult::Waiting);
    At(0)->useCooldownStartTime -= 121'000;
    EXPECT_TRUE(board.CanItemBeUsed(*At(0)));
    EXPECT_TRUE(board.CanGoIntoInventory(*At(0)));

    EXPECT_EQ(board.TryRemoveMergeItemCooldown(At(1)), PayResult::Done);
    EXPECT_TRUE(board.CanItemBeUsed(*At(1)));
    EXPECT_EQ(board.TryRemoveMergeItemCooldown(At(1)), PayResult::Refused) << "it is open";
    At(0)->useCooldownStartTime = Now();
    EXPECT_EQ(board.TryRemoveMergeItemCooldown(At(0)), PayResult::NotEnoughCurrency);
}

TEST_F(BoardActionsTest, TheBackpackTakesWhatIsFreeAndGivesItBack) {
    Set("a-1 a-2 b-1 a-1! a-2* . . .");
    const Item first = At(0), second = At(1);
    EXPECT_FALSE(board.MoveItemFromGridToInventory(At(3)));
    EXPECT_FALSE(board.MoveItemFromGridToInventory(At(4)));
    EXPECT_TRUE(board.MoveItemFromGridToInventory(first));
    EXPECT_TRUE(board.MoveItemFromGridToInventory(second));
    EXPECT_FALSE(board.MoveItemFromGridToInventory(At(2))) << "it is full";
    EXPECT_EQ(board.BuyInventorySlot(), PayResult::NotEnoughCurrency);
    Balance(CurrencyType::Premium) = 5;
    EXPECT_EQ(board.BuyInventorySlot(), PayResult::Done);
    Balance(CurrencyType::Premium) = 7;
    EXPECT_EQ(board.BuyInventorySlot(), PayResult::NotEnoughCurrency) << "the next one costs more";
    Balance(CurrencyType::Premium) = 8;
    EXPECT_EQ(board.BuyInventorySlot(), PayResult::Done);
    EXPECT_EQ(board.BuyInventorySlot(), PayResult::Refused) << "no price is left";
    EXPECT_TRUE(board.MoveItemFromGridToInventory(At(2)));
    EXPECT_EQ(Cells(), ". . . a-1! a-2* . . .");
    Heard();
    EXPECT_TRUE(board.MoveItemFromInventoryToGrid(second));
    EXPECT_EQ(Cells(), "a-2 . . a-1! a-2* . . .");
    board.SendMoveOrGenerateMergeItemsAudit();
    EXPECT_NE(Heard().at(0).find(R"("from": {"x": -1, "y": 1})"), std::string::npos);
    context.player->coreInfo->landProgress->landNumber = 1;
    EXPECT_FALSE(board.MoveItemFromGridToInventory(second)) << "it is not unlocked";
}

TEST_F(BoardActionsTest, ItemsAreUsedAndSoldForTheirRewards) {
    Set("coin-1 a-1 b-1 . . . . .");
    EXPECT_TRUE(board.UseCurrencyItem(At(0)));
    EXPECT_TRUE(board.SellItem(At(1)));
    EXPECT_EQ(Balances(), "Standard 17, Premium 1");
    ExpectNoChange("neither", [&] {
        EXPECT_FALSE(board.UseCurrencyItem(At(2)));
        EXPECT_FALSE(board.SellItem(At(2)));
    });
    EXPECT_EQ(Cells(), ". . b-1 . . . . .");
}

// Of an event's currency nobody gets more than the event takes, and nothing once it is over.
TEST_F(BoardActionsTest, ItemsOfEventsAreUsedWhileTheEventWantsThem) {
    const struct {
        const char* itemId;
        CurrencyType type;
        int64_t held;
        bool isRunning;
        ItemUse use;
    } cases[] = {{"fruit-1", CurrencyType::LottoFruit, 7, true, ItemUse::Possible},
                 {"fruit-1", CurrencyType::LottoFruit, 8, true, ItemUse::CannotCarryMore},
                 {"fruit-1", CurrencyType::LottoFruit, 0, false, ItemUse::EventOver},
                 {"piece-1", CurrencyType::JigsawEvent, 29, true, ItemUse::Possible},
                 {"piece-1", CurrencyType::JigsawEvent, 30, true, ItemUse::AllIsWon},
                 {"piece-1", CurrencyType::JigsawEvent, 0, false, ItemUse::EventOver}};
    const Shared<GameConfig> running = context.Config().Clone();
    Shared<GameConfig> over = context.Config().Clone();
    over->metaGames.Clear();
    context.player->coreInfo->timeStartMetaGames = 1;
    for (const auto& row : cases) {
        SCOPED_TRACE(std::string(row.itemId) + " " + std::to_string(row.held));
        context.gameConfigHandler->Use(row.isRunning ? running : over);
        Set(row.itemId);
        Balance(row.type) = row.held;
        const bool isUsed = row.use == ItemUse::Possible;
        EXPECT_EQ(board.UseOf(*At(0)), row.use);
        EXPECT_EQ(board.UseCurrencyItem(At(0)), isUsed);
        EXPECT_EQ(Balance(row.type), row.held + isUsed);
    }
}

TEST_F(BoardActionsTest, RingsStayForTheNextBingoOnceTheCardIsFull) {
    context.player->coreInfo->timeStartMetaGames = 1;
    context.player->coreInfo->metaGameProgress.Ensure("bingo", &MetaGameProgress::id);
    Set("ring-1 ring-1 ring-1 . . . . .");
    EXPECT_TRUE(board.UseCurrencyItem(At(0)));
    EXPECT_TRUE(board.UseCurrencyItem(At(1)));
    ExpectNoChange("nobody has called yet", [&] { EXPECT_FALSE(board.UseCurrencyItem(At(2))); });
    Set("a-1 a-1 . . . . . .");
    gameData.mergeGeneratesItemIds[0] = 7;
    Drop(0, 1);
    board.PostSuccessfulMergeActions(At(1));
    EXPECT_EQ(Cells(), ". a-2 . . . . . .") << "no more of them come";
}

// With less than ten left the server is asked for more, once.
TEST_F(BoardActionsTest, TheServerDrawsBonusesAhead) {
    Set("a-1 a-1 a-1 a-1 . . . .");
    gameData.mergeGeneratesItemIds.assign(11, 0);
    const size_t stored =
        static_cast<size_t>(context.Config().root->mergeBoardConfig->numberOfMergeGenerationResultsToStore);
    const auto merge = [&](int from, int to) {
        Drop(from, to);
        board.PostSuccessfulMergeActions(At(to));
    };
    merge(0, 1);
    EXPECT_EQ(gameData.mergeGeneratesItemIds.size(), 10u);
    merge(2, 3);
    EXPECT_EQ(gameData.mergeGeneratesItemIds.size(), 9u);
    run.Advance(2);
    EXPECT_GT(gameData.mergeGeneratesItemIds.size(), stored);
}

TEST_F(BoardActionsTest, WhatCanBeMadeByMerging) {
    const struct {
        const char* cells;
        bool canMakeLevel3, hasMoves;
    } cases[] = {{"a-2 a-2 . . . . . .", true, true},
                 {"a-2 a-1 a-1 . . . . .", true, true},
                 {"a-2 a-1 a-1! . . . . .", true, true},
                 {"a-1 . . . . . . .", false, true},
                 {"a-1 b-1 a-2 x-1 a-1! b-1 b-1 b-1", true, true},
                 {"a-1 b-1 a-2 x-1 a-1~ b-1 b-1 b-1", false, false}};
    for (const auto& row : cases) {
        SCOPED_TRACE(row.cells);
        Set(row.cells);
        EXPECT_EQ(board.CanPlayerCreateByMerging(*context.Config().GetMergeItemLevelById("a-3")), row.canMakeLevel3);
        EXPECT_EQ(board.AnyPossibleMoves(), row.hasMoves);
    }
    EXPECT_EQ(board.FindGeneratorForGroup("a")->groupIdAndLevel, "part-2");
    EXPECT_FALSE(board.FindGeneratorForGroup("b"));
}

TEST_F(BoardActionsTest, BubblesLeadTowardsTheBestPaidQuests) {
    const struct {
        const char* what;
        std::vector<const char*> quests;
        int energy;
        const char* tracked;
        bool hasBubble;
    } cases[] = {{"the quest asks for a better one", {"poor", "rich"}, 0, "", true},
                 {"another pays more", {"rich", "best"}, 0, "", false},
                 {"no quest wants it", {}, 0, "", false},
                 {"a quest has one already", {"rich"}, 0, "a-2", false},
                 {"little energy", {"rich"}, 50, "", false},
                 {"much energy", {"rich"}, 51, "", true}};
    for (const auto& row : cases) {
        SCOPED_TRACE(row.what);
        gameData.activeQuests.assign(row.quests.begin(), row.quests.end());
        Set("a-1 a-1 . . . . . .");
        Balance(CurrencyType::Energy) = row.energy;
        const ItemBubbleHandler bubbles(context, [&] { return ItemBubbleHandler::ItemIds{row.tracked}; });
        Drop(0, 1);
        board.PostSuccessfulMergeActions(At(1));
        EXPECT_EQ(Cells(), row.hasBubble ? "a-2* a-2 . . . . . ." : ". a-2 . . . . . .");
    }
    Set("a-1 a-1 a-1 a-1 . . . .");
    const ItemBubbleHandler bubbles(context, [] { return ItemBubbleHandler::ItemIds(); });
    for (const int cell : {0, 2}) {
        Drop(cell, cell + 1);
        board.PostSuccessfulMergeActions(At(cell + 1));
    }
    EXPECT_EQ(std::ranges::count(Cells(), '*'), 2) << "each merge may leave one";
}
