#include "engine/ui/Button.h"
#include "game/board/MergePage.h"
#include "game/board/items/MergeItemService.h"
#include "game/board/view/MergeGrid.h"
#include "game/combat/AttackRaidCrateTransition.h"
#include "game/combat/RaidDialog.h"
#include "game/combat/RaidLandFeatureIcon.h"
#include "offline/Crates.h"
#include "offline/NextResults.h"
#include "schema/currency_types.h"
#include "schema/friends.h"
#include "schema/progress.h"
#include "services/StandIns.h"
#include "tests/game/OfflineGame.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

namespace {

// From the reels to a raid and back.
class RaidTest : public OfflineGameTest {
protected:
    RaidTest() { OpenReels(); }

    void OpenReels() {
        LogIn();
        run.Context().rootUI->GetMainDialog()->SetPageImmediate(MainDialogPageType::SlotMachine);
        run.Advance(1);
    }
    int64_t Coins() { return Balance(CurrencyType::Standard); }
    void SpinForRaid() {
        Server().QueueMockSpinResult("Raid-3");
        ASSERT_EQ(run.Tap("playButton"), "");
        ASSERT_TRUE(run.WaitFor("RaidDialog"));
        run.Advance(4);
    }
    // Digs at any spot that is left. What was dug up and is no coin is thrown away first, as players do.
    void DigOnce() {
        if (Object* miss = run.Find("raidMissItemButton")) return miss->Get<CustomButton>()->onClick();
        std::vector<CustomButton*> buttons;
        run.Find("RaidDialog")->CollectInChildren(buttons);
        const auto isSpot = [](const CustomButton* button) {
            return button->IsInteractable() && button->object->GetInParents<RaidLandFeatureIcon>();
        };
        const auto spot = std::find_if(buttons.begin(), buttons.end(), isSpot);
        if (spot != buttons.end()) (*spot)->onClick();
    }
    void DigToTheEnd() {
        for (int i = 0; i < 80 && run.Find("RaidDialog"); ++i) {
            if (run.Find("RaidDialogResultUI")) {
                run.Advance(3);
                Leave();
            } else {
                DigOnce();
            }
            run.Advance(0.5);
        }
    }
    bool Leave() { return run.Tap("RaidDialog/closeButton").empty() || run.Tap("cancelButton").empty(); }
    void ExpectBackAtTheReels() {
        for (int i = 0; i < 60 && (run.Find("RewardDialog") || run.Find("ChestDialog") || i < 8); ++i) {
            for (const char* button : {"RewardDialog/confirmButton", "CardSetCompleteDialog/collectButton",
                                       "ChestDialog/hurryButton", "ChestDialog/finishButton"}) {
                if (run.Find(button)) run.Tap(button);
            }
            run.Advance(0.5);
        }
        EXPECT_FALSE(run.Find("RaidDialog"));
        Server().QueueMockSpinResult("Coin-3");
        const int64_t before = Coins();
        EXPECT_EQ(run.Tap("playButton"), "");
        run.Advance(6);
        EXPECT_GT(Coins(), before);
    }
};

TEST_F(RaidTest, WhatWasDugUpIsPaidOnceAndThePlayerSpinsOn) {
    for (int raid = 0; raid < 3; ++raid) {
        const int64_t before = Coins();
        const Shared<PlayerLandInfoTO> target = Player().social->GetRaidTargetPlayer();
        SpinForRaid();
        DigOnce();
        run.Advance(1);
        const auto& spades = run.Find("raidCounterParent")->Children();
        EXPECT_EQ(std::ranges::count_if(spades, [](const auto& spade) { return spade->pose.alpha < 1; }), 1);
        for (int i = 0; i < 60 && !run.Find("RaidDialogResultUI"); ++i, run.Advance(0.5)) DigOnce();
        const int64_t won = Coins() - before;
        EXPECT_GT(won, 0);
        run.Advance(4);
        ASSERT_TRUE(Leave());
        run.Advance(3);
        EXPECT_EQ(Coins(), before + won);
        EXPECT_NE(Player().social->GetRaidTargetPlayer()->playerInfo->playerId, target->playerInfo->playerId);
        ExpectBackAtTheReels();
    }
}

// A video opens one more, whether the server has given another one or not.
TEST_F(RaidTest, AChestForAVideoIsTheirsOnceItIsWatched) {
    const auto owned = [&](const char* chestId) {
        const RewardChestInfo* chest = Player().gameData->rewardChests.Find(chestId);
        return chest ? chest->numberOfFreeOpenings : 0;
    };
    for (const bool watches : {false, true}) {
        SCOPED_TRACE(watches);
        const int gold = owned("gold"), silver = owned("silver");
        auto& adverts = dynamic_cast<StandInAdverts&>(*run.Context().outsideServices->adverts);
        adverts.answer = ServiceResult::Success;
        adverts.Load(Advert::Rewarded, {});
        SpinForRaid();
        Server().memory.Of<ForcedFight>() = {.finds = 1, .hasChest = true};
        for (int i = 0; i < 60 && !run.Find("watchAdButton"); ++i, run.Advance(0.5)) DigOnce();
        EXPECT_EQ(owned("silver"), silver);
        run.Advance(1);
        ASSERT_EQ(run.Tap(watches ? "watchAdButton" : "cancelButton"), "");
        run.Advance(1);
        EXPECT_EQ(owned("gold"), gold + 1);
        EXPECT_EQ(owned("silver"), silver + watches);
        run.Advance(3);
        EXPECT_TRUE(run.Find("ChestDialog"));
        run.Restart();
        OpenReels();
    }
}

// It is seen on its way, and the board waits for it.
TEST_F(RaidTest, ACrateFliesToTheHolderBesideTheBoard) {
    GlobalContext& context = run.Context();
    MainDialog& main = *context.rootUI->GetMainDialog();
    protobuf::MessageList<MergeItemTO> crates;
    crates.Add(MakeRewardCrate(context.Config(), std::vector<std::string>{"catch-1"}, "crate"));
    context.mergeItemService->CreateMergeItemCrates(crates);
    std::string order;
    const Action open(&main, [&] { order += "covered ", main.SetPageImmediate(MainDialogPageType::Merge); });
    context.rootUI->Open<AttackRaidCrateTransition>(open, crates, Action(&main, [&] { order += "over"; }));
    run.Advance(1.5);
    const Group& board = *main.GetPage<MergePage>()->GetMergeGrid().object->GetInChildren<Group>();
    EXPECT_TRUE(run.Find("crateUIAnimator"));
    EXPECT_FALSE(board.IsInteractable());
    EXPECT_EQ(order, "covered ");
    run.Advance(3);
    EXPECT_EQ(order, "covered over");
    EXPECT_FALSE(run.Find("AttackRaidCrateTransition"));
    EXPECT_TRUE(board.IsInteractable());
    EXPECT_TRUE(run.Find("crateHolderDisplay"));
}

// Whatever becomes of the answer, the player comes back, and what was won arrives once.
TEST_F(RaidTest, LateRefusedAndMissingAnswersLeaveTheGameUsable) {
    const struct {
        const char* name;
        ServerTrouble trouble;
        bool pays;
    } cases[] = {{"late", {.responseSeconds = 6}, true},
                 {"later than the player waits", {.responseSeconds = 23}, true},
                 {"refused", {.refuses = true}, false}};
    for (const auto& [name, trouble, pays] : cases) {
        SCOPED_TRACE(name);
        const int64_t before = Coins();
        SpinForRaid();
        Server().trouble = trouble;
        DigToTheEnd();
        Server().trouble = {};
        run.Advance(8);
        EXPECT_EQ(Coins() > before, pays);
        if (!pays) {  // it comes before the next spin
            ASSERT_EQ(run.Tap("playButton"), "");
            ASSERT_TRUE(run.WaitFor("RaidDialog"));
            run.Advance(4);
            DigToTheEnd();
            run.Advance(8);
            EXPECT_GT(Coins(), before);
        }
        ExpectBackAtTheReels();
    }
}

// Until the answer has come there is no land that could be shown.
TEST_F(RaidTest, WithoutATargetTheCloudsWaitForTheAnswer) {
    for (const bool refuses : {false, true}) {
        SCOPED_TRACE(refuses);
        Player().social->targetPlayerForRaid = Player().social->targetPlayer = {};
        const int64_t before = Coins();
        Server().QueueMockSpinResult("Raid-3");
        ASSERT_EQ(run.Tap("playButton"), "");
        run.Advance(1.5);  // the reels have their answer
        Server().trouble = {.responseSeconds = 5, .refuses = refuses};
        ASSERT_TRUE(run.WaitFor("RaidDialog"));
        run.Advance(4);
        EXPECT_EQ(run.Find("AttackLoadingDialog") != nullptr, !refuses);
        EXPECT_TRUE(run.WaitUntilGone("RaidDialog", 30));
        Server().trouble = {};
        run.Advance(3);
        EXPECT_FALSE(run.Find("AttackLoadingDialog"));
        EXPECT_EQ(Coins() > before, !refuses);
        ExpectBackAtTheReels();
    }
}

}  // namespace
