// A record that names what an update has taken out of the game.
#include "offline/Logins.h"
#include "schema/items.h"
#include "schema/mini_games.h"
#include "schema/model_types.h"
#include "tests/model/OfflineAnswers.h"

namespace {

struct RemovedContent : OfflineAnswers {
    RemovedContent()
        : OfflineAnswers(R"({"itemLevels": [{"groupIdAndLevel": "wood-1"}], "quests": [{"questId": "bench"}],
                           "miniGamePrizes": [{"id": "coins"}],
                           "miniGames": [{"@FruitMachineMiniGameTemplate": {"id": "a"}}, {"@FruitMachineMiniGameTemplate": {"id": "b"}}]})",
                         R"({"gameData": {"activeQuests": ["gone", "bench", "gone"],
            "mergeItems": [{"groupId": "wood", "level": 1}, {"groupId": "gone", "level": 1}, {"groupId": "wood", "level": 2},
                {"groupId": "gone", "level": 1, "mergeItemStatus": "Locked"},
                {"groupId": "gone", "level": 1, "mergeItemStatus": "CoveredByLevel"}],
            "crateHolder": [{"groupId": "gone", "level": 1}],
            "inventoryMergeItems": [{"groupId": "gone", "level": 1}, {"groupId": "wood", "level": 1}],
            "miniGameTickets": [{"ticketId": "a", "amount": 1, "ticketStatus": "InUse", "prizeId": "gone"},
                {"ticketId": "b", "amount": 1, "ticketStatus": "InUse", "prizeId": "coins"},
                {"ticketId": "gone", "amount": 1}]}})") {}
};

TEST_F(RemovedContent, IsInNobodysWay) {
    OfflineGame game{*config, *player, memory, kNowMs};
    ClearRemovedContent(game);
    const PlayerGameDataTO& left = *std::as_const(*player).gameData;
    ASSERT_EQ(left.activeQuests.size(), 1u) << "there is room for new ones";
    EXPECT_EQ(left.activeQuests[0], "bench");
    ASSERT_EQ(left.mergeItems.size(), 2u);
    EXPECT_EQ(left.mergeItems[1].mergeItemStatus, MergeItemStatus::CoveredByLevel) << "the player sees the cover";
    EXPECT_TRUE(left.crateHolder.empty());
    EXPECT_EQ(left.inventoryMergeItems.size(), 1u);
    ASSERT_EQ(left.miniGameTickets.size(), 2u);
    EXPECT_EQ(left.miniGameTickets.Find("a")->ticketStatus, TicketStatus::NotInUse);
    EXPECT_EQ(left.miniGameTickets.Find("b")->ticketStatus, TicketStatus::InUse);
}

}  // namespace
