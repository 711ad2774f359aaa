#include "events/base/EventRun.h"
#include "net/BackEndServiceCommand.h"
#include "schema/event_requests.h"
#include "schema/friends.h"
#include "tests/model/ActionsTest.h"

namespace {

class AskedServer : public AuditRecorder {
    UI_COMPONENT(AskedServer, AuditRecorder)
public:
    void ExecuteCmd(std::shared_ptr<BackEndServiceCommand> command, bool) override { asked.push_back(command); }
    std::vector<std::shared_ptr<BackEndServiceCommand>> asked;
};
UI_TEMPLATE(AskedServer)

struct LeaderboardTest : ActionsTest {
    LeaderboardTest()
        : ActionsTest(
              R"({"metaGames": [
              {"@TournamentMetaGameTemplate": {"id": "cup", "schedule": {"startTime": "01/01/2020 00:00:00", "endTime": "01/01/2200 00:00:00"}}},
              {"@TournamentMetaGameTemplate": {"id": "over", "schedule": {"startTime": "01/01/2020 00:00:00", "endTime": "01/01/2021 00:00:00"}}},
              {"@StandardIdleMetaGameTemplate": {"id": "idle", "schedule": {"startTime": "01/01/2020 00:00:00", "endTime": "01/01/2200 00:00:00"}}}]})",
              R"({"coreInfo": {"timeStartMetaGames": 1, "landProgress": {"landNumber": 1}}, "gameData": {}, "stats": {}, "social": {}})") {
    }
};

}  // namespace

TEST_F(LeaderboardTest, TheServerIsAskedForThoseOfRunningEvents) {
    auto& server = context.StartGameService<AskedServer>();
    GetLatestTournamentInfo(context);
    ASSERT_EQ(server.asked.size(), 1u);
    EXPECT_EQ(server.asked[0]->BuildRequestBody(),
              protobuf::MessageWriter::ToBytes(*FromJson<ReqGetMetaInfos>(R"({"metaGameIds": ["cup"]})")));
    server.asked[0]->ReceivedResponseBodyPayload(protobuf::MessageWriter::ToBytes(
        *FromJson<RespGetMetaInfos>(R"({"tournamentInfos": [{"id": "cup", "leaderboard": "board7", "endTime": 9}]})")));
    EXPECT_EQ(context.player->social->tournamentInfo.Find("cup")->leaderboard, "board7");

    context.player->coreInfo->timeStartMetaGames = 0;
    GetLatestTournamentInfo(context);
    EXPECT_EQ(server.asked.size(), 1u) << "nothing runs, so there is nothing to ask";
}
