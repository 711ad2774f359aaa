// Spins of the platform game: what they cost and bring, whatever the server answers and whenever.
#include "events/base/EventRun.h"
#include "events/journey/PlatformActions.h"
#include "net/BackEndServiceCommand.h"
#include "offline/Answers.h"
#include "schema/event_games.h"
#include "schema/event_requests.h"
#include "schema/land_progress.h"
#include "schema/progress.h"
#include "tests/model/ActionsTest.h"

namespace {

const char* const kConfig = R"({
    "currencies": [{"id": "Snow"}, {"id": "Coins"}],
    "rewardMatrix": [{"rewardIdAndLandOrder": "fish-1", "currencyTemplateId": "Coins", "amount": 5},
                     {"rewardIdAndLandOrder": "fish-9", "currencyTemplateId": "Coins", "amount": 900},
                     {"rewardIdAndLandOrder": "whale-1", "currencyTemplateId": "Coins", "amount": 100}],
    "metaGames": [{"@PlatformMetaGameTemplate": {"id": "ice", "associatedCurrency": "Snow", "totalPlatformAmount": 10, "finalBossHealth": 4,
        "schedule": {"startTime": "01/01/2000 00:00:00", "endTime": "01/01/2100 00:00:00"},
        "boardStepResultWeights": [{"weight": 5, "amount": 1}, {"weight": 5, "amount": 4}],
        "attackResultWeights": [{"weight": 5, "amount": 1}, {"weight": 5, "amount": 3}],
        "passPlatformRewards": [{"level": 0, "rewardkeys": ["fish"]}, {"level": 4, "rewardkeys": ["fish", "whale"]}, {"level": 10, "rewardkeys": ["fish"]}],
        "finalBossReward": {"rewardkeys": ["whale"]}}}]
})";
const char* const kPlayer = R"({"playerId": "me", "gameData": {}, "social": {}, "stats": {},
    "coreInfo": {"landProgress": {"landNumber": 5}, "timeStartMetaGames": 1, "currencies": [{"currencyTemplateId": "Snow", "amount": 200}]}})";

// Answers when the test says so.
class PatientServer : public MockGameRpcService {
    UI_COMPONENT(PatientServer, MockGameRpcService)
public:
    void ExecuteCmd(std::shared_ptr<BackEndServiceCommand> command, bool) override { asked = std::move(command); }
    void Answer(const protobuf::Message& response) {
        asked->ReceivedResponseBodyPayload(protobuf::MessageWriter::ToBytes(response));
    }
    std::shared_ptr<BackEndServiceCommand> asked;
};
UI_TEMPLATE(PatientServer)

struct PlatformTest : ActionsTest {
    PlatformTest() : ActionsTest(kConfig, kPlayer), patient(context.StartGameService<PatientServer>()) {}

    const PlatformActions::Game& Event() {
        return static_cast<const PlatformActions::Game&>(*context.Config().GetMetaGameById("ice"));
    }
    bool Spin() {
        turn = {};
        refusal = {};
        return PlatformActions::Spin(context, Event(), {&context, [this](const PlatformActions::Turn& t) { turn = t; }},
                                     {&context, [this](PlatformActions::Refusal r) { refusal = r; }});
    }
    PatientServer& patient;
    std::optional<PlatformActions::Turn> turn;
    std::optional<PlatformActions::Refusal> refusal;
};

}  // namespace

TEST_F(PlatformTest, ARefusedSpinIsPaidBack) {
    using Status = PlayPlatformMetaGameStatus;
    using Refusal = PlatformActions::Refusal;
    const struct {
        Status status;
        Refusal reason;
        const char* balances;
    } cases[] = {
        {Status::MetaGameNotAvailable, Refusal::EventIsOver, "Snow 200"},
        {Status::NoGameInProgress, Refusal::EventIsOver, "Snow 200"},
        {Status(9), Refusal::EventIsOver, "Snow 200"},
        {Status::NotEnoughCurrency, Refusal::NoSpins, "Snow 0"},  // the server knows of none
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(static_cast<int>(row.status));
        ASSERT_TRUE(Spin());
        EXPECT_EQ(Balances(), "Snow 199");
        RespPlayPlatformMetaGame response;
        response.status = row.status;
        patient.Answer(response);
        EXPECT_EQ(refusal, row.reason);
        EXPECT_FALSE(turn);
        EXPECT_EQ(Balances(), row.balances);
    }
    EXPECT_FALSE(Spin()) << "without a spin";
}

TEST_F(PlatformTest, ALateAnswerStillCounts) {
    ASSERT_TRUE(Spin());
    run.Advance(30);
    EXPECT_EQ(refusal, PlatformActions::Refusal::NoAnswer);
    patient.Answer(*FromJson<RespPlayPlatformMetaGame>(
        R"({"pick": {"amount": 4}, "rewardPlatforms": [0, 4, 5], "metaGameProgress": {"id": "ice", "lastClaimedLevel": 4, "roundsProgress": [0, 4, 5]}})"));
    EXPECT_EQ(Balances(), "Snow 199, Coins 110");  // nothing lies on platform 5
    EXPECT_EQ(PlatformActions::Position(context, Event()), 4);
    ASSERT_TRUE(turn);
    EXPECT_EQ(turn->to, 4);
    EXPECT_TRUE(turn->IsPaidAt(0) && turn->IsPaidAt(4)) << "each is shown";
}

// The server has a record of its own. A game that is complete begins anew, as in the next run of the event, on a land
// that pays more.
TEST_F(PlatformTest, GameAndServerAgreeAfterAHundredTurns) {
    Shared<PlayerTO> known = context.player->Clone();
    OfflineMemory memory;
    int completed = 0;
    for (int i = 0; i < 100; ++i) {
        SCOPED_TRACE(i);
        ASSERT_TRUE(Spin());
        OfflineGame game{context.Config(), *known, memory, Now(), false};
        const auto bytes = AnswerRequest(patient.asked->RpcType(), patient.asked->BuildRequestBody(), game);
        for (const RecordChange& change : game.owed) change(*known);
        patient.asked->ReceivedResponseBodyPayload(bytes.value());
        ASSERT_TRUE(turn);
        ASSERT_EQ(Balances(), TextOf(known->coreInfo->currencies));
        const MetaGameProgress* theirs = std::as_const(*known).coreInfo->metaGameProgress.Find("ice");
        ASSERT_EQ(protobuf::ToJson(ProgressOf(context, Event())), protobuf::ToJson(*theirs));
        if (turn->to >= 0) continue;
        ++completed;
        for (PlayerTO* player : std::initializer_list<PlayerTO*>{context.player.get(), known.get()}) {
            player->coreInfo->metaGameProgress.Clear();
            player->coreInfo->landProgress->landNumber = 9;
        }
    }
    EXPECT_GT(completed, 5);
}
