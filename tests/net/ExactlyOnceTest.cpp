// One client acts ten thousand times over the worst of networks, and is killed and started again on the way.
#include <gtest/gtest.h>

#include <random>

#include "codec/Codec.h"
#include "schema/tribe_requests.h"
#include "tests/net/NetClient.h"
#include "tutorial/TutorialProgress.h"

namespace {

// An action that the server decides: it writes the number into the same list as the audits do.
using NumberedCommand = GameServiceCommand<ReqGetTribeUpdate, RespGetTribeUpdate, GameRequestType::GetTribeUpdate>;

std::string AppendNumber(const std::string& body, PlayerTO& player) {
    const auto request = protobuf::MessageReader::Read<ReqGetTribeUpdate>(body);
    player.gameData->completedTutorialFlags.push_back(request->tribeId);
    return protobuf::MessageWriter::ToBytes(RespGetTribeUpdate());
}

class BadNetwork {
public:
    explicit BadNetwork(uint32_t seed) : random(seed) {}

    bool Happens(int percent) { return std::uniform_int_distribution(1, 100)(random) <= percent; }
    size_t Below(size_t end) { return std::uniform_int_distribution<size_t>(0, end - 1)(random); }

    std::vector<Delivery> operator()(const std::string& frame) {
        if (Happens(3)) return {{frame.substr(0, Below(frame.size())), 0, true}};  // breaks at any byte
        if (Happens(2)) return {{frame, 6}};                                       // later than the client waits
        if (Happens(3)) return {{frame}, {frame, 0.1}};
        if (Happens(2)) return {};
        if (Happens(2)) {  // a whole frame that is no answer
            return {{NetworkEncoder::Encode(std::string(20, '\xFF'))}};
        }
        return {{frame, 0.02}};
    }

private:
    std::mt19937 random;
};

TEST(ExactlyOnce, EveryAcknowledgedActionIsAppliedOnceAndInOrder) {
    constexpr size_t kActions = 10'000;
    NetClient client("once");
    GameServer server;
    server.answers[GameRequestType::GetTribeUpdate] = AppendNumber;
    LocalNetwork network(server);
    client.network = &network;
    BadNetwork bad(7);

    int kills = 0;
    size_t acknowledged = 0;  // by an answer to a command: all before it have been applied too
    size_t done = 0;          // before the game was killed
    while (acknowledged < kActions) {
        network.fate = {};
        network.losesRequest = {};
        ASSERT_TRUE(client.Start());
        auto& flags = client.Player().gameData->completedTutorialFlags;
        ASSERT_EQ(flags.size(), done) << "an action is lost";
        for (size_t i = 0; i < flags.size(); ++i) ASSERT_EQ(flags[i], std::to_string(i));
        network.fate = std::ref(bad);
        network.losesRequest = [&bad](const std::string&) { return bad.Happens(2); };

        const size_t end = std::min(kActions, flags.size() + 500 + bad.Below(1000));  // then it is killed
        while (flags.size() < end) {
            for (size_t count = bad.Below(15); count > 0 && flags.size() + 1 < end; --count) {
                TutorialProgress::CompleteTutorialFlag(*client.Player().gameData, std::to_string(flags.size()),
                                                       client.Service());
            }
            const auto command = std::make_shared<NumberedCommand>();
            command->request.tribeId = std::to_string(flags.size());
            flags.push_back(command->request.tribeId);
            client.Service().ExecuteCmd(command);
            const bool isOver = client.StepUntil(
                [&] {
                    const char* const reconnect = "ConfirmationPopup/btnConfirm";
                    if (client.run.Find(reconnect)) client.run.Tap(reconnect);
                    return command->IsOver();
                },
                300, 0.05);
            ASSERT_TRUE(isOver) << "nobody has answered " << flags.size();
            ASSERT_TRUE(command->response);
            acknowledged = flags.size();
        }
        for (size_t i = bad.Below(20); i > 0 && flags.size() < kActions; --i) {  // on their way when it is killed
            TutorialProgress::CompleteTutorialFlag(*client.Player().gameData, std::to_string(flags.size()),
                                                   client.Service());
        }
        if (bad.Happens(50)) client.Service().ExecuteCmd(std::make_shared<PollCommand>());
        client.Step();
        done = flags.size();
        ++kills;
        if (acknowledged < kActions) client.run.Restart();
    }

    network.fate = {};
    network.losesRequest = {};
    const PlayerTO& onServer = server.Player(server.LastPlayerId());
    EXPECT_EQ(onServer.gameData->completedTutorialFlags.size(), kActions);
    EXPECT_EQ(client.Player().gameData->completedTutorialFlags, onServer.gameData->completedTutorialFlags);
    ASSERT_TRUE(client.Start());
    EXPECT_TRUE(client.Player().Equals(onServer));
    EXPECT_GT(network.connections, 50);
    EXPECT_GT(server.repeats, 50);
    EXPECT_GT(kills, 5);
}

}  // namespace
