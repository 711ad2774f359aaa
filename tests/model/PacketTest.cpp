#include "events/packets/PacketActions.h"

#include "events/base/EventRun.h"
#include "schema/event_games.h"
#include "schema/progress.h"
#include "tests/model/ActionsTest.h"

namespace {

struct PacketTest : ActionsTest {
    PacketTest()
        : ActionsTest(
              R"({"rewardMatrix": [{"rewardIdAndLandOrder": "coins", "currencyTemplateId": "Standard", "amount": 100},
                          {"rewardIdAndLandOrder": "gems", "currencyTemplateId": "Premium", "amount": 5}],
              "metaGames": [{"@PickShufflePacketMetaGameTemplate": {"id": "packets", "associatedTournamentCurrency": "Points",
               "schedule": {"startTime": "01/01/2000 00:00:00", "endTime": "01/01/2100 00:00:00"},
               "amountOfPacket": 4, "amountOfPicking": 3, "pickWeights": [
               {"id": 1, "rewardKeys": ["coins", "gems"]}, {"id": 2, "rewardKeys": ["coins"]}, {"id": 9, "isLosingPick": true}]}}]})",
              R"({"coreInfo": {"timeStartMetaGames": 1, "landProgress": {"landNumber": 5}}, "gameData": {}, "stats": {}})") {
    }
    const PacketActions::Game& Event() {
        return static_cast<const PacketActions::Game&>(*context.Config().GetMetaGameById("packets"));
    }
    void Deal(std::vector<int32_t> draws) {
        MetaGameProgress& progress = ProgressOf(context, Event());
        progress.lastClaimedLevel = 0;
        progress.roundsProgress.clear();
        auto info = protobuf::Make<AdditionalMetaProgressInfo>();
        info->id = "InitialData";
        for (const int32_t draw : draws) info->numbers.push_back(draw);
        progress.additionalProgressInfo.Put(info->id, info);
        context.player->coreInfo->currencies.Clear();
    }
};

}  // namespace

TEST_F(PacketTest, WhatWasFoundIsPaidWhenTheGameEndsAndItsPointsAtOnce) {
    const struct {
        std::vector<int32_t> draws, opened;
        const char* balances;
        size_t heard;
    } cases[] = {
        {{1, 2, 2, 9}, {3, 0}, "Points 2", 2},                              // it still goes on
        {{1, 2, 2, 9}, {3, 0, 1}, "Points 3, Standard 300, Premium 5", 4},  // all picks are used
        {{1, 9, 2, 2}, {2, 0}, "Points 1, Standard 100, Premium 5", 2},     // the second one is empty
        {{9, 1, 1, 1}, {1}, "", 1},
        {{1}, {1}, "Points 1, Standard 100, Premium 5", 2},  // nothing is known of the others
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.balances);
        Deal(row.draws);
        PacketActions::Opened opened;
        for (const int32_t position : row.opened) {
            opened = {};
            EXPECT_TRUE(PacketActions::Open(context, Event(), position, opened));
        }
        EXPECT_EQ(Balances(), row.balances);
        EXPECT_EQ(Heard().size(), row.heard);
        ExpectNoChange("it is open already, or all is over",
                       [&] { EXPECT_FALSE(PacketActions::Open(context, Event(), row.opened[0], opened)); });
    }
}
