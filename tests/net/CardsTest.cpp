// Chests, wild cards and trades with a server that keeps a record of its own: whatever becomes of an answer, both
// records agree in the end, and nothing is paid or received twice.
#include <gtest/gtest.h>

#include "config/CardSetTemplate.h"
#include "engine/ui/Button.h"
#include "game/cards/CardCache.h"
#include "game/cards/CardSetPopup.h"
#include "game/cards/CardTrades.h"
#include "game/cards/ChestDialog.h"
#include "model/PlayerCurrencyService.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"
#include "schema/progress.h"
#include "social/GiftActions.h"
#include "social/base/FriendsService.h"
#include "tests/net/ServedGame.h"
#include "ui/RootUI.h"

namespace {

class CardsOverTheNetwork : public ServedGame {
protected:
    CardsOverTheNetwork() : ServedGame("cards") {
        for (PlayerTO* record : {&client.Player(), &OnServer()}) {
            record->coreInfo->landProgress->landNumber = 4;  // only the first set is open
            PlayerCurrencyService().TopUpCurrency(*record->coreInfo, CurrencyType::Standard, 1'000'000'000);
            PlayerCurrencyService().TopUpCurrency(*record->coreInfo, CurrencyType::Premium, 100'000);
            PlayerCurrencyService().TopUpCurrency(*record->coreInfo, "WildCard_Silver", 3);
        }
    }
    GlobalContext& Context() { return client.Context(); }
    const CardSetTemplate& FirstSet() { return *Context().Config().GetSortedCardSets()[0]; }

    static std::map<std::string, int64_t> Owned(const PlayerTO& player) {
        std::map<std::string, int64_t> owned;
        for (const auto* balances : {&player.coreInfo->currencies, &player.coreInfo->lessUsedCurrencies}) {
            for (const CurrencyAmount& one : *balances) {
                if (one.amount != 0) owned[one.currencyTemplateId.str()] = one.amount;
            }
        }
        for (const RewardChestInfo& chest : player.gameData->rewardChests) {
            if (chest.numberOfFreeOpenings > 0) owned["chest " + chest.chestId.str()] = chest.numberOfFreeOpenings;
        }
        return owned;
    }
    void ExpectSameRecords() {
        // What the client has done is told with its next request.
        EXPECT_TRUE(client.StepUntil([&] { return Owned(client.Player()) == Owned(OnServer()); }, 15));
        EXPECT_EQ(Owned(client.Player()), Owned(OnServer()));
    }

    // Opens a chest and taps on until all that it brings has been shown.
    void Open(const std::string& chestId, const ChestOpening& opening = {}) {
        bool isOver = false;
        ChestDialog::Show(Context(), {chestId}, opening, {&Context(), [&] { isOver = true; }});
        const auto goOn = [&] {
            for (const char* button : {"finishButton", "collectButton", "btnConfirm"}) {
                Object* shown = isOver ? nullptr : client.run.Find(button);
                if (shown && shown->Get<CustomButton>()->IsInteractable()) shown->Get<CustomButton>()->onClick();
            }
            return isOver;
        };
        EXPECT_TRUE(client.StepUntil(goOn, 60, 1.0 / 20));
    }
};

TEST_F(CardsOverTheNetwork, ChestsFillASetAndSpareCardsBringMore) {
    const CardCache& cache = *Context().cardCache;
    const ChestTemplate& wood = *Context().Config().GetChestById("wood");
    const int64_t price = wood.tradeCost->starsRequiredToTrade;
    int opened = 0;
    while ((!cache.IsComplete(FirstSet()) || cache.duplicateCardStars() < price) && opened < 60) {
        Open("gold");
        Open("wood");
        opened += 2;
        ASSERT_FALSE(HasFailure()) << "chest " << opened;
    }
    EXPECT_TRUE(cache.IsComplete(FirstSet()));
    ExpectSameRecords();

    const int64_t stars = cache.duplicateCardStars();
    const auto choice = CardTrades::ChooseAutomatically(CardTrades::SpareCards(Context()), price);
    ASSERT_TRUE(CardTrades::Trade(Context(), wood, choice));
    EXPECT_EQ(cache.duplicateCardStars(), stars - CardTrades::StarsOf(choice, Context().Config()));
    EXPECT_EQ(Owned(client.Player()).at("chest wood"), 1) << "it waits until it is open";
    Open("wood", {.isRewardChest = true});
    EXPECT_FALSE(Owned(client.Player()).contains("chest wood"));
    EXPECT_FALSE(CardTrades::Trade(Context(), wood, choice)) << "the next one has to wait";
    ExpectSameRecords();
}

TEST_F(CardsOverTheNetwork, ACopyOfTheRecordTakesNoGivenCardAway) {
    const auto& gifts = Context().friendsService->SocialGiftNotifications();
    for (const bool isWhole : {false, true}) {
        SCOPED_TRACE(isWhole);
        server.Tell(client.Player().playerId.str(),
                    [](OfflineGame& game) { return GenerateSocialGiftNotification(game, true); });
        EXPECT_TRUE(client.Ask(std::make_shared<PollCommand>()));
        ASSERT_TRUE(client.StepUntil([&] { return !gifts.empty(); }));
        server.orders.header.Ensure().player = OnServer().Clone();
        if (isWhole) server.orders.header->unappliedChanges.push_back("Merge");
        const auto poll = std::make_shared<PollCommand>();
        poll->onResponse = Unowned([this] { server.orders.header = {}; });
        Context().gameRpcService->ExecuteCmd(poll);
        EXPECT_FALSE(GiftActions::ClaimCards(Context(), gifts[0].id, {}).empty());
        EXPECT_TRUE(client.StepUntil([&] { return poll->IsOver(); }));
        ExpectSameRecords();
    }
}

}  // namespace
