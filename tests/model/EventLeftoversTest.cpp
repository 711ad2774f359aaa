// What a run that is over still owes. None of these events has a schedule, so they are over.
#include "tests/model/EventActionsTest.h"

namespace {

const char* const kConfig = R"({
    "rewardMatrix": [{"rewardIdAndLandOrder": "coins", "currencyTemplateId": "Standard", "amount": 100},
                     {"rewardIdAndLandOrder": "gems", "currencyTemplateId": "Premium", "amount": 5}],
    "inGameBundles": [{"id": "gift"}, {"id": "offer", "cost": [{"currencyTemplateId": "Premium", "amount": 10}]}],
    "bundleProductsMatrix": [{"iapIdAndLandOrder": "gift-1", "currencies": [{"currencyTemplateId": "Spins", "amount": 15}]},
                             {"iapIdAndLandOrder": "offer-1", "currencies": [{"currencyTemplateId": "Spins", "amount": 50}]}],
    "metaGames": [
        {"@LadderMetaGameTemplate": {"id": "ladder", "stages": [{"numberInStage": 1, "bundleId": "gift"}, {"numberInStage": 1, "bundleId": "offer"},
            {"numberInStage": 2, "bundleId": "gift"}, {"numberInStage": 1, "bundleId": "offer"}]}},
        {"@PickOrBankMetaGameTemplate": {"id": "eggs", "associatedCurrency": "Ticket", "requiredCurrencyAmountPerPlay": 2,
            "pickWeights": [{"id": 1, "rewardKeys": ["coins"]}]}},
        {"@EasterBunnyMetaGameTemplate": {"id": "burrows", "associatedCurrency": "Ticket", "requiredCurrencyAmountPerPlay": 2,
            "rewards": [{"level": 1, "pickWeights": [{"id": 1, "rewardKeys": ["coins"]}]}]}},
        {"@DealOrNoDealMetaGameTemplate": {"id": "boxes", "associatedCurrency": "Ticket", "requiredCurrencyAmountPerPlay": 2}},
        {"@PickShufflePacketMetaGameTemplate": {"id": "packets", "associatedCurrency": "Ticket", "requiredCurrencyAmountPerPlay": 2,
            "pickWeights": [{"id": 1, "rewardKeys": ["coins"]}, {"id": 2, "rewardKeys": ["gems"]}]}},
        {"@FruitLottoTournamentMetaGameTemplate": {"id": "market", "associatedCurrency": "Basket", "currencyAmountRequiredToCallBingo": 3,
            "columnRewards": [{"level": 0, "cost": [{"currencyTemplateId": "Plum", "amount": 4}], "rewardkeys": ["coins"]}],
            "tournamentRewards": [{"minPosition": 1, "rewardKeys": ["gems"]}]}},
        {"@JigsawLottoTournamentMetaGameTemplate": {"id": "jigsaw", "associatedCurrency": "Piece", "stageRewards": [
            {"level": 5, "cost": [{"currencyTemplateId": "Piece", "amount": 5}], "rewardkeys": ["coins"]},
            {"level": 9, "cost": [{"currencyTemplateId": "Piece", "amount": 9}], "rewardkeys": ["gems"]}]}},
        {"@BingoTournamentVersion2MetaGameTemplate": {"id": "balls", "associatedCurrency": "Ball",
            "rewards": [{"level": 1, "rewardkeys": ["coins"]}, {"level": 2, "rewardkeys": ["gems"]}]}},
        {"@MergeGridMetaGameTemplate": {"id": "candy", "associatedCurrency": "Candy", "rewardsForCollectingCurrency": [
            {"level": 1, "cost": [{"currencyTemplateId": "Candy", "amount": 3}], "rewardkeys": ["coins"]},
            {"level": 2, "cost": [{"currencyTemplateId": "Candy", "amount": 8}], "rewardkeys": ["gems"]}]}},
        {"@TournamentMetaGameTemplate": {"id": "cup", "associatedCurrency": "Cup", "progressiveRewards": [
            {"level": 1, "cost": [{"currencyTemplateId": "Cup", "amount": 3}], "rewardkeys": ["coins"]},
            {"level": 2, "cost": [{"currencyTemplateId": "Cup", "amount": 8}], "rewardkeys": ["gems"]}]}},
        {"@SpecialLandMetaGameTemplate": {"id": "land", "associatedCurrency": "Pumpkin", "landCompleteRewardKeys": ["gems"], "buildRewards": [
            {"level": 0, "cost": [{"currencyTemplateId": "Pumpkin", "amount": 5}], "rewardkeys": ["gems"]},
            {"level": 1, "cost": [{"currencyTemplateId": "Pumpkin", "amount": 3}], "rewardkeys": ["coins"]}]}}]})";

struct EventLeftoversTest : EventActionsTest {
    EventLeftoversTest() : EventActionsTest(kConfig) {}
};

}  // namespace

TEST_F(EventLeftoversTest, ArePaidOnce) {
    const struct {
        const char *event, *progress, *held, *paid;
    } cases[] = {
        {"eggs", R"({"lastClaimedLevel": 2, "roundsProgress": [1, 1]})", "", "Standard 200"},
        {"eggs", R"({"lastClaimedLevel": 0})", "", "Ticket 2"},
        // The game was lost, but not given up.
        {"eggs", R"({"lastClaimedLevel": -1, "roundsProgress": [1]})", "", "Standard 100"},
        {"eggs", R"({"lastClaimedLevel": -1})", "", ""},
        {"burrows",
         R"({"lastClaimedLevel": 1, "roundsProgress": [1], "additionalProgressInfo": [{"id": "InitialData", "numbers": [1]}]})",
         "", "Standard 100"},
        {"burrows", R"({"lastClaimedLevel": 0})", "", "Ticket 2"},
        {"burrows",  // the fox has come
         R"({"lastClaimedLevel": 2, "roundsProgress": [1], "additionalProgressInfo": [{"id": "InitialData", "numbers": [1]}]})",
         "", "Standard 100"},
        {"burrows", R"({"lastClaimedLevel": 1})", "", ""},
        {"boxes", R"({"lastClaimedLevel": 1, "roundsProgress": [4]})", "", "Ticket 2"},
        {"boxes",
         R"({"lastClaimedLevel": 2, "roundsProgress": [4, 1], "additionalProgressInfo": [{"id": "Offer", "longValue": 160}]})",
         "", "Standard 160"},
        {"boxes", R"({"lastClaimedLevel": -1})", "", ""},
        {"packets",
         R"({"lastClaimedLevel": 2, "roundsProgress": [3, 0], "additionalProgressInfo": [{"id": "InitialData", "numbers": [1, 2, 1]}]})",
         "", "Standard 100, Premium 5"},
        {"packets", R"({"additionalProgressInfo": [{"id": "InitialData", "numbers": [1, 2, 1]}]})", "", "Ticket 1"},
        {"packets", "{}", "", ""},  // none was begun
        {"market", "{}", "Basket 3", "Premium 5"},
        {"market", "{}", "Basket 2", ""},
        {"market", R"({"lastClaimedLevel": 1})", "Basket 3", ""},  // the basket was sold before
        {"market", "{}", "Plum 4", "Standard 100"},
        {"market", R"({"roundsProgress": [0]})", "Plum 4", ""},
        {"jigsaw", R"({"roundsProgress": [5]})", "Piece 9", "Premium 5"},
        {"jigsaw", "{}", "Piece 8", "Standard 100"},
        {"jigsaw", "{}", "Piece 9", "Standard 100, Premium 5"},
        {"balls", "{}", "Ball 24", "Standard 100, Premium 5"},  // the card was never looked at
        {"balls", "{}", "Ball 3", ""},
        {"candy", "{}", "Candy 7", "Standard 100"},
        {"candy", R"({"lastClaimedLevel": 1})", "Candy 7", ""},
        {"candy", R"({"lastClaimedLevel": 1})", "Candy 8", "Premium 5"},
        // A cup's points are not spent, so the second level takes 3 + 8.
        {"cup", R"({"lastClaimedLevel": 1})", "Cup 10", ""},
        {"cup", R"({"lastClaimedLevel": 1})", "Cup 11", "Premium 5"},
        {"land", "{}", "Pumpkin 2", ""},
        {"land", "{}", "Pumpkin 7", "Standard 100"},
        {"land", "{}", "Pumpkin 8", "Standard 100, Premium 10"},
        {"land", R"({"roundsProgress": [1]})", "Pumpkin 5", "Premium 10"},
        {"land", R"({"roundsProgress": [1, 0]})", "Pumpkin 8", ""},
        {"ladder", R"({"lastClaimedLevel": 2})", "", "Spins 30"},
        {"ladder", R"({"lastClaimedLevel": 3})", "", "Spins 15"},
        {"ladder", R"({"lastClaimedLevel": 1})", "", ""},  // the next step costs gems
        {"ladder", "{}", "", ""},                          // the player never took a step
        {"balls", R"({"lastClaimedLevel": 1, "roundsProgress": [0, 0, 0, 0, 0, 6, 7, 0, 0, 0]})", "Ball 10",
         "Premium 5"},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(std::string(row.event) + " " + row.progress);
        const MetaGameTemplate& event = *context.Config().GetMetaGameById(row.event);
        const auto pay = [&] {
            return TextOf(MetaGameService::PayWhatIsLeft(*context.player, event, context.Config(), Now()).currencies);
        };
        core.metaGameProgress.Put(row.event, FromJson<MetaGameProgress>(row.progress));
        core.metaGameProgress.Find(row.event)->id = row.event;
        Hold(row.held);
        EXPECT_EQ(pay(), row.paid);
        EXPECT_EQ(pay(), "") << "once more";
    }
}
