// Whatever the player does on the merge board, the server's board is the same once it has heard of it.
#include <gtest/gtest.h>

#include "codec/Registry.h"
#include "engine/device/Random.h"
#include "engine/device/Resources.h"
#include "game/board/MergePage.h"
#include "game/board/view/MergeGrid.h"
#include "game/quests/QuestActions.h"
#include "model/PlayerCurrencyService.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"
#include "schema/quests.h"
#include "tests/model/BoardMoves.h"
#include "tests/net/ServedGame.h"
#include "tests/net/ServedPlay.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

namespace {

std::string TextOf(const PlayerTO& player) {
    std::map<std::pair<int, int>, std::string> cells;
    for (const MergeItemTO& item : player.gameData->mergeItems) {
        cells[{item.position->y, item.position->x}] += protobuf::ToJson(item);
    }
    std::string text;
    for (const auto& [cell, item] : cells) text += item + "\n";
    for (const MergeItemTO& item : player.gameData->inventoryMergeItems) text += item.groupIdAndLevel() + " stored\n";
    for (const CurrencyAmount& balance : player.coreInfo->currencies) {
        if (balance.amount != 0) text += balance.ToString() + "\n";
    }
    return text;
}

// Delivers a quest that wants just one of the items on the board. Returns how many were delivered: one or none.
int DeliverAnything(GlobalContext& context, PlayerTO& onServer) {
    const auto& items = context.player->gameData->mergeItems;
    for (const QuestTemplate& quest : context.Config().quests) {
        for (size_t i = 0; i < items.size() && quest.itemLevelsRequired.size() == 1; ++i) {
            if (quest.itemLevelsRequired[0] != items[i].groupIdAndLevel()) continue;
            for (PlayerTO* record : {context.player.get(), &onServer}) record->gameData->activeQuests = {quest.questId};
            if (DeliverQuest(context, quest, {items.At(i)})) return 1;
        }
    }
    return 0;
}

}  // namespace

TEST(BoardOverTheNetwork, BothBoardsStayTheSame) {
    Resources::SetFolder(ASSETS_FOLDER);  // the server's configuration is in it
    protobuf::RegisterPolymorphicMessages();
    GameServer server;
    LocalNetwork network{server};
    NetClient client("netboard");
    client.network = &network;
    ASSERT_TRUE(client.Start());
    GlobalContext& context = client.Context();
    PlayerTO& onServer = server.Player(client.Player().playerId.str());

    client.Player().gameData->mergeItems.clear();
    client.Player().gameData->inventorySlotAmount = onServer.gameData->inventorySlotAmount = 4;
    client.Player().coreInfo->landProgress->landNumber = onServer.coreInfo->landProgress->landNumber = 20;
    context.mergeItemService->RefreshMergeItemGrid();
    BoardMoves moves(context);
    Random::Seed(1);  // with this seed there are quests for much of what lies on the board
    moves.FillBoard();
    for (const MergeItemTO& item : client.Player().gameData->mergeItems) {
        if (!item.IsGenerator()) continue;
        auto& outputs = const_cast<MergeItemTO&>(item).generatorInfo->generatorOutputs;
        for (int i = 0; i < 200; ++i) outputs.Add().groupIdAndLevelList.emplace_back(i % 2 ? "b-1" : "tools-1");
    }
    for (PlayerTO* record : {&client.Player(), &onServer}) {
        PlayerCurrencyService().TopUpCurrency(*record->coreInfo, CurrencyType::Energy, 100'000);
        PlayerCurrencyService().TopUpCurrency(*record->coreInfo, CurrencyType::Premium, 300);
    }
    onServer.gameData->mergeItems = client.Player().Clone()->gameData->mergeItems;
    context.mergeItemService->RefreshMergeItemGrid();

    int delivered = 0;
    for (int i = 0; i < 1000 && !testing::Test::HasFailure(); ++i) {
        SCOPED_TRACE(i);
        for (int move = 0; move < 40; ++move) moves.MakeMove();
        delivered += DeliverAnything(context, onServer);
        context.mergeItemService->SendMoveOrGenerateMergeItemsAudit();
        EXPECT_TRUE(client.StepUntil([&] { return onServer.coreInfo->auditSeq == context.auditSeq; }));
        EXPECT_EQ(TextOf(client.Player()), TextOf(onServer));
    }
    EXPECT_GT(delivered, 100);
}

class ServedBoard : public testing::Test, protected ServedPlay {
protected:
    ServedBoard() : ServedPlay(0) {}
};

// On a slow line a spin waits behind each request.
TEST_F(ServedBoard, GeneratorsAskForTheirItemsTogether) {
    LogInAsSomebodyOnLand(20);
    GlobalContext& context = client.Context();
    auto& items = client.Player().gameData->mergeItems;
    items.clear();
    for (int x = 0; x < 6; ++x) {
        auto item = context.Config().GetMergeItemLevelById("spawn2-1")->CreateMergeItemTO(x, 0);
        context.mergeItemService->InitNewGeneratorInfo(*item);
        items.Add(item);
    }
    OnServer().gameData->mergeItems = client.Player().Clone()->gameData->mergeItems;
    context.mergeItemService->RefreshMergeItemGrid();
    const int before = server.requests;
    context.rootUI->GetMainDialog()->GetPage<MergePage>()->GetMergeGrid().ReloadBoardState();
    run.Advance(3);
    for (const MergeItemTO& item : std::as_const(items)) EXPECT_FALSE(item.generatorInfo->generatorOutputs.empty());
    EXPECT_LE(server.requests - before, 3);
}

// Moves are told together, some seconds later. Whoever begins anew before that finds them done.
struct LastMoves : ServedGame {
    LastMoves() : ServedGame("lastmoves") {}
};
TEST_F(LastMoves, OutliveANewLoginAndAKill) {
    for (const bool isKilled : {false, true}) {
        MergeItemService& board = *client.Context().mergeItemService;
        const auto twinOf = [&](const MergeItemTO& item) {
            return board.FindItem([&](const MergeItemTO& other) {
                return other.mergeItemStatus == MergeItemStatus::Open &&
                       other.CanMerge(item, client.Context().Config());
            });
        };
        const Shared<MergeItemTO> moved = board.FindItem([&](const MergeItemTO& item) { return bool(twinOf(item)); });
        const Shared<MergeItemTO> receiver = twinOf(*moved);
        for (const auto& item : {moved, receiver}) {
            EXPECT_EQ(board.DropItem(item, *board.GetFirstEmptyPosition()).result, DropResult::Moved);
            client.Step();
        }
        EXPECT_EQ(board.DropItem(moved, *receiver->position).result, DropResult::Merged);
        client.Step();
        if (isKilled) client.run.Restart();
        ASSERT_TRUE(client.Start());
        const Shared<MergeItemTO> there = client.Context().mergeItemService->GetMergeItem(*receiver->position);
        EXPECT_EQ(there ? there->groupIdAndLevel() : "nothing", receiver->groupIdAndLevel()) << isKilled;
    }
}
TEST_F(LastMoves, HaveTakenWhatWasDrawnForThem) {
    const ItemLevelTemplate* item = client.Context().Config().GetMergeItemLevelById("b-1");
    for (PlayerTO* record : {&client.Player(), &OnServer()}) {
        record->gameData->mergeItems.clear();
        for (int x : {0, 1}) record->gameData->mergeItems.Add(item->CreateMergeItemTO(x, 0));
        record->gameData->mergeGeneratesItemIds.assign(30, 0);
    }
    MergeItemService& board = *client.Context().mergeItemService;
    board.RefreshMergeItemGrid();
    const MergeItemService::Drop drop = board.DropItem(board.GetMergeItem({0, 0}), {1, 0});
    ASSERT_EQ(drop.result, DropResult::Merged);
    board.PostSuccessfulMergeActions(drop.receiver);
    client.Step();
    ASSERT_TRUE(client.Start());
    EXPECT_EQ(client.Player().gameData->mergeGeneratesItemIds.size(), 29u) << "or short games would never come to more";
}
