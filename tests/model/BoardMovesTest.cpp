// Long play on the real tables, with a server that counts along.
#include "engine/device/Device.h"
#include "model/MergeItemService.h"
#include "schema/model_types.h"
#include "tests/model/BoardServer.h"

namespace {

using Item = MergeItemService::Item;

class BoardMovesTest : public RulesTest {
protected:
    BoardMovesTest()
        : RulesTest(nullptr, R"({"coreInfo": {"landProgress": {"landNumber": 12},
              "currencies": [{"currencyTemplateId": "Energy", "amount": 1000000},
                             {"currencyTemplateId": "Premium", "amount": 300}]},
              "gameData": {"inventorySlotAmount": 4}, "stats": {}})") {}

    Item NewItem(std::string_view itemId, int cell, MergeItemStatus status) {
        Item item = context.Config().GetMergeItemLevelById(itemId)->CreateMergeItemTO(cell % board.Width(),
                                                                                      cell / board.Width());
        board.InitNewGeneratorInfo(*item);
        item->mergeItemStatus = status;
        return item;
    }
    Item AnyOf(const protobuf::MessageList<MergeItemTO>& items) const {
        return items.empty() ? Item() : items.At(static_cast<size_t>(Random::Below(static_cast<int>(items.size()))));
    }

    void FillBoard();
    void Refill();
    void MakeMove();
    void ExpectOneItemInEachCell() const;

    MergeItemService& board = *context.mergeItemService;
    BoardServer& server = context.StartGameService<BoardServer>();
    PlayerGameDataTO& gameData = *context.player->gameData;
};

void BoardMovesTest::FillBoard() {
    const char* const items[] = {"b-1", "b-1", "b-2", "tools-1", "tools-1", "spawn1-1", "spawn1-1", "spawn2-1"};
    for (int cell = 0; cell < board.Width() * board.Height(); ++cell) {
        const int cover = Random::Below(12);
        const auto status = cover < 8 ? static_cast<MergeItemStatus>(cover) : MergeItemStatus::Open;
        if (cover < 11) board.AddMergeItem(NewItem(items[cell % 8], cell, status));
    }
}

// The server would: outputs, and what merges will bring.
void BoardMovesTest::Refill() {
    while (gameData.mergeGeneratesItemIds.size() < 20) {
        const auto* bonus = context.Config().GetMergeItemLevelById(Random::Below(2) ? "coins-1" : "energy-1");
        gameData.mergeGeneratesItemIds.push_back(Random::Below(8) ? 0 : bonus->id);
        gameData.mergeGainAdsCurrencySuccesses.push_back(false);
    }
}

void BoardMovesTest::MakeMove() {
    Item item = AnyOf(gameData.mergeItems);
    const int kind = Random::Below(100);
    if (!item) {
        board.AddNextCrateToGridFromHolder();
    } else if (kind < 55) {
        // Mostly onto its like: what falls at random hardly ever meets it.
        Item other = AnyOf(gameData.mergeItems);
        for (int i = 0; i < 20 && !other->CanMerge(*item, context.Config()); ++i) other = AnyOf(gameData.mergeItems);
        const Position free(Random::Below(board.Width()), Random::Below(board.Height()));
        const auto drop = board.DropItem(item, kind < 10 ? free : *other->position);
        if (drop.result != DropResult::Merged) return;
        if (Random::Below(5) == 0) board.TrySpawnBubbleMergeItem(drop.receiver, "b-4");
        board.PostSuccessfulMergeActions(drop.receiver);
    } else if (kind < 80) {
        if (!item->IsGenerator()) return;
        if (item->generatorInfo->generatorOutputs.empty() && !item->IsCrate(context.Config())) {
            board.SendMoveOrGenerateMergeItemsAudit();
            auto output = protobuf::Make<GeneratorOutputTO>();
            output->groupIdAndLevelList.emplace_back(Random::Below(2) ? "b-1" : "tools-1");
            item->generatorInfo->generatorOutputs.Add(output);
            server.AddOutputs(*item, *output);
        }
        board.DispenseItem(item);
        if (board.IsUsedUp(*item)) board.DestroyGenerator(item);
    } else if (kind < 84) {
        board.MoveItemFromGridToInventory(item);
    } else if (kind < 88) {
        if (Item stored = AnyOf(gameData.inventoryMergeItems)) board.MoveItemFromInventoryToGrid(stored);
    } else if (kind < 92) {
        if (item->level > 3 || Random::Below(8) == 0) board.SellItem(item);
    } else if (kind < 94) {
        board.UseCurrencyItem(item, nullptr);
    } else if (kind < 96) {
        if (Random::Below(2) == 0)
            board.TryRemoveBubble(item);
        else if (item->bubbleStartTime)
            board.TransformBubble(item);
    } else if (kind < 97) {
        board.StartItemCooldown(item);
        board.TryRemoveMergeItemCooldown(item);
    } else if (kind < 98) {
        protobuf::MessageList<MergeItemTO> crates;
        crates.Add(NewItem("crate-1", 0, MergeItemStatus::Open)).position->Set(-1, -1);
        board.CreateMergeItemCrates(crates);
        board.AddNextCrateToGridFromHolder();
    } else {
        board.SendMoveOrGenerateMergeItemsAudit();
    }
}

void BoardMovesTest::ExpectOneItemInEachCell() const {
    std::set<const MergeItemTO*> seen;
    for (const MergeItemTO& item : gameData.mergeItems) {
        EXPECT_EQ(board.GetMergeItem(*item.position).get(), &item) << item.ToString();
        EXPECT_TRUE(seen.insert(&item).second) << "twice: " << item.ToString();
    }
    EXPECT_EQ(static_cast<int>(seen.size()) + board.NumEmptyGridSpaces(), board.Width() * board.Height());
}

}  // namespace

TEST_F(BoardMovesTest, AHundredThousandMovesLoseAndDoubleNothing) {
    FillBoard();
    server.Begin(context);
    board.RefreshMergeItemGrid();
    for (int i = 0; i < 100'000 && !HasFailure(); ++i) {
        SCOPED_TRACE(i);
        Refill();
        MakeMove();
        if (i % 100 != 0) continue;
        ExpectOneItemInEachCell();
        board.SendMoveOrGenerateMergeItemsAudit();
        server.ExpectSameAs(*context.player);
    }
    for (const auto kind :
         {GameAuditChangeType::MoveOrGenerateMergeItems, GameAuditChangeType::SellItem, GameAuditChangeType::UseItem,
          GameAuditChangeType::BubblePayToBreak, GameAuditChangeType::BubbleExpireToTransform}) {
        EXPECT_GT(server.heard[kind], 10) << protobuf::NameOf(kind);
    }
}
