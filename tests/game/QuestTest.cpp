// Quests above the merge board, from the wish to the next one.
#include <gtest/gtest.h>

#include "engine/ui/Button.h"
#include "game/pets/PetService.h"
#include "game/quests/QuestActions.h"
#include "game/quests/QuestManager.h"
#include "game/quests/QuestView.h"
#include "model/CurrencyHelper.h"
#include "schema/config_types.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"
#include "schema/pets.h"
#include "schema/progress.h"
#include "schema/quests.h"
#include "start/MockGameRpcService.h"
#include "tests/game/BoardRun.h"
#include "tests/game/Fights.h"
#include "ui/DialogQueue.h"
#include "ui/widgets/guides/TutorialPointer.h"

namespace {

class QuestTest : public BoardRun {
protected:
    QuestTest() : strip(run.Context().rootUI->GetMainDialog()->GetPage<MergePage>()->GetQuestManager()) {}

    // The player has these quests from now on, and no others.
    void Want(const std::vector<std::string>& questIds) {
        auto& active = run.Context().player->gameData->activeQuests;
        active.clear();
        for (const std::string& questId : questIds) active.push_back(questId);
        strip.ReloadState();
    }
    // The items that the quest wants, as Lay takes them.
    std::string ItemsOf(const char* questId) {
        std::string items;
        for (const auto& item : run.Context().Config().GetQuestById(questId)->itemLevelsRequired) items += item + " ";
        return items;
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
    Lay("powder-4");
    Want({"toTheSpades"});
    EXPECT_EQ(State("toTheSpades"), "1") << "it wants two of a kind";
}

TEST_F(QuestTest, TheCardsSayWhatTheLandPays) {
    Want({"b4"});
    run.Context().player->coreInfo->landProgress->landNumber += 10;
    MainDialog& main = *run.Context().rootUI->GetMainDialog();
    main.SetPageImmediate(MainDialogPageType::Land);
    main.SetPageImmediate(MainDialogPageType::Merge);
    const CurrencyList rewards = GetQuestRewards(run.Context(), strip.GetQuestViewByID("b4")->Quest());
    EXPECT_EQ(run.TextOf(*run.Find("questRewardDisplayParent/amountText")),
              CurrencyHelper::FormatCurrencyAmount(rewards[0].amount));
}

// What can be delivered, then what is nearest to it, then what pays best.
TEST_F(QuestTest, TheNearestComesFirst) {
    Lay("b-2 b-4");
    Want({"b3", "tools5", "b3b2", "b4"});
    Frame();
    std::string order;
    for (const auto& card : strip.GetQuestViewByID("b4")->object->Parent()->Children()) {
        order += card->Get<QuestView>()->Quest().questId.str() + " ";
    }
    EXPECT_EQ(order, "b4 b3b2 tools5 b3 ");
}

TEST_F(QuestTest, ACardWhosePlaceChangesTwiceArrivesThere) {
    Want({"b4"});
    run.Advance(1);
    QuestView& quest = *strip.GetQuestViewByID("b4");
    const auto place = [&quest] { return quest.object->WorldPosition().x; };
    const auto distance = [&] { return quest.completeQuestButton().object->WorldPosition().x - place(); };
    const float usual = distance();
    quest.SlideFrom(place() + 500);
    Frame();
    quest.SlideFrom(place());
    EXPECT_GT(distance(), usual + 100) << "it does not jump";
    run.Advance(2);
    EXPECT_NEAR(distance(), usual, 0.1);
}

TEST_F(QuestTest, ADeliveryTakesTheItemsPaysAndBringsTheNextQuest) {
    Lay("b-3 b-2 b-2 b-1");
    Want({"b3b2", "b4"});
    const int64_t coins = Coins();
    const PetService& pets = *run.Context().petService;
    const Shared<PetTO> pet = pets.CreatePetTO(pets.GetPetId<QuestPetTemplate>());
    run.Context().player->coreInfo->activePets.Put(pet->petId, pet);
    const int mana = pet->mana;
    const CurrencyList rewards = GetQuestRewards(run.Context(), strip.GetQuestViewByID("b3b2")->Quest());
    const int64_t pay = rewards[0].amount + pets.GetQuestBonusCoins(rewards, pet->petId);
    Frame();
    // A double tap gives the very item that was tapped.
    grid->onItemDoubleClicked(*CellAt(2).mergeItemView());
    EXPECT_EQ(Shown(4), ". b-2 . b-1");
    EXPECT_EQ(Coins(), coins + pay);
    EXPECT_LT(pet->mana, mana);
    EXPECT_EQ(Active(), "b4 ");
    for (const double seconds : {0.1, 1.1}) {  // then the new ones are coming
        run.Advance(seconds);
        EXPECT_TRUE(strip.questAnimationInProgress());
    }
    run.Advance(2);
    EXPECT_GT(run.Context().player->gameData->activeQuests.size(), 1u);
    for (const auto& questId : run.Context().player->gameData->activeQuests) {
        EXPECT_TRUE(strip.GetQuestViewByID(questId)) << questId.str();
    }
    EXPECT_FALSE(strip.questAnimationInProgress());
    ExpectAllAtHome();
}

TEST_F(QuestTest, OneThatIsListedTwiceIsDeliveredTwice) {
    Lay("b-4 b-4");
    Want({"b4", "b4"});
    const Object& cards = *strip.GetQuestViewByID("b4")->object->Parent();
    EXPECT_EQ(cards.Children().size(), 2u);
    for (const size_t cell : {0, 1}) {
        EXPECT_EQ(State("b4"), "1!");
        grid->onItemDoubleClicked(*CellAt(cell).mergeItemView());
        EXPECT_EQ(Active(), cell == 0 ? "b4 " : "");
    }
}

TEST_F(QuestTest, AnItemGoesWhereItBringsMost) {
    Lay("b-3 b-2");
    Want({"b3", "b3b2"});
    EXPECT_EQ(State("b3b2"), "2!");
    grid->onItemDoubleClicked(*CellAt(0).mergeItemView());
    EXPECT_EQ(Active(), "b3 ");
}

// The record has room for one fight, so the second quest would take the place of the attack.
TEST_F(QuestTest, TheFightOfOneBeginsBeforeAnotherIsDelivered) {
    Lay(ItemsOf("toArms") + ItemsOf("toTheSpades"));
    Want({"toArms", "toTheSpades"});
    run.Advance(0.5);
    ASSERT_EQ(run.Tap("toArms/m_CompleteQuestButton"), "");
    run.Context().dialogQueue->AddPopupToQueue(Unowned([](const Action& whenClosed) { whenClosed(); }));
    run.Tap("toTheSpades/m_CompleteQuestButton");
    EXPECT_TRUE(run.WaitFor("AttackDialog"));
    EXPECT_NE(Active().find("toTheSpades"), std::string::npos);
    for (int i = 0; i < 200 && run.Find("AttackDialog"); ++i) PlayFight(run), run.Advance(0.25);
    run.Advance(3);
    EXPECT_EQ(run.Tap("toTheSpades/m_CompleteQuestButton"), "");
    EXPECT_TRUE(run.WaitFor("RaidDialog"));
}

// Whoever has all the shields there is room for gets the energy that the items have cost.
TEST_F(QuestTest, ShieldsThatFindNoRoomBecomeEnergy) {
    const auto balance = [&](CurrencyType type) {
        return run.Context().playerCurrencyService->GetTotalAvailableCurrencyAmount(*run.Context().player->coreInfo,
                                                                                    type);
    };
    for (const int64_t shields : {2, 3}) {
        Lay("powder-2");
        Want({"onGuard", "b4"});
        Frame();
        run.Context()
            .playerCurrencyService->GetCurrency(*run.Context().player->coreInfo, CurrencyType::Shields)
            ->amount = shields;
        const int64_t energy = balance(CurrencyType::Energy);
        grid->onItemDoubleClicked(*CellAt(0).mergeItemView());
        EXPECT_EQ(balance(CurrencyType::Shields), 3);
        EXPECT_EQ(balance(CurrencyType::Energy), energy + (shields == 3 ? 2 : 0));
        run.Advance(4);
    }
}

TEST_F(QuestTest, AHandHelpsOnlyOnTheFirstLand) {
    Lay("b-3 b-1");
    Want({"b3", "b4"});
    const TutorialPointer& hand = *strip.Pointer().GetInChildren<TutorialPointer>(true);
    run.Advance(5);
    EXPECT_FALSE(hand.IsPointerVisible());
    run.Context().player->coreInfo->landProgress->landNumber = 1;
    run.Advance(5);
    EXPECT_TRUE(hand.IsPointerVisible());
    grid->onItemDoubleClicked(*CellAt(0).mergeItemView());
    run.Advance(1);
    EXPECT_FALSE(hand.IsPointerVisible());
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

// Whoever delivers faster than the server answers has no card that cannot be delivered.
TEST_F(QuestTest, QuickDeliveriesLeaveTheCardsOfTheRecord) {
    Lay("b-3 b-2 b-4");
    Want({"b3", "b2", "b4", "tools5"});
    Frame();
    for (int cell = 0; cell < 3; ++cell) {
        grid->onItemDoubleClicked(*CellAt(cell).mergeItemView());
        run.Advance(0.3);
    }
    run.Advance(6);
    std::multiset<std::string> shown, active;
    for (const auto& card : strip.GetQuestViewByID("tools5")->object->Parent()->Children()) {
        shown.insert(card->Get<QuestView>()->Quest().questId.str());
    }
    for (const auto& questId : run.Context().player->gameData->activeQuests) active.insert(questId.str());
    EXPECT_EQ(shown, active);
    EXPECT_EQ(active.size(), 5u);
}

TEST_F(QuestTest, WhoIsRefusedNewQuestsGetsThemLater) {
    Lay("b-3 b-2");
    Want({"b3"});
    Frame();
    Server().trouble.refuses = true;
    grid->onItemDoubleClicked(*CellAt(0).mergeItemView());
    run.Advance(5);
    EXPECT_EQ(Active(), "");
    Server().trouble.refuses = false;
    run.Advance(12);
    EXPECT_NE(Active(), "");
    EXPECT_TRUE(strip.GetQuestViewByID(run.Context().player->gameData->activeQuests.at(0)));
}

// Somebody who merges what can be merged, delivers what is ready, sells when the board is full and otherwise taps twice
// on generators, coins and the like.
TEST_F(QuestTest, ASimplePlayerDeliversTenQuests) {
    PlayerCoreTO& core = *run.Context().player->coreInfo;
    run.Context().playerCurrencyService->TopUpCurrency(core, CurrencyType::Energy, 3000);
    int delivered = 0;
    strip.onQuestCompleted.Add(Unowned([&delivered](const QuestTemplate&) { ++delivered; }));
    const auto middle = [&](const Ref<MergeGridItemViewBase>& view) {
        return grid->GetCell(*view->mergeItemTO()->position)->object->WorldRect().Center();
    };
    const auto merge = [&] {
        const auto views = grid->allMergeItemViews();
        for (const auto& moved : views) {
            if (moved->mergeItemTO()->mergeItemStatus != MergeItemStatus::Open) continue;
            for (const auto& receiver : views) {
                if (!receiver->mergeItemTO()->CanMerge(*moved->mergeItemTO(), run.Context().Config())) continue;
                Fingers().Down(1, middle(moved));
                Fingers().Move(1, middle(receiver) + Vec2{1, 0});
                Fingers().Move(1, middle(receiver));
                Fingers().Up(1, middle(receiver));
                return true;
            }
        }
        return false;
    };
    const auto deliver = [&] {
        std::vector<QuestView*> cards;
        strip.object->CollectInChildren(cards);
        for (QuestView* card : cards) {
            if (!card->IsComplete() || card->IsHiding()) continue;
            card->completeQuestButton().onClick();
            return true;
        }
        return false;
    };
    for (int step = 0; step < 9000 && delivered < 10; ++step) {
        run.Advance(0.05);
        if (PlayFight(run) || deliver() || merge()) continue;
        const auto views = grid->allMergeItemViews();
        const Ref<MergeGridItemViewBase> any =
            views[static_cast<size_t>(Random::Below(static_cast<int>(views.size())))];
        const MergeItemTO& item = *any->mergeItemTO();
        if (item.mergeItemStatus != MergeItemStatus::Open) continue;
        if (item.IsGenerator() || !run.Context().mergeItemService->GetMergeItemCurrencyRewards(item).empty()) {
            for (int tap = 0; tap < 2; ++tap) Fingers().Down(1, middle(any)), Fingers().Up(1, middle(any));
        } else if (grid->noPossibleMoves()) {
            grid->SelectMergeItem(any->mergeItemTO());
            grid->AddPendingSellForSelectedMergeItem();
        }
    }
    EXPECT_EQ(delivered, 10);
    run.Advance(3);
    ExpectAllAtHome();
}

}  // namespace
