// Chests and wild cards with a server that is late, refuses or says nothing: nothing is paid in vain, every screen
// ends.
#include "config/CardSetTemplate.h"
#include "config/GameConfig.h"
#include "game/board/mysterybox/MysteryBoxDialog.h"
#include "game/cards/CardCache.h"
#include "game/cards/CardSetPopup.h"
#include "game/cards/ChestDialog.h"
#include "game/cards/CollectionDialog.h"
#include "game/cards/ReceivedCards.h"
#include "model/MetaGameService.h"
#include "model/PlayerService.h"
#include "schema/currency_types.h"
#include "schema/events.h"
#include "schema/friends.h"
#include "schema/land_progress.h"
#include "schema/mini_games.h"
#include "schema/progress.h"
#include "services/StandIns.h"
#include "tests/game/OfflineGame.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

namespace {

struct Trouble {
    const char* name;
    ServerTrouble server;
    bool arrives, arrivesAfterRestart;
};
const Trouble kTroubles[] = {{"late", {.responseSeconds = 6}, true, true},
                             {"later than the player waits", {.responseSeconds = 28}, true, true},
                             {"refused", {.refuses = true}, false, false},
                             {"never", {.isSilent = true}, false, true}};

class CardsTest : public OfflineGameTest {
protected:
    void SetUp() override { LogIn(); }
    int64_t Cards() {
        int64_t count = 0;
        for (const CurrencyAmount& card : std::as_const(*Player().coreInfo).lessUsedCurrencies) count += card.amount;
        return count;
    }
    // Some days have events with more cards or with crates, and a set may become complete. True: a crate flew by.
    bool CollectAll() {
        bool hasSeenCrate = false;
        const auto isOpen = [this] { return run.Find("ChestDialog") || run.Find("AttackRaidCrateTransition"); };
        for (int i = 0; i < 90 && isOpen(); ++i, run.Advance(0.5)) {
            for (const char* button : {"finishButton", "collectButton", "btnConfirm"}) run.Tap(button);
            hasSeenCrate |= run.Find("AttackRaidCrateTransition") != nullptr;
        }
        EXPECT_FALSE(isOpen());
        return hasSeenCrate;
    }
    int Unopened(const char* chest) {
        const RewardChestInfo* owned = std::as_const(*Player().gameData).rewardChests.Find(chest);
        return owned ? owned->numberOfFreeOpenings : 0;
    }
    int64_t WildCards() { return Balance("WildCard_Bronze") + Balance("WildCard_Silver") + Balance("WildCard_Gold"); }
    void StartAgain() {
        run.Restart();
        LogIn();
    }
};

TEST_F(CardsTest, AChestIsPaidForAndOpenedOrNeither) {
    constexpr int64_t kPrice = 60, kContent = 4;  // of the golden one
    for (const auto& [name, trouble, arrives, arrivesAfterRestart] : kTroubles) {
        SCOPED_TRACE(name);
        PlayerCurrencyService().TopUpCurrency(*Player().coreInfo, CurrencyType::Premium, kPrice);
        const int64_t gems = Balance("Premium"), cards = Cards();
        Server().trouble = trouble;
        bool isOver = false;
        ChestDialog::Show(run.Context(), {"gold"}, {}, {&run.Context(), [&] { isOver = true; }});
        EXPECT_EQ(Balance("Premium"), gems - kPrice);
        CollectAll();
        EXPECT_TRUE(isOver);
        run.Advance(5);
        EXPECT_EQ(Cards() >= cards + kContent, arrives);
        const bool isLate = trouble.responseSeconds > 25;
        EXPECT_EQ(run.Find("ChestDialog") != nullptr, isLate) << "it opens when it is here";
        CollectAll();
        StartAgain();
        EXPECT_EQ(Cards() >= cards + kContent || Unopened("gold") > 0, arrivesAfterRestart);
        EXPECT_EQ(Balance("Premium"), arrivesAfterRestart ? gems - kPrice : gems);
    }
}

TEST_F(CardsTest, AWonChestIsOpenedOnceThoughTheGameEndsOnTheWay) {
    for (const bool isAnswered : {true, false}) {
        SCOPED_TRACE(isAnswered);
        PlayerService::AddChests(*Player().gameData, "wood");
        const int64_t cards = Cards();
        Server().trouble.isSilent = !isAnswered;
        ChestDialog::Show(run.Context(), {"wood"}, {.isRewardChest = true}, {});
        run.Advance(2);
        StartAgain();
        EXPECT_EQ(Cards() > cards, isAnswered);
        EXPECT_EQ(Unopened("wood"), isAnswered ? 0 : 1) << "nobody has seen what was in it";
    }
}

TEST_F(CardsTest, ChestsThatCameTogetherOpenOneAfterTheOther) {
    int seen = 0;
    for (int i = 0; i < 2; ++i) PlayerService::AddChests(*Player().gameData, "wood");
    for (int i = 0; i < 2; ++i) {
        ChestDialog::Show(run.Context(), {"wood"}, {.isRewardChest = true}, {&run.Context(), [&] { ++seen; }});
        run.Advance(3);  // the first one's cards lie there, and nobody has collected them
        EXPECT_EQ(seen, 0);
    }
    CollectAll();
    EXPECT_EQ(seen, 2);
    EXPECT_EQ(Unopened("wood"), 0);
}

TEST_F(CardsTest, AWonChestThatStayedShutIsOfferedAtTheNextLogin) {
    PlayerService::AddChests(*Player().gameData, "wood");
    const int64_t cards = Cards();
    Server().trouble.refuses = true;
    ChestDialog::Show(run.Context(), {"wood"}, {.isRewardChest = true}, {});
    CollectAll();
    EXPECT_EQ(Cards(), cards);
    StartAgain();
    run.Context().rootUI->GetMainDialog()->SetPageImmediate(MainDialogPageType::Merge);
    ASSERT_TRUE(run.WaitFor("CompensationRewardsPopup/chestDisplays"));
    run.Advance(0.5);
    EXPECT_EQ(run.Tap("CompensationRewardsPopup/collectButton"), "");
    ASSERT_TRUE(run.WaitFor("ChestDialog"));
    CollectAll();
    EXPECT_GT(Cards(), cards);
    EXPECT_EQ(Player().gameData->rewardChests.Find("wood")->numberOfFreeOpenings, 0);
}

TEST_F(CardsTest, AChestOfAMysteryBoxIsThePlayersBeforeItIsShown) {
    auto ticket = protobuf::Make<MiniGameTicketInfo>();
    ticket->ticketId = "FruitMachine";
    ticket->miniGameType = MiniGameType::FruitMachine;
    ticket->ticketStatus = TicketStatus::InUse;
    ticket->amount = 1;
    ticket->prizeId = "chest";
    Player().gameData->miniGameTickets.Put(ticket->ticketId, ticket);
    MysteryBoxDialog::Resume(run.Context(), {});
    ASSERT_TRUE(run.WaitFor("claimRewardButton", 20));
    run.Advance(1);
    EXPECT_EQ(run.Tap("claimRewardButton"), "");
    run.Advance(1.1);
    ASSERT_TRUE(Player().gameData->rewardChests.Contains("wood"));
    EXPECT_EQ(Player().gameData->rewardChests.Find("wood")->numberOfFreeOpenings, 1);
}

// An event puts things for the board into chests.
TEST_F(CardsTest, WhatAChestBringsForTheBoardFliesThere) {
    GlobalContext& context = run.Context();
    const auto runs = [&] {
        return MetaGameService::GetFirstInProgressMetaGameOfType<ChestFlurryMetaGameTemplate>(
                   Player(), context.Config(), context.serverTime->NowMs()) != nullptr;
    };
    for (int day = 0; day < 7 && !runs(); ++day) context.serverTime->AddDebugMinutes(24 * 60);
    ASSERT_TRUE(runs());
    const auto crates = [&] { return Player().gameData->crateHolder.size(); };
    const size_t before = crates();
    int timesOver = 0;
    context.rootUI->Open<CollectionDialog>()->OpenCardsForChestsPopup();
    ChestDialog::Show(context, {"wood"}, {.isRewardChest = true}, {&context, [&] { ++timesOver; }});
    EXPECT_TRUE(run.WaitFor("finishButton", 20));
    EXPECT_GT(crates(), before) << "they are there at once";
    EXPECT_TRUE(CollectAll());
    EXPECT_FALSE(run.Find("CardsForChestsPopup")) << "its trades would open no chest any more";
    EXPECT_EQ(timesOver, 1);
    EXPECT_EQ(context.rootUI->GetMainDialog()->CurrentPageType(), MainDialogPageType::Merge);
    EXPECT_TRUE(run.Find("crateHolderDisplay"));
}

TEST_F(CardsTest, AVideoPaysForAChestAndTheNextOneWaits) {
    dynamic_cast<StandInAdverts&>(*run.Context().outsideServices->adverts).answer = ServiceResult::Success;
    run.Context().rootUI->GetMainDialog()->SetPageImmediate(MainDialogPageType::Shop);
    run.Advance(1);
    const int64_t cards = Cards();
    ASSERT_EQ(run.Tap("chestSection/buyButton#1"), "");
    EXPECT_TRUE(run.WaitFor("finishButton", 20));
    CollectAll();
    EXPECT_GE(Cards(), cards + 4);
    EXPECT_EQ(Player().gameData->rewardChests.Find("silver")->numberOfFreeOpenings, 0);
    run.Advance(2);
    EXPECT_TRUE(run.Find("chestSection/timerSlider"));
}

TEST_F(CardsTest, AWildCardIsSpentOnceHoweverOftenThePlayerPresses) {
    for (const auto& [name, trouble, arrives, arrivesAfterRestart] : kTroubles) {
        SCOPED_TRACE(name);
        const GameConfig& config = run.Context().Config();
        const CardSetTemplate& set = *config.GetSortedCardSets()[1];
        Player().coreInfo->lessUsedCurrencies.Clear();
        PlayerCurrencyService().TopUpCurrency(*Player().coreInfo, "WildCard_Silver", 2);
        run.Context().cardCache->LoadCardCache(*Player().coreInfo);
        run.Advance(0.5);
        const int64_t wildCards = WildCards();
        Server().trouble = trouble;
        for (int i = 0; i < 2 && Cards() == 0; ++i) {
            run.Context().rootUI->Open<CardSetPopup>(set, std::vector<std::string>(), Action());
            run.Advance(0.5);
            ASSERT_EQ(run.Tap("unlockButton"), "");
            run.WaitFor("btnConfirm", 26);
            run.Tap("btnConfirm");
            run.Advance(1);
        }
        run.Advance(3);
        EXPECT_EQ(Cards(), arrives);
        EXPECT_EQ(run.Tap("closeButton"), "") << "the player can go on";
        EXPECT_TRUE(run.WaitUntilGone("CardSetPopup"));
        StartAgain();
        EXPECT_EQ(Cards(), arrivesAfterRestart);
        EXPECT_EQ(WildCards(), wildCards - arrivesAfterRestart);
    }
}

TEST_F(CardsTest, ACardThatIsGivenMeanwhileCostsNoWildCard) {
    GlobalContext& context = run.Context();
    const CardSetTemplate& set = *context.Config().GetSortedCardSets()[1];
    Player().coreInfo->lessUsedCurrencies.Clear();
    PlayerCurrencyService().TopUpCurrency(*Player().coreInfo, "WildCard_Silver", 1);
    context.cardCache->LoadCardCache(*Player().coreInfo);
    run.Advance(0.5);
    context.rootUI->Open<CardSetPopup>(set, std::vector<std::string>(), Action());
    run.Advance(0.5);
    ASSERT_TRUE(run.Find("unlockButton"));
    for (const protobuf::Str& card : set.currencyTemplateIds) {
        ReceivedCards::Credit(context, ListOf(card, 1), true);
    }
    run.Advance(0.5);
    EXPECT_FALSE(run.Find("unlockButton"));
    EXPECT_EQ(run.TextOf(*run.Find("CardSetPopup/progress")), "9/9");
}

TEST_F(CardsTest, ASetPaysThoughItsLastTwoCardsComeAtOnce) {
    GlobalContext& context = run.Context();
    const CardSetTemplate& set = *context.Config().GetSortedCardSets()[1];
    Player().coreInfo->lessUsedCurrencies.Clear();
    PlayerCurrencyService().TopUpCurrency(*Player().coreInfo, "WildCard_Silver", 1);
    for (size_t i = 2; i < set.currencyTemplateIds.size(); ++i) {
        PlayerCurrencyService().TopUpCurrency(Player().coreInfo->lessUsedCurrencies, set.currencyTemplateIds[i], 1);
    }
    context.cardCache->LoadCardCache(*Player().coreInfo);
    run.Advance(0.5);
    context.rootUI->Open<CardSetPopup>(set, std::vector<std::string>(), Action());
    run.Advance(0.5);
    const int64_t spins = Balance("Spins");
    ASSERT_EQ(run.Tap("unlockButton"), "");
    Server().Tell([card = set.currencyTemplateIds[0]](OfflineGame& game) {  // before the answer
        Shared<SentNotification> given = GenerateTribeNotification(game, TribeMessageType::ChatCardDonate);
        given->tribeMessageNotificationTO->gift = ListOf(card, 1);
        return given;
    });
    run.Advance(4);
    EXPECT_GE(Balance("Spins"), spins + AmountOf(set.rewardCurrencies, CurrencyType::Spins));
}

TEST_F(CardsTest, ASetMayNameACardThatNobodyKnows) {
    PlayerCoreTO& core = *Player().coreInfo;
    core.landProgress->landNumber = 20;
    Player().social->friends.push_back("anna");
    Shared<CardSetTemplate> set = run.Context().Config().GetSortedCardSets()[0]->Clone();
    PlayerCurrencyService().TopUpCurrency(core, set->currencyTemplateIds[0].str(), 3);
    run.Context().cardCache->LoadCardCache(core);
    set->currencyTemplateIds.push_back("unknown");
    run.Context().rootUI->Open<CardSetPopup>(*set, std::vector<std::string>(), Action());
    run.Advance(0.5);
    ASSERT_EQ(run.Tap("m_Card/button#1"), "");
    ASSERT_TRUE(run.WaitFor("CardDisplayDialog"));
    run.Advance(0.8);
    ASSERT_EQ(run.Tap("CardDisplayDialog/sendButton"), "");
    ASSERT_TRUE(run.WaitFor("SendCardsPopup"));
    run.PressKey("Escape");
    EXPECT_TRUE(run.WaitUntilGone("SendCardsPopup"));
    EXPECT_TRUE(run.Find("CardSetPopup"));
}

}  // namespace
