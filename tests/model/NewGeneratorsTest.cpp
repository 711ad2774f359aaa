// Players who began before a generator was on the first board get it with a login.
#include "offline/Logins.h"

#include "schema/items.h"
#include "tests/model/OfflineAnswers.h"

namespace {

// A new board has an oven from the start, and two looms with 20 and 40 stars. Ovens are made of bricks. There is no
// oven of level 9.
const char* const kConfig = R"({
    "root": {"newPlayerConfig": {"initialMergeItems": [
        {"groupId": "oven", "level": 1}, {"groupId": "oven", "level": 1}, {"groupId": "wood", "level": 3},
        {"groupId": "loom", "level": 1, "requiredLandLevel": 20}, {"groupId": "loom", "level": 1, "requiredLandLevel": 40},
        {"groupId": "oven", "level": 9}]}},
    "itemLevels": [{"groupIdAndLevel": "oven-1"}, {"groupIdAndLevel": "oven-2", "generatorId": "oven"},
        {"groupIdAndLevel": "loom-1", "generatorId": "loom"}, {"groupIdAndLevel": "loom-2", "generatorId": "loom"},
        {"groupIdAndLevel": "wood-3"}, {"groupIdAndLevel": "crate-1", "generatorId": "crate-level1"}],
    "generators": [{"generatorId": "oven"}, {"generatorId": "loom"},
        {"generatorId": "crate-level1", "generatorTemplateType": "Crate"}]})";

struct NewGenerators : OfflineAnswers {
    NewGenerators() : OfflineAnswers(kConfig, "{}") {}

    std::string LogIn() {  // returns the items that it has brought
        OfflineGame game{*config, *player, memory, kNowMs};
        const size_t before = std::as_const(*player).gameData->crateHolder.size();
        BringNewGenerators(game);
        std::string items;
        const auto& crates = std::as_const(*player).gameData->crateHolder;
        for (size_t i = before; i < crates.size(); ++i) {
            for (const GeneratorOutputTO& inside : crates[i].generatorInfo->generatorOutputs)
                items += (items.empty() ? "" : " ") + inside.groupIdAndLevelList[0].str();
        }
        return items;
    }
};

TEST_F(NewGenerators, ComeOnceToWhoLacksThem) {
    const struct {
        const char* who;
        int stars;
        const char* gameData;
        const char* brought;
    } kRows[] = {
        {"lacks one", 20, R"("mergeItems": [{"groupId": "oven", "level": 2}])", "loom-1"},
        {"has too few stars", 19, R"("mergeItems": [{"groupId": "oven", "level": 2}])", ""},
        {"lacks all", 40, "", "loom-1 loom-1 oven-2"},
        {"has the parts of one", 0,
         R"("mergeItems": [{"groupId": "oven", "level": 1}, {"groupId": "oven", "level": 1}])", ""},
        {"has it in the backpack", 20,
         R"("mergeItems": [{"groupId": "oven", "level": 2}], "inventoryMergeItems": [{"groupId": "loom", "level": 1}])",
         ""},
        {"has it below a cover", 20,
         R"("mergeItems": [{"groupId": "oven", "level": 2}, {"groupId": "loom", "level": 1, "mergeItemStatus": "CoveredByLevel", "requiredLandLevel": 90}])",
         ""},
        {"has won it", 20,
         R"("mergeItems": [{"groupId": "oven", "level": 2}], "rewardedItems": [{"groupIdAndLevel": "loom-1", "amount": 1}])",
         ""},
        {"owes some by a broken record", 20,
         R"("mergeItems": [{"groupId": "oven", "level": 2}, {"groupId": "loom", "level": 1}], "rewardedItems": [{"groupIdAndLevel": "oven-2", "amount": -3}])",
         ""},
        {"has a better one", 40, R"("mergeItems": [{"groupId": "oven", "level": 2}, {"groupId": "loom", "level": 2}])",
         ""},
        {"could not make the better one", 40,
         R"("mergeItems": [{"groupId": "oven", "level": 2}, {"groupId": "loom", "level": 1}])", "loom-1"},
    };
    for (const auto& row : kRows) {
        player = FromJson<PlayerTO>(R"({"coreInfo": {"currencies": [{"currencyTemplateId": "Stars", "amount": )" +
                                    std::to_string(row.stars) + R"(}]}, "gameData": {)" + row.gameData + "}}");
        EXPECT_EQ(LogIn(), row.brought) << "who " << row.who;
        EXPECT_EQ(LogIn(), "") << "a second time, who " << row.who;
    }
}

}  // namespace
