#include "app/GameReloader.h"
#include "app/LocalisationRepository.h"
#include "app/Names.h"
#include "app/PlayerCache.h"
#include "config/GameConfig.h"
#include "engine/device/DeviceFiles.h"
#include "engine/motion/SimpleAnimation.h"
#include "game/combat/AttackRaidService.h"
#include "game/slot/SlotMachineBetControls.h"
#include "game/slot/SlotMachineMiniGameDialog.h"
#include "model/CurrencyHelper.h"
#include "net/AskServer.h"
#include "offline/NextResults.h"
#include "schema/board_requests.h"
#include "schema/currency.h"
#include "schema/currency_types.h"
#include "schema/friends.h"
#include "schema/land_progress.h"
#include "schema/mini_game_requests.h"
#include "schema/progress.h"
#include "schema/slot.h"
#include "tests/game/Fights.h"
#include "tests/game/Hearing.h"
#include "tests/game/OfflineGame.h"
#include "ui/DialogQueue.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"
#include "ui/rewards/MetaGameRewardDialog.h"

namespace {

class SpinTest : public OfflineGameTest {
protected:
    SpinTest() { OpenReels(); }

    void OpenReels() {
        LogIn();
        run.Context().rootUI->GetMainDialog()->SetPageImmediate(MainDialogPageType::SlotMachine);
        run.Advance(1);
        Server().QueueMockSpinResult("Coin-3");
        reward = run.Context().Config().GetRewardKeyCurrencyAmount("Coin3z", LandNumber())->amount;
        ASSERT_GT(reward, 0);
    }
    int32_t LandNumber() { return Player().coreInfo->landProgress->landNumber; }

    // The reels turn by themselves from now on, though the finger stays where it is, and bring no fight.
    void HoldSpinButton() {
        run.Advance(2);  // it is explained by now
        if (run.Find("PopUpDialog")) run.PressKey("Escape");
        run.Advance(1);
        for (int i = 0; i < 20; ++i) Server().QueueMockSpinResult("Coin-3");
        ASSERT_EQ(run.Press("playButton"), "");
        run.Advance(2);
    }

    // The symbol in the middle of the reel's window.
    SlotSymbolType SymbolOnReel(int number) {
        Object& reel = *run.Find("slotReels#" + std::to_string(number));
        std::vector<SlotSymbolView*> views;
        reel.CollectInChildren(views);
        const float middle = reel.WorldRect().Center().y;
        const auto distance = [&](const SlotSymbolView* view) {
            return std::abs(view->object->WorldRect().Center().y - middle);
        };
        const SlotSymbolView* nearest =
            *std::min_element(views.begin(), views.end(), [&](auto* a, auto* b) { return distance(a) < distance(b); });
        for (const SlotSymbolTemplate& symbol : run.Context().Config().slotSymbols) {
            const Sprite sprite = run.Context().uiService->LoadSpriteFromSheet("SlotMachine", symbol.spriteName.str());
            if (nearest->slotSymbolImage().GetSprite() == sprite) return symbol.slotSymbolType;
        }
        return {};
    }

    int64_t reward = 0;  // of the next spin
};

// The reels stop on what the server decided, the balance grows by what it gave, and the bar shows it.
TEST_F(SpinTest, TheReelsShowEachResultAndPayIt) {
    const GameConfig& config = run.Context().Config();
    for (const ResultWeighting& result : config.slotWeightings) {
        if (result.newPlayerGameState != GameState{}) continue;  // fights have their own screens
        SCOPED_TRACE(result.id.str());
        std::string key = result.id.str() + "z";
        std::erase(key, '-');
        const CurrencyAmount* won = config.GetRewardKeyCurrencyAmount(key, LandNumber());
        const bool paysCoins = won && won->currencyTemplateId == "Standard";
        const int64_t before = Balance(CurrencyType::Standard);
        Server().QueueMockSpinResult(result.id);
        ASSERT_EQ(run.Tap("playButton"), "");
        run.Advance(7);

        std::map<SlotSymbolType, int> shown;
        for (int reel = 1; reel <= 3; ++reel) ++shown[SymbolOnReel(reel)];
        for (const SymbolsRequiredInfo& required : result.symbolsRequired) {
            EXPECT_EQ(shown[required.symbolType], required.amount);
            shown.erase(required.symbolType);
        }
        for (const auto& [symbol, count] : shown) EXPECT_EQ(count, 1) << "fillers must not look like a win";
        EXPECT_EQ(Balance(CurrencyType::Standard), before + (paysCoins ? won->amount : 0));
        EXPECT_EQ(run.TextOf(*run.Find("currencyDisplayList#1")),
                  CurrencyHelper::FormatCurrencyAmount(Balance(CurrencyType::Standard)));
    }
}

// All reels start from the same symbol, but no three alike may be seen before they stop.
TEST_F(SpinTest, TheReelsFollowEachOther) {
    ASSERT_EQ(run.Tap("playButton"), "");
    run.Advance(0.5);
    EXPECT_NE(SymbolOnReel(1), SymbolOnReel(2));
    EXPECT_NE(SymbolOnReel(2), SymbolOnReel(3));
}

// Whenever the game is killed, the spin is paid once and its reward is there once.
TEST_F(SpinTest, AKillAtAnyMomentLosesAndDoublesNothing) {
    for (const double moment : {0.02, 0.9, 1.05, 1.4, 2.0, 4.0}) {
        const int64_t coins = Balance(CurrencyType::Standard), spins = Balance(CurrencyType::Spins);
        ASSERT_EQ(run.Tap("playButton"), "");
        run.Advance(moment);
        run.Restart();
        OpenReels();
        const bool isTold = run.Find("ConfirmationPopup") != nullptr;
        EXPECT_EQ(isTold, moment < 1) << "before the answer";
        if (isTold) {
            EXPECT_EQ(run.Tap("ConfirmationPopup/btnConfirm"), "");
            run.Advance(1);
            EXPECT_EQ(run.Tap("RewardDialog/confirmButton"), "");
            run.Advance(3);
        }
        EXPECT_EQ(Balance(CurrencyType::Standard), coins + reward) << "killed after " << moment;
        EXPECT_EQ(Balance(CurrencyType::Spins), spins - 1) << "killed after " << moment;
    }
}

// A refused spin costs nothing, even if the player ends the game at once.
TEST_F(SpinTest, AWinCountsHoweverLateItComes) {
    const int64_t coins = Balance(CurrencyType::Standard), spins = Balance(CurrencyType::Spins);
    Server().trouble.responseSeconds = 8;
    ASSERT_EQ(run.Tap("playButton"), "");
    run.Advance(7);
    EXPECT_TRUE(run.Find("topMessageDisplayer/messageText")) << "it looks like a turn that has won nothing";
    run.Advance(2);
    EXPECT_TRUE(run.Find("RewardDialog")) << "nobody sees what has come";
    run.Advance(3);
    EXPECT_EQ(Balance(CurrencyType::Standard), coins + reward);
    EXPECT_EQ(run.TextOf(*run.Find("currencyDisplayList#1")), CurrencyHelper::FormatCurrencyAmount(coins + reward));
    Server().trouble.refuses = true;
    for (const bool ends : {false, true}) {
        ASSERT_EQ(run.Tap("playButton"), "");
        if (ends) {
            run.Restart();
            OpenReels();
        } else {
            run.Advance(7);
        }
        EXPECT_EQ(Balance(CurrencyType::Spins), spins - 1);
    }
    const int64_t gems = Balance(CurrencyType::Premium);
    const auto unknown = std::make_shared<PlayMiniGameCommand>();
    EXPECT_TRUE(PayFor(run.Context(), *unknown, CurrencyType::Premium, 5));
    AskServer(run.Context(), unknown, {}, {});
    run.Advance(0.1);
    run.Restart();
    OpenReels();
    EXPECT_EQ(Balance(CurrencyType::Premium), gems) << "refused by a status";
}

TEST_F(SpinTest, ALoginInTheMiddleOfASpinEndsItsSound) {
    Player().gameData->playerSettings->musicOn = false;
    ASSERT_EQ(run.Tap("playButton"), "");
    run.Advance(0.3);
    IsHeard(2);  // the press
    EXPECT_TRUE(IsHeard(0.5)) << "the reels";
    run.Context().gameReloader->ReShowLoginPage();
    run.Advance(0.1);
    IsHeard(5);
    EXPECT_FALSE(IsHeard(2));
}

TEST_F(SpinTest, ABeginnersAttackThatWasCutOffComesBackWithTheHand) {
    Player().gameData->usedTutorialSlotResults = 1;
    Player().gameData->gameState = GameState::Attack;
    Server().SaveSoon();
    run.Advance(0.5);
    run.Restart();
    LogIn();
    ASSERT_TRUE(run.WaitFor("AttackDialog/LandFeatureIcon"));
    EXPECT_TRUE(run.WaitFor("AttackDialog/TutorialPointer", 3));
    EXPECT_FALSE(run.Find("playerListButtonGroup"));
}

// The next target comes with the answer to a fight: without one, each further attack would be lost as well.
TEST_F(SpinTest, AnAttackWithoutATargetSaysSoAndTheNextLoginFindsOne) {
    Player().social->targetPlayer = {};
    Server().QueueMockSpinResult("Attack-3");
    ASSERT_EQ(run.Tap("playButton"), "");
    ASSERT_TRUE(run.WaitFor("AttackDialog"));
    ASSERT_TRUE(run.WaitUntilGone("AttackDialog"));
    ASSERT_TRUE(run.WaitFor("topMessageDisplayer/messageText"));
    EXPECT_EQ(run.TextOf(*run.Find("topMessageDisplayer/messageText")), "Nobody in sight. Better luck next time.");
    run.Advance(2);
    AskServer(run.Context(), std::make_shared<GetQuestsCommand>(), {}, {});
    EXPECT_TRUE(run.Context().attackRaidService->ResumeWaiting()) << "whatever else the server is asked";
    Server().SaveSoon();
    run.Advance(0.5);
    run.Restart();
    OpenReels();
    EXPECT_TRUE(Player().social->targetPlayer);
}

// The first shot has hit, and the server has refused the second one, which is still to come.
TEST_F(SpinTest, ADoubleAttackThatWasHalfFoughtGoesOnBeforeAnotherTurn) {
    AttackRaidService& fights = *run.Context().attackRaidService;
    Player().gameData->gameState = GameState::DoubleAttackOne;
    ASSERT_TRUE(fights.ResumeWaiting());
    for (int i = 0; i < 400 && Player().gameData->gameState == GameState::DoubleAttackOne; ++i) {
        PlayFight(run), run.Advance(0.1);
    }
    Server().trouble.refuses = true;
    for (int i = 0; i < 400 && fights.IsFightDue(); ++i) PlayFight(run), run.Advance(0.1);
    run.Advance(3);
    Server().trouble.refuses = false;
    EXPECT_EQ(Player().gameData->gameState, GameState::DoubleAttackTwo);
    EXPECT_TRUE(fights.ResumeWaiting());
}

// The list of players to attack may be older than what the server knows of them.
TEST_F(SpinTest, WhoeverIsBehindAPeaceShieldIsNotAttacked) {
    Shared<PlayerInfoTO> rogue = protobuf::Make<PlayerInfoTO>();
    rogue->playerId = "rogue";
    run.Context().playerCache->GetPlayerData(rogue->Clone(), true);
    rogue->peaceShieldEndTime = std::numeric_limits<int64_t>::max();
    Player().social->revengePlayers.Add(rogue);
    Server().QueueMockSpinResult("Attack-3");
    ASSERT_EQ(run.Tap("playButton"), "");
    ASSERT_TRUE(run.WaitFor("AttackDialog/LandFeatureIcon"));
    const std::string named = run.TextOf(*run.Find("AttackDialog/playerNameText"));
    ASSERT_EQ(run.Tap("revengeListButton"), "");
    run.Advance(1);
    ASSERT_EQ(run.Tap("attackButton#2"), "");
    ASSERT_TRUE(run.WaitFor("topMessageDisplayer/messageText"));
    EXPECT_EQ(run.TextOf(*run.Find("topMessageDisplayer/messageText")), "They have a Peace Shield up.");
    EXPECT_EQ(run.TextOf(*run.Find("AttackDialog/playerNameText")), named);
    EXPECT_TRUE(run.WaitFor("AttackDialog/LandFeatureIcon"));
}

TEST_F(SpinTest, AFightThatIsCutOffIsWorthItsBet) {
    constexpr int kBet = 2;
    Server().QueueMockSpinResult("Attack-3");
    auto& page = *run.Find("SlotMachineMiniGameDialog")->Get<SlotMachineMiniGameDialog>();
    Player().coreInfo->landProgress->landNumber = 8;
    Player().gameData->lastSpinAmount = kBet;
    run.Find("betControls")->Get<SlotMachineBetControls>()->Refresh();
    page.Play();
    run.Advance(2);
    run.Restart();
    LogIn();
    ASSERT_TRUE(run.WaitFor("AttackDialog"));
    ASSERT_TRUE(run.WaitFor("AttackDialog/betMultiplierTextTarget"));
    EXPECT_EQ(run.TextOf(*run.Find("AttackDialog/betMultiplierTextTarget")), "x2");
    const int64_t coins = Balance(CurrencyType::Standard);
    Server().memory.Of<ForcedFight>().defence = ForcedFight::Defence::Nobody;
    for (int i = 0; i < 100 && run.Find("AttackDialog"); ++i) PlayFight(run), run.Advance(0.25);
    EXPECT_GE(Balance(CurrencyType::Standard), coins + kBet * 40'000);
}

TEST_F(SpinTest, ARaidThatComesLateIsPlayedAndTheNextVictimIsKnown) {
    const auto victim = [this] {
        const PlayerInfoTO& next = *Player().social->GetRaidTargetPlayer()->playerInfo;
        return GetPlayerName(*run.Context().localisation, next);
    };
    const std::string first = victim();
    EXPECT_EQ(run.TextOf(*run.Find("targetPlayerDisplay/playerNameText")), first);
    Server().QueueMockSpinResult("Raid-3");
    Server().memory.Of<ForcedFight>() = {.hasChest = false};  // it would be opened after the raid
    Server().trouble.responseSeconds = 8;
    ASSERT_EQ(run.Tap("playButton"), "");
    run.Advance(7);
    EXPECT_FALSE(run.Find("RaidDialog"));
    ASSERT_TRUE(run.WaitFor("RaidDialog"));
    for (int i = 0; i < 200 && run.Find("RaidDialog"); ++i) PlayFight(run), run.Advance(0.5);
    run.Advance(12);
    EXPECT_NE(victim(), first);
    EXPECT_EQ(run.TextOf(*run.Find("targetPlayerDisplay/playerNameText")), victim());
}

// The press comes before the fight has covered the button.
TEST_F(SpinTest, WhoSpinsAgainAsALateRaidOpensKeepsIt) {
    Server().QueueMockSpinResult("Raid-3");
    Server().memory.Of<ForcedFight>() = {.hasChest = false};
    Server().trouble.responseSeconds = 8;
    ASSERT_EQ(run.Tap("playButton"), "");
    for (int i = 0; i < 600 && Player().gameData->gameState == GameState::Base; ++i) run.Advance(1.0 / 60);
    Server().trouble.responseSeconds = 0;
    Server().QueueMockSpinResult("Attack-3");
    const int64_t spins = Balance(CurrencyType::Spins);
    ASSERT_EQ(run.Tap("playButton"), "");
    EXPECT_TRUE(run.Context().attackRaidService->ResumeWaiting()) << "nor does a quest lead to another one";
    run.Advance(2);
    EXPECT_TRUE(run.Find("RaidDialog"));
    EXPECT_EQ(Player().gameData->gameState, GameState::Steal);
    EXPECT_EQ(Balance(CurrencyType::Spins), spins);
    for (int i = 0; i < 200 && run.Find("RaidDialog"); ++i) PlayFight(run), run.Advance(0.5);
    run.Advance(12);
    ASSERT_EQ(run.Tap("playButton"), "");
    run.Advance(0.5);
    EXPECT_EQ(Balance(CurrencyType::Spins), spins - 1) << "the reels turn again";
}

// Another turn could lead to another fight, and then nothing would be left of the first.
TEST_F(SpinTest, WhoSpinsAgainBeforeTheAnswerGoesOnWaitingForIt) {
    const int64_t spins = Balance(CurrencyType::Spins);
    Server().QueueMockSpinResult("Raid-3");
    Server().trouble.responseSeconds = 10;
    ASSERT_EQ(run.Tap("playButton"), "");
    run.Advance(8);
    EXPECT_TRUE(run.Context().attackRaidService->ResumeWaiting()) << "a quest or a warrant could, too";
    ASSERT_EQ(run.Tap("playButton"), "");
    run.Advance(1);
    EXPECT_EQ(Balance(CurrencyType::Spins), spins - 1);
    EXPECT_TRUE(run.WaitFor("RaidDialog"));
    EXPECT_EQ(Balance(CurrencyType::Spins), spins - 1);
}

TEST_F(SpinTest, APageThatIsAskedForComesAfterTheFight) {
    Server().QueueMockSpinResult("Attack-3");
    Object& reel = *run.Find("slotReels#1");
    ASSERT_EQ(run.Tap("playButton"), "");
    run.Advance(1.5);
    ASSERT_EQ(run.Tap("Merge"), "") << "this page comes when the reels stand, but not now";
    ASSERT_TRUE(run.WaitFor("AttackDialog"));
    run.Advance(2);
    const MainDialog& main = *run.Context().rootUI->GetMainDialog();
    EXPECT_EQ(main.CurrentPageType(), MainDialogPageType::SlotMachine);
    for (int i = 0; i < 200 && run.Find("AttackDialog"); ++i) PlayFight(run), run.Advance(0.25);
    run.Advance(3);
    EXPECT_EQ(main.CurrentPageType(), MainDialogPageType::Merge) << "but after the fight it does";
    std::vector<SimpleAnimation*> pulses;  // of the symbols that have led to the fight
    reel.CollectInChildren(pulses);
    EXPECT_FALSE(pulses.empty());
    EXPECT_TRUE(std::ranges::none_of(pulses, &SimpleAnimation::IsPlaying));
}

TEST_F(SpinTest, AutoSpinGoesOnWhenALevelOfAnEventIsPaid) {
    HoldSpinButton();
    run.Advance(1);
    CurrencyList prize;
    prize.Add(protobuf::Make<CurrencyAmount>("Energy", 8));
    run.Context().rootUI->Open<MetaGameRewardDialog>(prize, CurrencyList(), Vec2(), RewardCallbacks());
    run.Advance(1);
    EXPECT_TRUE(run.Find("MetaGameRewardDialog"));
    run.Advance(6);
    EXPECT_FALSE(run.Find("MetaGameRewardDialog"));
    const int64_t spins = Balance(CurrencyType::Spins);
    run.Advance(6);
    EXPECT_LT(Balance(CurrencyType::Spins), spins);
}

TEST_F(SpinTest, ASlowLineIsToldOfOnceAndNotAtEachTurn) {
    HoldSpinButton();
    for (const double seconds : {6., 12.}) {
        for (int i = 0; i < 20; ++i) Server().QueueMockSpinResult("Coin-3");
        Server().trouble.responseSeconds = 1;
        run.Advance(15);
        Server().trouble.responseSeconds = seconds;
        const int64_t coins = Balance(CurrencyType::Standard);
        int told = 0;
        bool wasShown = false;
        for (int i = 0; i < 600; ++i) {
            run.Advance(0.1);
            const bool isShown = run.Find("topMessageDisplayer/messageText");
            told += isShown && !wasShown;
            wasShown = isShown;
        }
        EXPECT_GE(Balance(CurrencyType::Standard), coins + 3 * reward);
        EXPECT_EQ(told, 1) << seconds;
    }
}

TEST_F(SpinTest, WhoLeavesThePageStopsAutoSpin) {
    HoldSpinButton();
    ASSERT_EQ(run.Tap("Land"), "");
    run.Advance(8);
    const int64_t spins = Balance(CurrencyType::Spins);
    run.Advance(10);
    EXPECT_EQ(Balance(CurrencyType::Spins), spins);
}

TEST_F(SpinTest, AutoSpinWaitsBeneathAPopup) {
    HoldSpinButton();
    ASSERT_EQ(run.Tap("tipsButton"), "");
    run.Advance(6);
    const int64_t spins = Balance(CurrencyType::Spins);
    run.Advance(6);
    EXPECT_EQ(Balance(CurrencyType::Spins), spins);
    ASSERT_EQ(run.Tap("PopUpDialog/closeButton"), "");
    run.Advance(0.5);
    EXPECT_LT(Balance(CurrencyType::Spins), spins);
    ASSERT_EQ(run.Tap("miniShopButton"), "");
    run.Advance(5);
    EXPECT_TRUE(run.Find("closeShopButton")) << "it opens when the reels stand still";
}

TEST_F(SpinTest, NoPopupComesOverTurningReelsByItself) {
    HoldSpinButton();
    const auto& page = *run.Context().rootUI->GetMainDialog()->GetPage<SlotMachineMiniGameDialog>();
    MultiPageDialogQueue& queue = *run.Context().dialogQueue;
    for (const bool isForPage : {false, true}) {
        while (!page.IsSpinning()) run.Advance(0.1);
        std::optional<bool> didTurn;
        const OpenPopupAction open(run.Context().rootUI.get(), [&](const Action&) { didTurn = page.IsSpinning(); });
        isForPage ? queue.AddPopupToQueueForPage(open, MainDialogPageType::None) : queue.AddPopupToQueue(open);
        run.Advance(8);
        ASSERT_TRUE(didTurn) << "one turn follows the other";
        EXPECT_FALSE(*didTurn);
    }
}

TEST_F(SpinTest, TheTapThatStopsAutoSpinPaysForNoOther) {
    run.Advance(2);  // it is explained by now
    if (run.Find("PopUpDialog")) run.PressKey("Escape");
    run.Advance(1);
    int clicks = 0;
    run.Find("playButton")->Get<CustomButton>()->onClick.Add(Unowned([&] { ++clicks; }));
    ASSERT_EQ(run.Hold("playButton", 2), "");
    EXPECT_EQ(clicks, 0) << "letting go sounds like another press";
    const auto& page = *run.Find("SlotMachineMiniGameDialog")->Get<SlotMachineMiniGameDialog>();
    ASSERT_TRUE(page.IsSpinning());
    while (page.IsSpinning()) run.Advance(0.02);
    ASSERT_TRUE(run.WaitUntilGone("confirmButton")) << "a prize may come first";
    const int64_t spins = Balance(CurrencyType::Spins);
    EXPECT_EQ(run.Tap("playButton"), "");
    run.Advance(1);
    EXPECT_EQ(Balance(CurrencyType::Spins), spins);
}

// A player can have three shields.
TEST_F(SpinTest, AShieldTooManyIsPaidInEnergy) {
    PlayerCoreTO& core = *Player().coreInfo;
    run.Context().playerCurrencyService->GetCurrency(core, CurrencyType::Shields)->amount = 2;
    for (const int64_t energy : {0, 10, 10}) {
        const int64_t before = Balance(CurrencyType::Energy);
        Server().QueueMockSpinResult("Shield-3");
        ASSERT_EQ(run.Tap("playButton"), "");
        run.Advance(7);
        EXPECT_EQ(Balance(CurrencyType::Shields), 3);
        EXPECT_EQ(Balance(CurrencyType::Energy), before + energy);
        EXPECT_EQ(run.TextOf(*run.Find("currencyDisplayList#2")), std::to_string(before + energy));
    }
}

TEST_F(SpinTest, TwoPressesAreOneSpin) {
    const int64_t coins = Balance(CurrencyType::Standard), spins = Balance(CurrencyType::Spins);
    auto& page = *run.Find("SlotMachineMiniGameDialog")->Get<SlotMachineMiniGameDialog>();
    Player().coreInfo->landProgress->landNumber = 8;
    Player().gameData->lastSpinAmount = 2;
    run.Find("betControls")->Get<SlotMachineBetControls>()->Refresh();
    Player().gameData->lastSpinAmount = 10;  // for which there are too few spins
    page.Play();
    page.Play();
    EXPECT_EQ(Balance(CurrencyType::Spins), spins - 2);
    run.Advance(5);
    EXPECT_EQ(Player().gameData->lastSpinAmount, 10) << "it comes back with more spins";
    EXPECT_FALSE(page.IsSpinning());
    EXPECT_EQ(Balance(CurrencyType::Standard), coins + 2 * reward) << "of two spins";
}

TEST_F(SpinTest, EachBetHasItsTurn) {
    Player().coreInfo->landProgress->landNumber = 15;
    run.Context().playerCurrencyService->TopUpCurrency(*Player().coreInfo, CurrencyType::Spins, 1000);
    Player().gameData->lastSpinAmount = 1;
    auto& bets = *run.Find("betControls")->Get<SlotMachineBetControls>();
    bets.Refresh();
    std::vector<int> seen;
    for (int i = 0; i < 5; ++i, bets.ChangeBet(1)) seen.push_back(bets.BetAmount());
    EXPECT_EQ(seen, (std::vector<int>{1, 2, 5, 10, 1}));
}

TEST_F(SpinTest, WhoHasChosenNoBetPlaysForTheLargest) {
    Player().gameData->lastSpinAmount = 0;
    Player().coreInfo->landProgress->landNumber = 15;
    ASSERT_EQ(run.Tap("playButton"), "");  // still for one, which is no choice
    run.Advance(5);
    run.Context().playerCurrencyService->TopUpCurrency(*Player().coreInfo, CurrencyType::Spins, 1000);
    run.Advance(0.5);
    EXPECT_EQ(run.TextOf(*run.Find("betText")), "Bet x10");
}

TEST_F(SpinTest, ASpinGoesOnWhileItsPageIsHidden) {
    const int64_t coins = Balance(CurrencyType::Standard);
    auto& page = *run.Find("SlotMachineMiniGameDialog")->Get<SlotMachineMiniGameDialog>();
    page.Play();
    run.Advance(0.3);
    page.object->SetActive(false);
    run.Advance(5);
    EXPECT_TRUE(page.CanChangePage());
    EXPECT_EQ(Balance(CurrencyType::Standard), coins + reward);
}

TEST_F(SpinTest, WithoutAnAnswerTheReelsStopAndNothingIsWon) {
    const int64_t coins = Balance(CurrencyType::Standard);
    auto& page = *run.Find("SlotMachineMiniGameDialog")->Get<SlotMachineMiniGameDialog>();
    page.Play();
    Server().StopAllRoutines();  // the answer never comes
    run.Advance(5.3);
    EXPECT_TRUE(page.IsSpinning());
    run.Advance(1.5);
    EXPECT_FALSE(page.IsSpinning());
    EXPECT_EQ(Balance(CurrencyType::Standard), coins);
}

TEST_F(SpinTest, LessonsOfADamagedRecordBeginAnew) {
    Player().gameData->usedTutorialSlotResults = -1'000'000;
    run.Find("SlotMachineMiniGameDialog")->Get<SlotMachineMiniGameDialog>()->Play();
    run.Advance(5);
    EXPECT_EQ(Player().gameData->usedTutorialSlotResults, 1);
}

TEST_F(SpinTest, ADamagedSaveIsSetAside) {
    DeviceFiles::Write(MockGameRpcService::PlayerFile(), "\x0A\x05x");
    run.Restart();
    OpenReels();
    EXPECT_EQ(Balance(CurrencyType::Spins), 120);
    EXPECT_TRUE(DeviceFiles::Exists(MockGameRpcService::PlayerFile() + ".damaged"));
}

}  // namespace
