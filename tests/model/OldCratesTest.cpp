// What a login clears away.
#include "offline/Logins.h"

#include "schema/board_requests.h"
#include "schema/items.h"
#include "tests/model/OfflineAnswers.h"

namespace {

struct OldCrates : OfflineAnswers {
    OldCrates()
        : OfflineAnswers(
              R"({"rewardMatrix": [{"rewardIdAndLandOrder": "p-1", "currencyTemplateId": "Pumpkin", "amount": 1},
                {"rewardIdAndLandOrder": "f-1", "currencyTemplateId": "Frog", "amount": 1},
                {"rewardIdAndLandOrder": "n-1", "currencyTemplateId": "Nut", "amount": 1}],
            "itemLevels": [{"groupIdAndLevel": "pumpkin-1", "rewardKeyForGainCurrency": "p"}, {"groupIdAndLevel": "wood-1"},
                {"groupIdAndLevel": "frog-1", "rewardKeyForGainCurrency": "f"}, {"groupIdAndLevel": "nut-1", "rewardKeyForGainCurrency": "n"}],
            "generators": [{"generatorId": "crate-level1", "generatorTemplateType": "Crate"}],
            "metaGames": [
                {"@SpecialLandMetaGameTemplate": {"id": "Night", "associatedCurrency": "Pumpkin",
                    "schedule": {"startTime": "01/01/2000 00:00:00", "endTime": "01/02/2000 00:00:00"}}},
                {"@SpecialLandMetaGameTemplate": {"id": "Hop", "associatedCurrency": "Frog",
                    "schedule": {"startTime": "01/01/2000 00:00:00", "endTime": "01/01/2100 00:00:00"}}},
                {"@SpecialLandMetaGameTemplate": {"id": "Sundays", "associatedCurrency": "Nut", "schedule": {"availableDaysOfWeek": [7]}}}]})",
              "{}") {}
};

TEST_F(OldCrates, AreThoseWithNothingButItemsOfEventsThatNeverComeAgain) {
    const struct {
        const char* items;
        int removed;
    } kRows[] = {{R"("pumpkin-1", "pumpkin-1")", 1},
                 {R"("pumpkin-1", "wood-1")", 0},
                 {R"("frog-1")", 0},
                 {R"("nut-1")", 0},
                 {"", 0}};
    for (const auto& [items, removed] : kRows) {
        SCOPED_TRACE(items);
        const std::string crate =
            std::string(R"([{"groupId": "crate", "level": 1, "generatorInfo": {"generatorId": "crate-level1")") +
            (*items ? R"(, "generatorOutputs": [{"groupIdAndLevelList": [)" + std::string(items) + "]}]" : "") + "}}]";
        player = FromJson<PlayerTO>(R"({"coreInfo": {"landProgress": {"landNumber": 5}, "timeStartMetaGames": 1},
            "gameData": {"mergeItems": )" +
                                    crate + R"(, "crateHolder": )" + crate + "}}");
        OfflineGame game{*config, *player, memory, kNowMs};
        const Shared<CrateCleanResult> result = ClearOldCrates(game);
        EXPECT_EQ(result->removedCrateAmount, 2 * removed);
        EXPECT_EQ(result->affectedInactiveMetaGameIds.size(), static_cast<size_t>(removed));
        EXPECT_EQ(player->gameData->mergeItems.size(), static_cast<size_t>(1 - removed));
    }
}

}  // namespace
