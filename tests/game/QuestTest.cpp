// Quests above the merge board, from the wish to the next one.
#include <gtest/gtest.h>

#include "game/quests/QuestManager.h"
#include "game/quests/QuestRules.h"
#include "game/quests/QuestView.h"
#include "schema/config_types.h"
#include "schema/quests.h"
#include "start/MockGameRpcService.h"
#include "tests/game/BoardRun.h"

namespace {

class QuestTest : public BoardRun {
protected:
    QuestTest() : strip(run.Context().rootUI->GetMainDialog()->GetPage<MergePage>()->GetQuestManager()) {}

    // In place of the player's own.
    void Want(const std::vector<std::string>& questIds) {
        auto& active = run.Context().player->gameData->activeQuests;
        active.clear();
        for (const std::string& questId : questIds) active.push_back(questId);
        strip.ReloadState();
    }
    std::string Active() {
        std::string text;
        for (const auto& questId : run.Context().player->gameData->activeQuests) text += questId.str() + " ";
        return text;
    }
    // How many of its items are marked, and whether it can be delivered: "1", "2!"
    std::string State(const char* questId) {
        Frame();
        QuestView& view = *strip.GetQuestViewByID(questId);
        std::vector<QuestItemDisplay*> items;
        view.object->CollectInChildren(items);
        const auto present = std::count_if(items.begin(), items.end(), [](auto* item) { return item->IsPresent(); });
        return std::to_string(present) + (view.IsComplete() ? "!" : "");
    }
    int64_t Coins() {
        const auto& balances = *run.Context().playerCurrencyService;
        return balances.GetTotalAvailableCurrencyAmount(*run.Context().player->coreInfo, CurrencyType::Standard);
    }
    MockGameRpcService& Server() { return dynamic_cast<MockGameRpcService&>(*run.Context().gameRpcService); }

    QuestManager& strip;
};

TEST_F(QuestTest, TheCardsFollowTheBoard) {
    Lay("b-1 b-1 b-3 b-2!");
    Want({"b3b2", "b3"});
    EXPECT_EQ(State("b3"), "1!");
    EXPECT_EQ(State("b3b2"), "1") << "a locked item is not ready";
    run.Drag("Cell 0, 0", "Cell 1, 0");
    EXPECT_EQ(State("b3b2"), "2!");
    run.Drag("Cell 1, 0", "Cell 3, 0");
    EXPECT_EQ(State("b3b2"), "1") << "the cookie has become another croissant";
}

TEST_F(QuestTest, ADeliveryTakesTheItemsPaysAndBringsTheNextQuest) {
    Lay("b-3 b-2 b-2 b-1");
    Want({"b3b2", "b4"});
    const int64_t coins = Coins();
    const int64_t pay = GetQuestRewards(run.Context(), strip.GetQuestViewByID("b3b2")->Quest())[0].amount;
    Frame();
    // A double tap gives the very item that was tapped.
    grid->onItemDoubleClicked(*CellAt(2).mergeItemView());
    EXPECT_EQ(Shown(4), ". b-2 . b-1");
    EXPECT_EQ(Coins(), coins + pay);
    EXPECT_EQ(Active(), "b4 ");
    run.Advance(3);
    EXPECT_GT(run.Context().player->gameData->activeQuests.size(), 1u);
    for (const auto& questId : run.Context().player->gameData->activeQuests) {
        EXPECT_TRUE(strip.GetQuestViewByID(questId)) << questId.str();
    }
    EXPECT_FALSE(strip.questAnimationInProgress());
    ExpectAllAtHome();
}

// The first answer was given before the server knew of the second delivery.
TEST_F(QuestTest, ALateAnswerBringsNoDeliveredQuestBack) {
    Lay("b-3 b-2");
    Want({"b3", "b2", "b4"});
    Frame();
    Server().trouble.responseSeconds = 2;
    grid->onItemDoubleClicked(*CellAt(0).mergeItemView());
    run.Advance(1);
    grid->onItemDoubleClicked(*CellAt(1).mergeItemView());
    for (int i = 0; i < 40; ++i) {
        run.Advance(0.1);
        EXPECT_FALSE(strip.GetQuestViewByID("b2"));
    }
}

}  // namespace
