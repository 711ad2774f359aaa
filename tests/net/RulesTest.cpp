// The client changes the player's record by itself, the server by what it hears: both must hold the same.
#include <gtest/gtest.h>

#include "engine/device/Device.h"
#include "model/GameLogicHandler.h"
#include "model/PlayerCurrencyService.h"
#include "schema/config.h"
#include "schema/land_progress.h"
#include "schema/land_requests.h"
#include "schema/lands.h"
#include "schema/shop.h"
#include "schema/shop_requests.h"
#include "tests/model/Records.h"
#include "tests/net/ServedGame.h"

namespace {

class RulesOverTheNetwork : public ServedGame {
protected:
    RulesOverTheNetwork() : ServedGame("rules") {}
    static std::map<std::string, int64_t> Balances(const PlayerTO& player) {
        std::map<std::string, int64_t> balances;
        for (const CurrencyAmount& balance : player.coreInfo->currencies) {
            if (balance.amount != 0) balances[balance.currencyTemplateId.str()] = balance.amount;
        }
        return balances;
    }

    GameLogicHandler& rules = *client.Context().gameLogicHandler;
};

TEST_F(RulesOverTheNetwork, ALandIsBuiltAndLeft) {
    for (PlayerTO* record : {&client.Player(), &OnServer()}) {
        PlayerCurrencyService().TopUpCurrency(*record->coreInfo, CurrencyType::Standard, 10'000'000);
    }
    const LandTemplate& land = *client.Context().Config().GetLandById(1);
    for (const LandFeatureTemplate& feature : land.landFeatures) {
        for (size_t level = 0; level < feature.levels.size(); ++level) {
            EXPECT_EQ(rules.UpgradeLand(1, feature.featureOrder).status, UpgradeLandResultStatus::NoError);
        }
    }
    int reached = 0;
    EXPECT_TRUE(rules.GoToNextLandIfComplete(
        {&client.Context(), [&](const LandTemplate& next, const RespMoveLand&) { reached = next.order; }}, {}));
    EXPECT_TRUE(client.StepUntil([&] { return reached == 2; }));
    EXPECT_EQ(client.Player().coreInfo->landProgress->landNumber, 2);
    EXPECT_EQ(OnServer().coreInfo->landProgress->landNumber, 2);
    EXPECT_EQ(Balances(client.Player()), Balances(OnServer()));
}

// An answer may bring the server's copy of the balances, which has the purchase already.
TEST_F(RulesOverTheNetwork, APurchaseCountsOnce) {
    const auto bundle = FromJson<InGameCurrencyBundleProduct>(
        R"({"id": "step", "cost": [{"currencyTemplateId": "Premium", "amount": 5}]})");
    server.rules[GameRequestType::PurchaseInGameLadderBundle] = [](const std::string&, PlayerTO&) {
        return protobuf::MessageWriter::ToBytes(RespPurchaseInGameLadderBundle());
    };
    for (const bool sendsRecord : {false, true}) {
        SCOPED_TRACE(sendsRecord);
        PlayerTO& record = OnServer();
        PlayerCurrencyService().TopUpCurrency(*record.coreInfo, CurrencyType::Premium, -5);
        if (sendsRecord) server.orders.header.Ensure().player = record.Clone();
        bool isBought = false;
        EXPECT_TRUE(rules.PurchaseInGameCurrencyBundle(*bundle, "Ladder",
                                                       {&client.Context(), [&](bool is) { isBought = is; }}));
        EXPECT_TRUE(client.StepUntil([&] { return isBought; }));
        EXPECT_EQ(Balances(client.Player()), Balances(record));
    }
}

}  // namespace
