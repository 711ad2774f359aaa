// What stands around the merge board: the backpack, waiting crates, the selected item, help for a full board.
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "config/GameConfigHandler.h"
#include "game/slot/Wheel.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"
#include "tests/game/BoardRun.h"
#include "tutorial/TriggeredTutorialLauncher.h"
#include "tutorial/TriggeredTutorialStage.h"
#include "ui/DialogQueue.h"

namespace {

class BoardPageTest : public BoardRun {
protected:
    BoardPageTest() {
        context.player->coreInfo->landProgress->landNumber = 20;
        GameData().mergeGeneratesItemIds.assign(50, 0);
        GameData().inventoryMergeItems.clear();
        GameData().inventorySlotAmount = 2;
        for (const std::string& lesson : TriggeredTutorialStage::AllFlags(context)) {
            GameData().completedTutorialFlags.push_back(lesson);
        }
        context.rootUI->GetMainDialog()->SetPageImmediate(MainDialogPageType::Merge);  // now with a backpack
        run.Advance(1);
    }

    // So many cells hold an item that merges with no other, the first one `first`.
    void Fill(int cells, const char* first) {
        GameData().mergeItems.clear();
        const char* const others[] = {"b-8", "tools-8", "garden-8"};
        for (int i = 0; i < cells; ++i) {
            const char* itemId = i == 0 ? first : others[i % 3];
            auto item = context.Config().GetMergeItemLevelById(itemId)->CreateMergeItemTO(i % 7, i / 7);
            board.InitNewGeneratorInfo(*item);
            GameData().mergeItems.Add(item);
        }
        board.RefreshMergeItemGrid();
        run.Advance(0.5);
    }
    PlayerGameDataTO& GameData() { return *context.player->gameData; }
    bool IsShown(const char* field) { return run.Find(field); }

    GlobalContext& context = run.Context();
    MergeItemService& board = *context.mergeItemService;
};

}  // namespace

TEST_F(BoardPageTest, TheBackpackTakesAnItemAndGivesItBack) {
    Fill(8, "b-2");
    EXPECT_EQ(run.Drag("mergeGrid@0.1,0.92", "backpack"), "");
    run.Advance(0.5);
    ASSERT_EQ(GameData().inventoryMergeItems.size(), 1u);
    EXPECT_FALSE(board.GetMergeItem(Position(0, 0)));
    EXPECT_EQ(run.Tap("backpack/button"), "");
    ASSERT_TRUE(run.WaitFor("BackpackInventoryPopup"));
    run.Advance(0.5);
    EXPECT_EQ(run.Tap("inventoryElements#1/useButton"), "");
    run.Advance(0.5);
    EXPECT_TRUE(GameData().inventoryMergeItems.empty());
    EXPECT_EQ(board.GetMergeItem(Position(0, 0))->groupIdAndLevel(), "b-2");
}

// Cards, sets and pets bring stars while the player merges.
TEST_F(BoardPageTest, ACoverOpensWithTheStarThatWasMissing) {
    Fill(1, "b-2");
    const PlayerCurrencyService& balances = *context.playerCurrencyService;
    PlayerCoreTO& core = *context.player->coreInfo;
    GameData().mergeItems[0].mergeItemStatus = MergeItemStatus::CoveredByLevel;
    GameData().mergeItems[0].requiredLandLevel = static_cast<int32_t>(AmountOf(core, CurrencyType::Stars) + 1);
    board.RefreshMergeItemGrid();
    run.Advance(0.5);
    EXPECT_EQ(GameData().mergeItems[0].mergeItemStatus, MergeItemStatus::CoveredByLevel);
    balances.TopUpCurrency(core, CurrencyType::Stars, 1);
    run.Advance(0.5);
    EXPECT_EQ(GameData().mergeItems[0].mergeItemStatus, MergeItemStatus::Locked);
}

TEST_F(BoardPageTest, EachThingInTheBackpackExplainsItself) {
    for (const char* itemId : {"tools-2", "garden-3"}) {
        GameData().inventoryMergeItems.Add(context.Config().GetMergeItemLevelById(itemId)->CreateMergeItemTO(0, 0));
    }
    EXPECT_EQ(run.Tap("backpack/button"), "");
    ASSERT_TRUE(run.WaitFor("BackpackInventoryPopup"));
    run.Advance(0.5);
    EXPECT_EQ(run.Tap("BackpackInventoryPopup/infoButton#2"), "");
    ASSERT_TRUE(run.WaitFor("MergeItemInfoPopup"));
    run.Advance(0.5);
    Object* name = run.Find("chainNameText");
    ASSERT_TRUE(name);
    EXPECT_EQ(run.TextOf(*name),
              context.localisation->GetMergeItemName(*context.Config().GetMergeItemLevelById("garden-1")));
}

TEST_F(BoardPageTest, TheBackpackOpensWhateverSizeARecordNames) {
    for (const int32_t places : {-1, std::numeric_limits<int32_t>::max()}) {
        GameData().inventorySlotAmount = places;
        EXPECT_EQ(run.Tap("backpack/button"), "");
        ASSERT_TRUE(run.WaitFor("BackpackInventoryPopup"));
        run.PressKey("Escape");
        EXPECT_TRUE(run.WaitUntilGone("BackpackInventoryPopup"));
        run.Advance(0.5);
    }
}

// The finger is on the outer column, the item's middle beyond it.
TEST_F(BoardPageTest, ADropOverTheEdgeCounts) {
    const struct {
        const char *from, *to;
        bool counts;
    } drops[] = {{"mergeGrid@0.1,0.92", "mergeGrid@-0.02,0.5", true},
                 {"mergeGrid@0.1,0.92", "mergeGrid@-0.1,0.5", false}};
    for (const auto& drop : drops) {
        SCOPED_TRACE(drop.to);
        Fill(1, "b-2");
        EXPECT_EQ(run.Drag(drop.from, drop.to), "");
        run.Advance(0.5);
        EXPECT_EQ(bool(board.GetMergeItem(Position(0, 4))), drop.counts);
    }
}

TEST_F(BoardPageTest, WhatAnEndedEventHasLeftSaysSo) {
    context.player->coreInfo->timeStartMetaGames = 0;  // none is running
    Fill(1, "candy-1");
    TapCell(0, 2);
    run.Advance(0.2);
    EXPECT_TRUE(IsShown("mergeMessageText"));
    EXPECT_EQ(GameData().mergeItems.size(), 1u);
    TapCell(0, 1);
    run.Advance(0.5);
    EXPECT_EQ(run.TextOf(*run.Find("selectedItemText")), "Over for now. Save this for next time!");
    EXPECT_TRUE(IsShown("sellModeButton"));
}

// The item is selected while everything is won, and while the event ends.
TEST_F(BoardPageTest, WhatWinsNothingMoreSaysSo) {
    context.player->coreInfo->timeStartMetaGames = 1;
    const MetaGameTemplate& event = *context.Config().GetMetaGameById("BuildPoints");
    const auto now = [&] { return context.serverTime->NowMs(); };
    const auto runs = [&] { return MetaGameService::IsInProgress(*context.player, context.Config(), event, now()); };
    for (int day = 0; day < 7 && !runs(); ++day) context.serverTime->AddDebugMinutes(24 * 60);
    ASSERT_TRUE(runs());
    Fill(1, "nuts-1");
    EXPECT_EQ(run.Tap("mergeGrid@0.1,0.92"), "");
    run.Advance(0.5);
    EXPECT_EQ(run.TextOf(*run.Find("selectedItemText")), "Double-tap to use it.");
    MetaGameService::GetMetaGameProgress(*context.player, event, context.Config(), now()).lastClaimedLevel = 99;
    run.Advance(0.5);
    EXPECT_EQ(run.TextOf(*run.Find("selectedItemText")), "You've won it all. Save this for next time!");
    TapCell(0, 2);
    run.Advance(0.2);
    EXPECT_EQ(run.TextOf(*run.Find("mergeMessageText")), "You've won it all. Save this for next time!");
    EXPECT_EQ(GameData().mergeItems.size(), 1u);
    while (runs()) context.serverTime->AddDebugMinutes(24 * 60);
    run.Advance(0.5);
    EXPECT_EQ(run.TextOf(*run.Find("selectedItemText")), "Over for now. Save this for next time!");
}

TEST_F(BoardPageTest, ATicketCanOpenItsWheel) {
    Shared<GameConfig> config = context.Config().Clone();
    config->itemLevels.Find("luckySpin-1")->dialogToOpen = Wheel::kTemplate;
    context.gameConfigHandler->Use(config);
    Fill(1, "luckySpin-1");
    for (int i = 0; i < 2; ++i) EXPECT_EQ(run.Tap("mergeGrid@0.1,0.92"), "");
    run.Advance(1);
    EXPECT_EQ(run.Tap("spinButton"), "");
    EXPECT_TRUE(run.WaitFor("collectButton", 20));
}

TEST_F(BoardPageTest, CratesComeOutOneByOne) {
    Fill(1, "b-2");
    protobuf::MessageList<MergeItemTO> crates;
    for (const char* itemId : {"crate-1", "crate-3"}) {
        Shared<MergeItemTO> crate = context.Config().GetMergeItemLevelById(itemId)->CreateMergeItemTO(-1, -1);
        board.InitNewGeneratorInfo(*crate);
        crates.Add(crate);
    }
    EXPECT_FALSE(IsShown("releaseCrateButton"));
    board.CreateMergeItemCrates(crates);
    std::vector<Sprite> pictures;
    for (const int left : {1, 0}) {
        run.Advance(0.5);
        pictures.push_back(run.Find("crateImage")->Get<Image>()->GetSprite());
        EXPECT_EQ(run.Tap("releaseCrateButton"), "");
        EXPECT_EQ(static_cast<int>(GameData().crateHolder.size()), left);
    }
    run.Advance(0.5);
    EXPECT_FALSE(IsShown("releaseCrateButton"));
    EXPECT_FALSE(pictures[0] == pictures[1]) << "the one that comes next is shown";
    EXPECT_EQ(board.GetMergeItem(Position(2, 0))->groupIdAndLevel(), "crate-1");
}

TEST_F(BoardPageTest, WonItemsComeInOneCrateOnce) {
    Fill(1, "b-2");
    MergeItemAmount won;
    won.groupIdAndLevel = "b-3";
    won.amount = 2;
    GameData().rewardedItems.Put(won.groupIdAndLevel, won.Clone());
    for (int visit = 0; visit < 2; ++visit) {
        for (const auto page : {MainDialogPageType::Land, MainDialogPageType::Merge}) {
            context.rootUI->GetMainDialog()->SetPageImmediate(page);
            run.Advance(1.5);
        }
        EXPECT_EQ(GameData().crateHolder.size(), 1u);
        EXPECT_TRUE(IsShown("releaseCrateButton"));
    }
}

TEST_F(BoardPageTest, WhoeverIsStuckKeepsWhatIsOfUse) {
    GameData().activeQuests.assign(1, "b3");
    for (const int32_t placesInBackpack : {2, 0}) {
        GameData().inventorySlotAmount = placesInBackpack;
        for (const char* ofUse : {"b-3", "spawn1-4", "candy-2"}) {
            SCOPED_TRACE(ofUse);
            Fill(63, ofUse);
            ASSERT_TRUE(grid->selectedMergeItem());
            EXPECT_EQ(grid->selectedMergeItem()->mergeItemTO()->groupIdAndLevel(), "tools-8");
            grid->SelectMergeItem(GameData().mergeItems.At(0));  // to look at it
            run.Advance(1);
            EXPECT_FALSE(IsShown("swipeIndicator/image"));
        }
    }
    GameData().mergeItems[40].level = 7;
    board.RefreshMergeItemGrid();
    run.Advance(0.5);
    ASSERT_TRUE(grid->selectedMergeItem());
    EXPECT_EQ(grid->selectedMergeItem()->mergeItemTO()->level, 7) << "the least is proposed";
}

TEST_F(BoardPageTest, WhoeverIsStuckIsShownWhatCanBeUsed) {
    for (const int32_t placesInBackpack : {2, 0}) {
        GameData().inventorySlotAmount = placesInBackpack;
        Fill(63, "coins-3");
        run.Advance(1);
        EXPECT_TRUE(IsShown("sellItemPointer/pointerImageTransform"));
        EXPECT_FALSE(IsShown("swipeIndicator/image"));
        EXPECT_FALSE(IsShown("CharacterMessageBubble")) << "nothing has to be sold";
        TapCell(0, 1);  // where the hand points
        run.Advance(1);
        EXPECT_EQ(run.TextOf(*run.Find("selectedItemText")), "Double-tap to use it.");
        TapCell(0, 1);  // too slow for that: nothing is selected any more
        run.Advance(1);
        EXPECT_TRUE(IsShown("sellItemPointer/pointerImageTransform"));
        TapCell(0, 2);
        run.Advance(1);
        EXPECT_EQ(GameData().mergeItems.size(), 62u);
        EXPECT_FALSE(IsShown("sellItemPointer/pointerImageTransform"));
    }
}

TEST_F(BoardPageTest, WhoeverIsStuckKeepsTheirChoice) {
    int selections = 0;
    grid->onSelectedMergeItemChanged.Add(
        {&context, [&](const MergeGridItemViewBase* selected) { selections += selected != nullptr; }});
    Fill(63, "coins-3");
    run.Advance(1);
    EXPECT_EQ(selections, 0) << "each makes a sound";
    const Shared<MergeItemTO> chosen = board.GetMergeItem(Position(5, 5));
    grid->SelectMergeItem(chosen);
    grid->onNewMergeItem(*grid->GetView(board.GetMergeItem(Position(3, 3))));  // such as what a bubble leaves
    run.Advance(1);
    ASSERT_TRUE(grid->selectedMergeItem());
    EXPECT_EQ(grid->selectedMergeItem()->mergeItemTO(), chosen);
    EXPECT_TRUE(IsShown("sellModeButton"));
}

TEST_F(BoardPageTest, AmongWaitingCratesTheOneThatCanBeSoldIsProposedLast) {
    GameData().inventorySlotAmount = 0;
    GameData().activeQuests.assign(1, "b3");
    for (const char* proposed : {"b-3", "crateInitMeta-1"}) {
        SCOPED_TRACE(proposed);
        GameData().mergeItems.clear();
        for (int i = 0; i < 63; ++i) {
            const char* itemId = i == 50 ? proposed : "crateInitMeta-1";
            auto item = context.Config().GetMergeItemLevelById(itemId)->CreateMergeItemTO(i % 7, i / 7);
            board.InitNewGeneratorInfo(*item);
            item->useNeedCooldown = i != 40 && i != 50;
            GameData().mergeItems.Add(item);
        }
        board.RefreshMergeItemGrid();
        grid->SelectMergeItem(board.GetMergeItem(Position(5, 5)));  // the crate whose last output has filled the board
        grid->onNewMergeItem(*grid->selectedMergeItem());
        run.Advance(1);
        ASSERT_TRUE(grid->selectedMergeItem());
        EXPECT_EQ(grid->selectedMergeItem()->mergeItemTO()->groupIdAndLevel(), proposed);
        EXPECT_TRUE(IsShown("sellModeButton"));
    }
}

TEST_F(BoardPageTest, OneHandShowsTheWayIntoTheBackpack) {
    Fill(63, "b-8");
    ASSERT_TRUE(run.WaitFor("swipeIndicator/image"));
    std::erase(GameData().completedTutorialFlags, "InventoryTutorialFlag");
    context.triggeredTutorialLauncher->GameOpened();
    ASSERT_TRUE(run.WaitFor("TutorialUIDialog"));
    EXPECT_FALSE(run.WaitFor("swipeIndicator/image", 4)) << "the lesson has its own";
}

TEST_F(BoardPageTest, TheFirstCrateIsExplainedAlsoWhenItIsSelected) {
    Fill(1, "b-2");
    auto crate = context.Config().GetMergeItemLevelById("crate-2")->CreateMergeItemTO(2, 5);
    crate->useNeedCooldown = true;
    board.InitNewGeneratorInfo(*crate);
    board.AddMergeItem(crate);
    run.Advance(0.5);
    grid->SelectMergeItem(crate);
    std::erase(GameData().completedTutorialFlags, "CrateTutorial");
    context.triggeredTutorialLauncher->GameOpened();
    ASSERT_TRUE(run.WaitFor("TutorialUIDialog"));
    run.Advance(1);
    EXPECT_TRUE(IsShown("TutorialUIDialog/messageText"));
}

TEST_F(BoardPageTest, WhoeverIsStuckIsShownTheWayOut) {
    Fill(63, "b-8");
    run.Advance(1);
    EXPECT_TRUE(IsShown("swipeIndicator/image")) << "there is room in the backpack";

    GameData().inventorySlotAmount = 0;
    Fill(63, "b-8");
    run.Advance(1);
    EXPECT_FALSE(IsShown("sellItemPointer/pointerImageTransform")) << "somebody speaks";
    bool isOffered = false;
    context.dialogQueue->AddPopupToQueue({context.rootUI.get(), [&isOffered](const Action&) { isOffered = true; }});
    run.Advance(1);
    EXPECT_FALSE(isOffered) << "nothing comes over the words";
    for (int message = 0; message < 2; ++message) {
        EXPECT_EQ(run.Tap("CharacterMessageBubble/closeButton"), "");
        run.Advance(1);
    }
    EXPECT_TRUE(isOffered);
    EXPECT_FALSE(IsShown("swipeIndicator/image"));
    EXPECT_TRUE(IsShown("sellItemPointer/pointerImageTransform"));
    grid->SelectMergeItem(GameData().mergeItems.At(5));
    run.Advance(1);
    EXPECT_TRUE(IsShown("sellItemPointer/pointerImageTransform")) << "another one may go as well";
    const int64_t coins = context.playerCurrencyService->GetTotalAvailableCurrencyAmount(*context.player->coreInfo,
                                                                                         CurrencyType::Standard);
    EXPECT_EQ(run.Tap("sellModeButton"), "");
    run.Advance(2.5);
    EXPECT_FALSE(IsShown("sellItemPointer/pointerImageTransform"));
    EXPECT_EQ(GameData().mergeItems.size(), 63u) << "it can still be taken back";
    context.rootUI->GetMainDialog()->SetPage(MainDialogPageType::Land);
    EXPECT_EQ(GameData().mergeItems.size(), 62u);
    EXPECT_GT(context.playerCurrencyService->GetTotalAvailableCurrencyAmount(*context.player->coreInfo,
                                                                             CurrencyType::Standard),
              coins);
}
