// The client changes the player's record by itself, the server by what it hears: both must hold the same.
#include <gtest/gtest.h>

#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "engine/device/Time.h"
#include "engine/ui/Widgets.h"
#include "game/board/items/MergeItemService.h"
#include "game/lands/BuildingActions.h"
#include "game/lands/NextLandActions.h"
#include "game/news/MailActions.h"
#include "game/slot/SlotActions.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "net/AskServer.h"
#include "offline/Crates.h"
#include "schema/board.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/friends.h"
#include "schema/land_progress.h"
#include "schema/land_requests.h"
#include "schema/lands.h"
#include "schema/mini_game_requests.h"
#include "schema/progress.h"
#include "schema/shop.h"
#include "schema/shop_requests.h"
#include "schema/spin.h"
#include "services/StandIns.h"
#include "shop/NoGemsPopup.h"
#include "shop/Purchaser.h"
#include "tests/model/Records.h"
#include "tests/net/ServedGame.h"
#include "ui/main/GameLogicHandler.h"

namespace {

class ActionsOverTheNetwork : public ServedGame {
protected:
    ActionsOverTheNetwork() : ServedGame("actions") {}
    static std::map<std::string, int64_t> Balances(const PlayerTO& player) {
        std::map<std::string, int64_t> balances;
        for (const CurrencyAmount& balance : player.coreInfo->currencies) {
            if (balance.amount != 0) balances[balance.currencyTemplateId.str()] = balance.amount;
        }
        return balances;
    }

    GameLogicHandler& logic = *client.Context().gameLogicHandler;
};

TEST_F(ActionsOverTheNetwork, ALandIsBuiltAndLeft) {
    for (PlayerTO* record : {&client.Player(), &OnServer()}) {
        PlayerCurrencyService().TopUpCurrency(*record->coreInfo, CurrencyType::Standard, 10'000'000);
        PlayerCurrencyService().TopUpCurrency(*record->coreInfo, CurrencyType::Shields, 3);
    }
    const LandTemplate& land = *client.Context().Config().GetLandById(1);
    for (const LandFeatureTemplate& feature : land.landFeatures) {
        for (size_t level = 0; level < feature.levels.size(); ++level) {
            EXPECT_EQ(BuildingActions::UpgradeLand(client.Context(), 1, feature.featureOrder).status,
                      UpgradeLandResultStatus::NoError);
        }
    }
    // An attack that the game hears of while it moves to the next land destroys nothing, here as on the server.
    const auto& news = std::as_const(*client.Player().social).recentEvents;
    const size_t newsBefore = news.size();
    server.Tell(client.Player().playerId.str(),
                [](OfflineGame& game) { return GenerateNotification(game, SentNotificationType::Attack); });
    client.Service().ExecuteCmd(std::make_shared<PollCommand>());
    bool isThere = false;
    EXPECT_TRUE(NextLandActions::GoToNextLandIfComplete(
        client.Context(), {&client.Context(), [&](const RespMoveLand&) { isThere = true; }}, {}));
    EXPECT_TRUE(client.StepUntil([&] { return isThere; }));
    EXPECT_TRUE(client.StepUntil([&] { return news.size() > newsBefore; }));
    EXPECT_TRUE(client.Ask(std::make_shared<PollCommand>()));
    EXPECT_EQ(client.Player().coreInfo->landProgress->landNumber, 2);
    EXPECT_EQ(OnServer().coreInfo->landProgress->landNumber, 2);
    EXPECT_EQ(Balances(client.Player()), Balances(OnServer()));
}

TEST_F(ActionsOverTheNetwork, WhatIsShownGetsTheStoresPriceOnceThatHasOpened) {
    NoGemsPopup::Show(client.Context());
    const auto price = [&] {
        Object* text = client.run.Find("costText");
        return text ? text->Get<Text>()->GetText() : "";
    };
    EXPECT_EQ(price(), "$4.99") << "as configured, until then";
    auto& store = dynamic_cast<StandInStore&>(*client.Context().outsideServices->store);
    store.price = {"4,59 €", 4.59, "EUR"};
    client.Context().purchaser().InitializePurchasing();
    EXPECT_TRUE(client.StepUntil([&] { return price() == store.price.text; }, 2)) << price();
}

TEST_F(ActionsOverTheNetwork, ALostConnectionThatIsBackBringsTheAnswerAndNoFailure) {
    const char* const reconnect = "ConfirmationPopup/btnConfirm";
    for (const bool isByHand : {true, false}) {
        SCOPED_TRACE(isByHand);
        bool isAnswered = false, hasFailed = false;
        network.fate = [](const std::string&) { return std::vector<Delivery>(); };
        const auto spin = std::make_shared<SpinCommand>();
        spin->request.numOfSpins = 1;
        ASSERT_TRUE(PayFor(client.Context(), *spin, CurrencyType::Spins, 1));
        AskServer(client.Context(), spin, {&client.Context(), [&](const RespSpin&) { isAnswered = true; }},
                  {&client.Context(), [&] { hasFailed = true; }});
        ASSERT_TRUE(client.StepUntil([&] { return client.run.Find(reconnect) != nullptr; }));
        client.StepUntil([] { return false; }, 40);  // the player has something else to do
        network.fate = {};
        EXPECT_EQ(isByHand ? client.run.Tap(reconnect) : "", "");
        EXPECT_TRUE(client.StepUntil([&] { return isAnswered; }));
        EXPECT_TRUE(client.StepUntil([&] { return !client.run.Find(reconnect); }, 2)) << "nothing is left to ask";
        EXPECT_FALSE(hasFailed);
    }
}

// The answer may bring the server's copy of the balances, or of the whole record, which has the purchase already.
TEST_F(ActionsOverTheNetwork, APurchaseCountsOnce) {
    const auto bundle = FromJson<InGameCurrencyBundleProduct>(
        R"({"id": "step", "cost": [{"currencyTemplateId": "Premium", "amount": 5}]})");
    const_cast<GameConfig&>(client.Context().Config())
        .bundleProductsMatrix.Put(
            "step-1", FromJson<BundleProductMatrix>(R"({"iapIdAndLandOrder": "step-1", "gachaIds": ["gold"]})"));
    server.answers[GameRequestType::PurchaseInGameLadderBundle] = [](const std::string&, PlayerTO&) {
        return protobuf::MessageWriter::ToBytes(RespPurchaseInGameLadderBundle());
    };
    for (const char* sent : {"nothing", "balances", "everything"}) {
        SCOPED_TRACE(sent);
        PlayerTO& record = OnServer();
        PlayerCurrencyService().TopUpCurrency(*record.coreInfo, CurrencyType::Premium, -5);
        PlayerService::AddChests(*record.gameData, "gold");
        if (sent != std::string("nothing")) server.orders.header.Ensure().player = record.Clone();
        if (sent == std::string("everything")) server.orders.header->unappliedChanges.push_back("Merge");
        bool isBought = false;
        EXPECT_TRUE(
            logic.PurchaseInGameCurrencyBundle(*bundle, "Ladder", {&client.Context(), [&] { isBought = true; }}, {}));
        EXPECT_TRUE(client.StepUntil([&] { return isBought; }));
        EXPECT_EQ(Balances(client.Player()), Balances(record));
        EXPECT_TRUE(
            client.Player().gameData->rewardChests.Find("gold")->Equals(*record.gameData->rewardChests.Find("gold")));
    }
}

TEST_F(ActionsOverTheNetwork, SomethingIsKeptForWhoWasAway) {
    client.run.SetOwnClock();
    const_cast<GameConfig&>(client.Context().Config()).root->reloadAfterClientPauseMins =
        0;                                                   // no new login is asked for
    client.Context().serverTime->AddDebugMinutes(-24 * 60);  // the server goes by its own clock at a login
    for (const int days : {0, 1}) {
        client.run.SkipTime(days * 86'400);
        const auto login = std::make_shared<SyncCommand>();
        ASSERT_TRUE(client.Ask(login));
        EXPECT_EQ(login->response->offlineRewards.empty(), days == 0);
    }
}

TEST_F(ActionsOverTheNetwork, WhatIsWonWhileOthersArePackedComesInTheNextCrate) {
    const auto winBricks = [this](int32_t amount) {
        for (PlayerTO* record : {&client.Player(), &OnServer()}) {
            record->gameData->rewardedItems.Ensure("bricks-1", &MergeItemAmount::groupIdAndLevel).amount += amount;
        }
    };
    MergeItemService& board = *client.Context().mergeItemService;
    winBricks(1);
    board.PackRewardedItemsToCrate();
    winBricks(2);  // before the answer is there
    for (size_t crates = 1; crates <= 2; ++crates) {
        EXPECT_TRUE(client.StepUntil([&] { return client.Player().gameData->crateHolder.size() == crates; }));
        board.PackRewardedItemsToCrate();
    }
    EXPECT_TRUE(client.Player().gameData->rewardedItems.empty());
    EXPECT_TRUE(OnServer().gameData->rewardedItems.empty());
}

TEST_F(ActionsOverTheNetwork, ACrateThatIsPutOnTheBoardWhileAnotherIsPackedIsGoneFromTheHolder) {
    MergeItemService& board = *client.Context().mergeItemService;
    for (PlayerTO* record : {&client.Player(), &OnServer()}) {
        record->gameData->crateHolder.Add(MakeRewardCrate(client.Context().Config(), {std::string("b-1")}));
        record->gameData->rewardedItems.Ensure("bricks-1", &MergeItemAmount::groupIdAndLevel).amount = 1;
    }
    board.PackRewardedItemsToCrate();
    ASSERT_TRUE(board.AddNextCrateToGridFromHolder());
    EXPECT_TRUE(client.StepUntil([&] { return !client.Player().gameData->crateHolder.empty(); }));
    board.SendMoveOrGenerateMergeItemsAudit();
    ASSERT_TRUE(client.Ask(std::make_shared<PollCommand>()));
    ASSERT_EQ(OnServer().gameData->crateHolder.size(), 1u);
    EXPECT_TRUE(OnServer().gameData->crateHolder[0].Equals(client.Player().gameData->crateHolder[0]));
}

TEST_F(ActionsOverTheNetwork, APriceIsPaidOnceOrComesBack) {
    GlobalContext& context = client.Context();
    for (PlayerTO* record : {&client.Player(), &OnServer()}) {
        PlayerCurrencyService().TopUpCurrency(*record->coreInfo, CurrencyType::Standard, 10'000'000);
    }
    const auto spin = [&](int bet) { return SlotActions::Spin(context, bet, {}); };
    const auto expectSame = [&](const auto& command, const char* what) {
        EXPECT_TRUE(client.StepUntil([&] { return command->IsOver(); }));
        EXPECT_EQ(Balances(client.Player()), Balances(OnServer())) << what;
    };
    expectSame(spin(1), "answered");

    for (const bool hasActed : {false, true}) {
        server.orders.header.Ensure().player = OnServer().Clone();
        const auto poll = std::make_shared<PollCommand>();
        std::shared_ptr<BackEndServiceCommand> last;
        poll->onResponse = Unowned([&] {
            server.orders.header = {};
            const int32_t house = context.Config().GetLandById(1)->landFeatures[0].featureOrder;
            if (hasActed) {
                EXPECT_EQ(BuildingActions::UpgradeLand(context, 1, house).status, UpgradeLandResultStatus::NoError);
            }
            last = spin(1);
        });
        context.gameRpcService->ExecuteCmd(poll);
        const auto waits = spin(2);
        EXPECT_TRUE(client.StepUntil([&] { return waits->IsOver(); }));
        expectSame(last, "a record came that knew nothing of them");
    }

    const auto play = std::make_shared<PlayMiniGameCommand>();
    EXPECT_TRUE(PayFor(context, *play, CurrencyType::Premium, 5));
    AskServer(context, play, {}, {});
    expectSame(play, "a status says no");

    server.orders.refusals[GameRequestType::Spin] = protobuf::Make<RpcError>();
    expectSame(spin(3), "refused");
    server.orders.header.Ensure().player = OnServer().Clone();
    expectSame(spin(4), "refused, and the record came along");
}

// The server's copy knows nothing of what the player does while it is on its way.
TEST_F(ActionsOverTheNetwork, ACopyOfTheRecordUndoesNothing) {
    GlobalContext& context = client.Context();
    MergeItemService& board = *context.mergeItemService;
    const MergeItemService::Cell cell = board.GetFirstEmptyPosition();
    MergeItemService::Item generator =
        context.Config().GetMergeItemLevelById("spawn2-1")->CreateMergeItemTO(cell->x, cell->y);
    board.InitNewGeneratorInfo(*generator);
    generator->generatorInfo->generatorOutputs.Add().groupIdAndLevelList.emplace_back("b-1");
    client.Player().gameData->mergeItems.Add(generator);
    OnServer().gameData->mergeItems = client.Player().Clone()->gameData->mergeItems;
    for (PlayerTO* record : {&client.Player(), &OnServer()}) {
        MailboxMailInfo& mail = record->social->mailboxMails.Ensure("gift", &MailboxMailInfo::notificationId);
        mail.rewardKeys.emplace_back("spins30");
        mail.unclaimed = true;
        mail.expiredTime = std::numeric_limits<int64_t>::max();
        record->coreInfo->currencies.Find("Energy")->amount = 5;
        record->gameData->lastClaimedFreeEnergies = context.serverTime->NowMs() - HourMS;
    }
    const std::function<void()> actions[] = {
        [&] { EXPECT_FALSE(MailActions::Claim(context, "gift").empty()); },
        [&] { EXPECT_EQ(board.DispenseItem(generator).result, DispenseResult::Placed); },
        [&] { logic.AddFreeEnergy(); }};  // the game adds it at once, and asks the server as well
    for (const auto& act : actions) {
        server.orders.header.Ensure().player = OnServer().Clone();
        const auto poll = std::make_shared<PollCommand>();
        poll->onResponse = Unowned([this] { server.orders.header = {}; });
        context.gameRpcService->ExecuteCmd(poll);
        act();
        EXPECT_TRUE(client.StepUntil([&] { return poll->IsOver(); }));
        EXPECT_TRUE(MailActions::Claim(context, "gift").empty()) << "twice";
        board.SendMoveOrGenerateMergeItemsAudit();
        EXPECT_TRUE(client.Ask(std::make_shared<PollCommand>()));
        EXPECT_EQ(Balances(client.Player()), Balances(OnServer()));
    }
}

}  // namespace
