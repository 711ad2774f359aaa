// Long play on the real tables, with a server that counts along.
#include <set>

#include "schema/audit_types.h"
#include "tests/model/BoardMoves.h"
#include "tests/model/BoardServer.h"

namespace {

class BoardMovesTest : public ActionsTest {
protected:
    BoardMovesTest()
        : ActionsTest(nullptr, R"({"coreInfo": {"landProgress": {"landNumber": 12},
              "currencies": [{"currencyTemplateId": "Energy", "amount": 1000000},
                             {"currencyTemplateId": "Premium", "amount": 300}]},
              "gameData": {"inventorySlotAmount": 4}, "stats": {}})") {}

    void ExpectOneItemInEachCell() const;
    Shared<MergeItemTO> Lay(const char* itemId, int32_t x);  // the board shows it after its next refresh

    MergeItemService& board = *context.mergeItemService;
    BoardServer& server = context.StartGameService<BoardServer>();
    PlayerGameDataTO& gameData = *context.player->gameData;
};

void BoardMovesTest::ExpectOneItemInEachCell() const {
    std::set<const MergeItemTO*> seen;
    for (const MergeItemTO& item : gameData.mergeItems) {
        EXPECT_EQ(board.GetMergeItem(*item.position).get(), &item) << item.ToString();
        EXPECT_TRUE(seen.insert(&item).second) << "twice: " << item.ToString();
    }
    EXPECT_EQ(static_cast<int>(seen.size()) + board.NumEmptyGridSpaces(), board.Width() * board.Height());
}

Shared<MergeItemTO> BoardMovesTest::Lay(const char* itemId, int32_t x) {
    Shared<MergeItemTO> item = context.Config().GetMergeItemLevelById(itemId)->CreateMergeItemTO(x, 0);
    board.InitNewGeneratorInfo(*item);
    gameData.mergeItems.Add(item);
    return item;
}

}  // namespace

TEST_F(BoardMovesTest, WhatWasStoredBeforeANewRecordCameIsToldNoMore) {
    Shared<MergeItemTO> generator = Lay("spawn2-1", 0), other = Lay("b-1", 1);
    board.RefreshMergeItemGrid();
    ASSERT_TRUE(board.MoveItemFromGridToInventory(generator));
    server.Begin(context);
    board.RefreshMergeItemGrid();
    ASSERT_TRUE(board.MoveItemFromGridToInventory(other));
    board.SendMoveOrGenerateMergeItemsAudit();
    server.ExpectSameAs(*context.player);
}

TEST_F(BoardMovesTest, OutputsForAGeneratorThatWasStoredTouchNoOther) {
    Shared<MergeItemTO> generator = Lay("spawn2-1", 0), other = Lay("b-1", 1), third = Lay("b-2", 2);
    server.Begin(context);
    board.RefreshMergeItemGrid();
    ASSERT_TRUE(board.MoveItemFromGridToInventory(generator));
    board.DropItem(other, Position(0, 0));
    board.SendMoveOrGenerateMergeItemsAudit();
    generator->generatorInfo->generatorOutputs.Add().groupIdAndLevelList.push_back("tools-1");
    board.RegisterGeneratorChanged(generator);
    board.DropItem(third, Position(1, 0));
    board.SendMoveOrGenerateMergeItemsAudit();
    server.ExpectSameAs(*context.player);
}

TEST_F(BoardMovesTest, AHundredThousandMovesLoseAndDoubleNothing) {
    BoardMoves moves(context);
    moves.FillBoard();
    moves.onOutputDrawn = [this](const auto& generator, const auto& output) { server.AddOutputs(generator, output); };
    server.Begin(context);
    board.RefreshMergeItemGrid();
    for (int i = 0; i < 100'000 && !HasFailure(); ++i) {
        SCOPED_TRACE(i);
        moves.MakeMove();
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
