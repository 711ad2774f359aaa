// What a turn of the slot machine pays, as the offline server decides it.
#include "offline/SpinAnswers.h"
#include "schema/model_types.h"
#include "schema/slot.h"
#include "schema/spin.h"
#include "tests/model/OfflineAnswers.h"

namespace {

const char* const kConfig = R"({
    "root": {"newPlayerConfig": {}, "reelSymbols": ["Coin", "Energy", "Shield", "Spin"],
             "maxShieldsConfig": {"maxShields": 3, "replacementCurrencyAmount": {"currencyTemplateId": "Energy", "amount": 10}}},
    "currencies": [{"id": "Standard", "currencyType": "Standard"}, {"id": "Energy", "currencyType": "Energy"},
                   {"id": "Shields", "currencyType": "Shields"}, {"id": "Spins", "currencyType": "Spins"}],
    "slotSymbols": [{"id": "Coin", "slotSymbolType": "Coin"}, {"id": "Energy", "slotSymbolType": "Energy"},
                    {"id": "Shield", "slotSymbolType": "Shield"}, {"id": "Spin", "slotSymbolType": "Spin"}],
    "slotWeightings": [{"id": "nothing"}, {"id": "coins", "reward": {"currencyTemplateId": "Standard", "amount": 300}},
                       {"id": "shields", "reward": {"currencyTemplateId": "Shields", "amount": 1}}]})";
const char* const kPlayer =
    R"({"coreInfo": {"currencies": [{"currencyTemplateId": "Shields", "amount": 1}], "landProgress": {"landNumber": 8}}, "gameData": {}})";

struct OfflineSpins : OfflineAnswers {
    OfflineSpins() : OfflineAnswers(kConfig, kPlayer) {}
};

TEST_F(OfflineSpins, ABetPaysAsOftenAsItTakesSpins) {
    const struct {
        const char* result;
        int bet;
        const char* won;
    } rows[] = {{"coins", 1, "Standard 300"},
                {"coins", 5, "Standard 1500"},
                {"shields", 5, "Shields 2, Energy 30"},  // three have no room
                {"shields", 2, "Energy 20"}};
    for (const auto& [result, bet, won] : rows) {
        ForceSpinResult(memory.Of<SpinState>(), result);
        ReqSpin request;
        request.numOfSpins = bet;
        EXPECT_EQ(TextOf(Ask<RespSpin>(GameRequestType::Spin, request)->currencies), won) << result << " x" << bet;
    }
    EXPECT_EQ(Count(StatType::CollectCoins), 1800);
}

TEST_F(OfflineSpins, WrittenFirstTurnsFollowEachOtherAlsoAfterOneThatWinsNothing) {
    auto& written = config->root->newPlayerConfig->tutorialSlotResults;
    for (const char* result : {"nothing", "shields", "nothing", "coins"}) written.Add().slotWeightingId = result;
    for (const char* won : {"", "Shields 1", "", "Standard 300"}) {
        EXPECT_EQ(TextOf(Ask<RespSpin, ReqSpin>(GameRequestType::Spin, R"({"numOfSpins": 1})")->currencies), won);
    }
}

// The last symbol is an event's: it must not show where it brings nothing.
TEST_F(OfflineSpins, ReelsWithoutAResultShowThreeDifferentSymbolsButNeverTheLast) {
    ReqSpin request;
    request.numOfSpins = 1;
    for (int i = 0; i < 30; ++i) {
        auto reels = Ask<RespSpin>(GameRequestType::Spin, request)->reelPositions;
        std::ranges::sort(reels);
        EXPECT_TRUE(std::ranges::equal(reels, std::array{0, 1, 2}));
    }
}

}  // namespace
