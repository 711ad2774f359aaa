// The server's side of the ten boxes, with a record of its own.
#include <set>

#include "model/events/DealProgress.h"
#include "offline/Audits.h"
#include "schema/config_types.h"
#include "schema/event_audits.h"
#include "schema/event_requests.h"
#include "schema/land_progress.h"
#include "tests/model/OfflineAnswers.h"

namespace {

class DealOrNoDealTest : public OfflineAnswers {
protected:
    DealOrNoDealTest()
        : OfflineAnswers(
              R"({"rewardMatrix": [{"rewardIdAndLandOrder": "one-1", "currencyTemplateId": "Standard", "amount": 1}, {"rewardIdAndLandOrder": "two-1", "currencyTemplateId": "Standard", "amount": 2},
                  {"rewardIdAndLandOrder": "three-1", "currencyTemplateId": "Standard", "amount": 3}, {"rewardIdAndLandOrder": "four-1", "currencyTemplateId": "Standard", "amount": 4},
                  {"rewardIdAndLandOrder": "one-9", "currencyTemplateId": "Standard", "amount": 100}, {"rewardIdAndLandOrder": "two-9", "currencyTemplateId": "Standard", "amount": 200},
                  {"rewardIdAndLandOrder": "three-9", "currencyTemplateId": "Standard", "amount": 300}, {"rewardIdAndLandOrder": "four-9", "currencyTemplateId": "Standard", "amount": 400}],
                  "metaGames": [{"@DealOrNoDealMetaGameTemplate": {"id": "boxes", "schedule": {"startTime": "01/01/2000 00:00:00", "endTime": "01/01/2100 00:00:00"},
                  "totalBoxAmount": 4, "pickBoxRoundAmount": 3, "associatedSpecialTokenCurrency": "Lamps", "associatedTournamentCurrency": "Points", "rewards": [
                  {"level": 1, "rewardkeys": ["one"], "rewardSize": 2}, {"level": 2, "rewardkeys": ["two"], "rewardSize": 2},
                  {"level": 3, "rewardkeys": ["three"], "rewardSize": 4}, {"level": 4, "rewardkeys": ["four"], "rewardSize": 4}]}}]})",
              R"({"coreInfo": {"landProgress": {"landNumber": 5}, "timeStartMetaGames": 1, "currencies": [{"currencyTemplateId": "Lamps", "amount": 1}]}, "gameData": {}})") {
        isClientsRecord = false;
    }

    void StartGame() {
        OfflineGame game{*config, *player, memory, kNowMs, isClientsRecord};
        StartDealOrNoDealMetaAudit start;
        start.metaGameId = "boxes";
        TakeAudit(GameAuditChangeType::StartDealOrNoDealMeta, start, game);
    }
    Shared<RespPickBoxDealOrNoDealMeta> Pick(int32_t box) {
        ReqPickBoxDealOrNoDealMeta request;
        request.metaGameId = "boxes";
        request.pickedBoxNumber = box;
        return Ask<RespPickBoxDealOrNoDealMeta>(GameRequestType::PickBoxDealOrNoDealMeta, request);
    }
    Shared<RespCheckBoxValueDealOrNoDealMeta> LookInto(int32_t box, bool watchAd = false) {
        ReqCheckBoxValueDealOrNoDealMeta request;
        request.metaGameId = "boxes";
        request.pickedBoxNumber = box;
        request.watchAd = watchAd;
        return Ask<RespCheckBoxValueDealOrNoDealMeta>(GameRequestType::CheckBoxValueDealOrNoDealMeta, request);
    }
    Shared<RespAcceptOfferDealOrNoDealMeta> Accept() {
        ReqAcceptOfferDealOrNoDealMeta request;
        request.metaGameId = "boxes";
        return Ask<RespAcceptOfferDealOrNoDealMeta>(GameRequestType::AcceptOfferDealOrNoDealMeta, request);
    }
};

}  // namespace

TEST_F(DealOrNoDealTest, WhoTakesNoOfferHasWhatIsInTheKeptBox) {
    EXPECT_EQ(Pick(2)->status, PickBoxDealOrNoDealMetaStatus::NoGameInProgress);
    StartGame();
    EXPECT_EQ(Pick(2)->rewardLevel, 0) << "a secret";
    EXPECT_EQ(Accept()->status, AcceptOfferDealOrNoDealMetaStatus::NoOfferToAccept);

    const bool isLarge = LookInto(1)->rewardSize == RewardSize::Large;
    EXPECT_EQ(LookInto(3)->status, CheckBoxValueDealOrNoDealMetaStatus::NotEnoughCurrency);
    EXPECT_EQ(LookInto(3, true)->status, CheckBoxValueDealOrNoDealMetaStatus::NoError);
    EXPECT_TRUE(DealProgress::HasWatchedAd(*player->coreInfo->metaGameProgress.Find("boxes"))) << "once in a run";
    std::set<int32_t> levels{Pick(1)->rewardLevel};
    EXPECT_EQ(*levels.begin() > 2, isLarge);
    for (const int32_t taken : {1, 2, 0, 5}) {
        EXPECT_EQ(Pick(taken)->status, PickBoxDealOrNoDealMetaStatus::WrongReqParams) << taken;
    }
    const Shared<RespPickBoxDealOrNoDealMeta> last = Pick(4);
    levels.insert(last->rewardLevel);
    EXPECT_EQ(last->rewardsForOffer.size(), 1u);
    EXPECT_EQ(Pick(3)->status, PickBoxDealOrNoDealMetaStatus::WrongReqParams) << "only the kept one is left to open";
    const int32_t kept = Pick(2)->rewardLevel;
    levels.insert(kept);
    EXPECT_EQ(levels.size(), 3u);
    EXPECT_EQ(Balances(), "Lamps 0, Points 3, Standard " + std::to_string(kept));
    EXPECT_EQ(Pick(2)->status, PickBoxDealOrNoDealMetaStatus::NoGameInProgress) << "paid once";
}

TEST_F(DealOrNoDealTest, TheNextGameHasOtherBoxes) {
    std::set<int32_t> levels;
    for (int game = 0; game < 9; ++game) {
        StartGame();
        Pick(2);
        levels.insert(Pick(1)->rewardLevel);
    }
    EXPECT_GT(levels.size(), 1u);
}

TEST_F(DealOrNoDealTest, BoxesPayByTheLandOnWhichThePlayerIsNow) {
    StartGame();
    Pick(2);
    player->coreInfo->landProgress->landNumber = 9;  // moved on in the middle of the game
    Pick(1);
    Pick(3);
    EXPECT_EQ(Balances(), "Lamps 1, Points 3");
    const int32_t kept = Pick(2)->rewardLevel;
    EXPECT_EQ(Balances(), "Lamps 1, Points 3, Standard " + std::to_string(100 * kept));
}

TEST_F(DealOrNoDealTest, AnOfferIsPaidOnceAndEndsTheGame) {
    StartGame();
    Pick(2);
    const Shared<RespPickBoxDealOrNoDealMeta> opened = Pick(1);
    ASSERT_EQ(opened->rewardsForOffer.size(), 1u);
    const int32_t kept = Accept()->rewardLevelForInitialBox;
    EXPECT_TRUE(kept >= 1 && kept <= 4 && kept != opened->rewardLevel);
    EXPECT_EQ(Balances(), "Lamps 1, Points 2, Standard " + std::to_string(opened->rewardsForOffer[0].amount));
    EXPECT_EQ(Accept()->status, AcceptOfferDealOrNoDealMetaStatus::NoGameInProgress);
}

// The answer was lost on its way, and the event's end has paid the offer meanwhile.
TEST_F(DealOrNoDealTest, AnOfferThatWasSettledIsOwedNoMore) {
    StartGame();
    Pick(2);
    Pick(1);
    OfflineGame game{*config, *player, memory, kNowMs, isClientsRecord};
    ReqAcceptOfferDealOrNoDealMeta request;
    request.metaGameId = "boxes";
    ASSERT_TRUE(
        AnswerRequest(GameRequestType::AcceptOfferDealOrNoDealMeta, protobuf::MessageWriter::ToBytes(request), game));
    DealProgress::End(*player->coreInfo->metaGameProgress.Find("boxes"));
    const std::string before = Balances();
    for (const RecordChange& change : game.owed) change(*player);
    EXPECT_EQ(Balances(), before);
}
