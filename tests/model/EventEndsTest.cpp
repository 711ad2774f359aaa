// What was done before an event's end has the same effect on the server whether it hears of it before the end or after.
#include "offline/EventEnds.h"

#include "model/PlayerCurrencyService.h"
#include "offline/Audits.h"
#include "schema/board_audits.h"
#include "schema/chests.h"
#include "schema/event_audits.h"
#include "schema/events.h"
#include "schema/progress.h"
#include "schema/schedule.h"
#include "schema/shop_requests.h"
#include "tests/model/OfflineRules.h"

namespace {

// None has a schedule, so they are over.
const char* const kConfig = R"({
    "rewardMatrix": [{"rewardIdAndLandOrder": "coins", "currencyTemplateId": "Standard", "amount": 100},
                     {"rewardIdAndLandOrder": "gems", "currencyTemplateId": "Premium", "amount": 5}],
    "metaGames": [
        {"@TournamentMetaGameTemplate": {"id": "cup", "associatedCurrency": "Cup", "progressiveRewards": [
            {"level": 1, "cost": [{"currencyTemplateId": "Cup", "amount": 3}], "rewardkeys": ["coins"]},
            {"level": 2, "cost": [{"currencyTemplateId": "Cup", "amount": 8}], "rewardkeys": ["gems"]}]}},
        {"@MergeGridMetaGameTemplate": {"id": "candy", "associatedCurrency": "Candy", "rewardsForCollectingCurrency": [
            {"level": 1, "cost": [{"currencyTemplateId": "Candy", "amount": 3}], "rewardkeys": ["coins"]}]}},
        {"@JigsawLottoTournamentMetaGameTemplate": {"id": "jigsaw", "associatedCurrency": "Piece", "stageRewards": [
            {"level": 5, "cost": [{"currencyTemplateId": "Piece", "amount": 5}], "rewardkeys": ["coins"], "chestIds": ["gold"]}]}},
        {"@PickOrBankMetaGameTemplate": {"id": "eggs", "associatedCurrency": "Ticket", "requiredCurrencyAmountPerPlay": 2,
            "pickWeights": [{"id": 1, "rewardKeys": ["coins"]}]}},
        {"@SpecialLandMetaGameTemplate": {"id": "land", "associatedCurrency": "Pumpkin", "landCompleteRewardKeys": ["gems"], "buildRewards": [
            {"level": 0, "cost": [{"currencyTemplateId": "Pumpkin", "amount": 5}], "rewardkeys": ["gems"]},
            {"level": 1, "cost": [{"currencyTemplateId": "Pumpkin", "amount": 3}], "rewardkeys": ["coins"]}]}}]})";

struct EventEndsTest : OfflineRules {
    EventEndsTest()
        : OfflineRules(kConfig, R"({"coreInfo": {"timeStartMetaGames": 1, "landProgress": {"landNumber": 5}},
                                    "gameData": {}, "social": {}})") {
        isClientsRecord = false;
    }
    template <class Audit>
    static std::string Bytes(std::string_view json) {
        return protobuf::MessageWriter::ToBytes(*FromJson<Audit>(json));
    }
    // Balances, chests, and how far the event is.
    std::string State(const char* event) const {
        std::map<std::string, int64_t> owned;
        for (const CurrencyAmount& balance : player->coreInfo->currencies) {
            owned[balance.currencyTemplateId.str()] = balance.amount;
        }
        for (const RewardChestInfo& chest : player->gameData->rewardChests) {
            owned[chest.chestId.str()] = chest.numberOfFreeOpenings;
        }
        std::string text;
        for (const auto& [id, amount] : owned) {
            if (amount != 0) text += id + " " + std::to_string(amount) + ", ";
        }
        const MetaGameProgress& progress = *player->coreInfo->metaGameProgress.Find(event);
        text += "level " + std::to_string(progress.lastClaimedLevel) + ":";
        for (const int32_t round : progress.roundsProgress) text += " " + std::to_string(round);
        return text;
    }
};

// It is 22:13:20.
TEST_F(EventEndsTest, AStepOfTheLadderThatWasTakenInItsLastSecondsIsGiven) {
    protobuf::MergeFromJson(*config, R"({"inGameBundles": [{"id": "step"}],
        "bundleProductsMatrix": [{"iapIdAndLandOrder": "step", "currencies": [{"currencyTemplateId": "Energy", "amount": 15}]}],
        "metaGames": [{"@LadderMetaGameTemplate": {"id": "ladder", "stages": [{"numberInStage": 1, "bundleId": "step"}],
            "schedule": {"startTime": "14/11/2023 00:00:00", "endTime": "14/11/2023 22:13:10"}}}]})");
    const auto take = [this] {
        return Ask<RespPurchaseInGameLadderBundle, ReqPurchaseInGameLadderBundle>(
                   GameRequestType::PurchaseInGameLadderBundle, R"({"ladderMetaGameId": "ladder", "bundleId": "step"})")
            ->status;
    };
    EXPECT_EQ(take(), PurchaseInGameLadderBundleStatus::NoError);
    EXPECT_EQ(player->coreInfo->currencies.Find("Energy")->amount, 15);
    EXPECT_EQ(take(), PurchaseInGameLadderBundleStatus::CompletedStage);
    config->metaGames.Find("ladder")->schedule->endTime = "14/11/2023 22:12:50";
    EXPECT_EQ(take(), PurchaseInGameLadderBundleStatus::MetaGameEnded);
}

}  // namespace

TEST_F(EventEndsTest, PayOnceWhatIsHeardLate) {
    const struct {
        const char *event, *progress, *points;
        GameAuditChangeType type;
        std::string audit;
        const char* after;
    } cases[] = {
        {"cup", "{}", "Cup 11", GameAuditChangeType::ClaimMetaGameRewards,
         Bytes<ClaimMetaGameRewardsAudit>(
             R"({"metaGameId": "cup", "rewardLevelsToClaim": [1], "currenciesAfter": [{"currencyTemplateId": "Standard", "amount": 100}]})"),
         "Cup 11, Premium 5, Standard 100, level 2:"},
        {"candy", "{}", "Candy 4", GameAuditChangeType::ClaimMetaGameRewards,
         Bytes<ClaimMetaGameRewardsAudit>(
             R"({"metaGameId": "candy", "rewardLevelsToClaim": [1], "currenciesBefore": [{"currencyTemplateId": "Candy", "amount": 4}],
            "currenciesAfter": [{"currencyTemplateId": "Candy", "amount": 1}, {"currencyTemplateId": "Standard", "amount": 100}]})"),
         "Candy 1, Standard 100, level 1:"},
        {"jigsaw", "{}", "Piece 5", GameAuditChangeType::ClaimLottoMetaRewards,
         Bytes<ClaimLottoMetaRewardsAudit>(
             R"({"metaGameId": "jigsaw", "rewardIndexesToClaim": [5], "chestsGained": ["gold"], "currenciesAfter": [{"currencyTemplateId": "Standard", "amount": 100}]})"),
         "Piece 5, Standard 100, gold 1, level 0: 5"},
        {"eggs", R"({"lastClaimedLevel": 2, "roundsProgress": [1, 1]})", "",
         GameAuditChangeType::CollectPickMetaRewards,
         Bytes<CollectPickMetaRewardsAudit>(
             R"({"metaGameId": "eggs", "currenciesAfter": [{"currencyTemplateId": "Standard", "amount": 200}]})"),
         "Standard 200, level -1:"},
        {"land", "{}", "Pumpkin 8", GameAuditChangeType::BuildSpecialLandMetaFeature,
         Bytes<BuildSpecialLandMetaFeatureAudit>(
             R"({"metaGameId": "land", "landFeatureNumber": 1, "currenciesBefore": [{"currencyTemplateId": "Pumpkin", "amount": 8}],
            "currenciesAfter": [{"currencyTemplateId": "Pumpkin", "amount": 5}, {"currencyTemplateId": "Standard", "amount": 100}]})"),
         "Premium 10, Pumpkin 5, Standard 100, level 1: 1"},
    };
    for (const auto& row : cases) {
        for (const std::string when : {"in time", "late", "late, after a restart"}) {
            SCOPED_TRACE(std::string(row.event) + " " + when);
            player->coreInfo->currencies = {};
            player->gameData->rewardChests = {};
            PlayerCurrencyService().TopUpCurrency(*player->coreInfo, Amounts(row.points));
            player->coreInfo->metaGameProgress.Put(row.event, FromJson<MetaGameProgress>(row.progress));
            player->coreInfo->metaGameProgress.Find(row.event)->id = row.event;
            OfflineMemory ofServer;
            OfflineGame game{*config, *player, ofServer, kNowMs, isClientsRecord};
            const MetaGameTemplate& event = *config->GetMetaGameById(row.event);
            if (when != "in time") EventEnds::PayWhatIsLeft(event, game);
            OfflineMemory restarted;
            restarted.Restore(ofServer.Store());
            if (when == "late, after a restart") std::swap(ofServer, restarted);
            TakeAudit(row.type, row.audit, game);
            EventEnds::PayWhatIsLeft(event, game);
            EXPECT_EQ(State(row.event), row.after);
        }
    }
}
