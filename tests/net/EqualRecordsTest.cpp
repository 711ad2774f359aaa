// What an action does to the player's record is written once, for the game and for the server's rules. Here the whole
// game plays at random against a server, and every half minute both records are compared, whole.
//
//     ./dev monkey served [SECONDS [SEEDS]]    plays longer than the tests do
#include <gtest/gtest.h>

#include <fnmatch.h>

#include <cstdlib>
#include <nlohmann/json.hpp>

#include "devtools/Monkey.h"
#include "devtools/Pupil.h"
#include "devtools/SocialMonkey.h"
#include "engine/device/Resources.h"
#include "model/PlayerCurrencyService.h"
#include "model/board/MergeItemService.h"
#include "schema/land_progress.h"
#include "tests/net/NetClient.h"

namespace {

using Json = nlohmann::ordered_json;

// ---- Comparing

// Fields that only one side keeps, or that the two keep at different moments.
constexpr struct {
    std::string_view path, reason;  // with "*" for any entry of a list
} kOneSided[] = {
    {"/coreInfo/auditSeq", "the client counts for itself"},
    {"/coreInfo/stats*", "the server counts"},
    {"/gameData/mergeGainAdsCurrencySuccesses*", "drawn ahead: what is left is told when more is asked for"},
    {"/gameData/mergeGeneratesItemIds*", "likewise"},
    {"/gameData/countryCode", "a guess of the device's, until somebody has found out"},
    {"/gameData/bundles/*/lastShowUpTime", "each device remembers when it has shown an offer"},
    {"/gameData/lastSpinAmount", "a bet that is chosen is told with the next turn"},
    {"/tribeInfos*", "still to be done"},
};

bool IsLeftOut(const std::string& path) {
    return std::ranges::any_of(kOneSided,
                               [&](const auto& one) { return fnmatch(one.path.data(), path.c_str(), 0) == 0; });
}
bool IsMoment(const Json& value) {
    constexpr int64_t kLongAgoMs = 1'700'000'000'000;
    return value.is_number() && value.get<int64_t>() > kLongAgoMs;
}
// The server hears of an action with the next request, and notes that time for it.
bool IsSameMoment(const Json& a, const Json& b) {
    constexpr int64_t kLaterMs = 60'000;
    return IsMoment(a) && IsMoment(b) && std::abs(a.get<int64_t>() - b.get<int64_t>()) < kLaterMs;
}
// What has nothing but its own name says as little as what is not there.
bool SaysNothing(const Json& value) {
    return value.is_null() || value.empty() ||
           (value.is_object() && value.size() == 1 && !value.front().is_structured());
}

// Entries by what tells them apart, whatever their order: items of the board by their cells, news by what they tell of,
// others by their first field. Moments do not tell them apart: those come one after the other.
std::string NameOf(const Json& entry) {
    if (!entry.is_object() || entry.empty()) return entry.dump();
    for (const char* field : {"position", "notificationId"}) {
        if (entry.contains(field)) return entry.at(field).dump();
    }
    return IsMoment(entry.front()) ? "" : entry.front().dump();
}
// The client writes them when it shows them. All but fights is told again at each login, until it is answered.
bool IsNewsOfMessage(const Json& entry) {
    const std::string type = entry.is_object() ? entry.value("eventType", "") : "";
    return !type.empty() && type != "Attack" && type != "Raid";
}
Json ByName(const Json& list) {
    Json named = Json::object();
    for (const Json& entry : list) {
        if (IsNewsOfMessage(entry)) continue;
        std::string name = NameOf(entry);
        while (named.contains(name)) name += "'";
        named[name] = entry;
    }
    return named;
}

void Compare(const Json& client, const Json& server, const std::string& path, std::string& differences) {
    if (client == server || IsLeftOut(path) || (SaysNothing(client) && SaysNothing(server))) return;
    if (IsSameMoment(client, server)) return;
    const auto isList = [](const Json& value) { return value.is_array(); };
    if (isList(client) || isList(server)) {
        return Compare(ByName(client), ByName(server), path, differences);
    }
    if (client.is_object() && server.is_object()) {
        const auto compare = [&](const std::string& field) {
            Compare(client.value(field, Json()), server.value(field, Json()), path + "/" + field, differences);
        };
        for (const auto& [field, value] : client.items()) compare(field);
        for (const auto& [field, value] : server.items()) {
            if (!client.contains(field)) compare(field);
        }
        return;
    }
    differences += path + ": the game has " + client.dump() + ", the server " + server.dump() + "\n";
}

std::string Differences(const PlayerTO& client, const PlayerTO& server) {
    std::string differences;
    Compare(Json::parse(protobuf::ToJson(client)), Json::parse(protobuf::ToJson(server)), "", differences);
    return differences;
}

// ---- Playing

int FromEnvironment(const char* name, int otherwise) {
    const char* value = std::getenv(name);
    return value ? std::atoi(value) : otherwise;
}

// The whole game, against the game server's own rules.
class ServedPlay {
protected:
    explicit ServedPlay(int day) : client("equal" + std::to_string(day)) {
        client.network = &network;
        run.beforeFrame = [this] { network.Advance(); };
        run.SetOwnClock();
        run.SkipTime(day * 1.3 * 86'400);  // other events, another hour
    }

    bool IsInGame() { return run.WaitFor("MainDialog", 60) && run.WaitUntilGone("LoginDialog", 60); }
    void LogIn() {
        ASSERT_TRUE(run.WaitFor("btnGuestLogin", 60));
        run.Advance(1);
        EXPECT_EQ(run.Tap("btnGuestLogin"), "");
        run.Advance(1);
        EXPECT_EQ(run.Tap("guestButton"), "");
        ASSERT_TRUE(IsInGame());
    }
    void LogInAsSomebodyOnLand(int land) {
        LogIn();
        PlayerTO& player = OnServer();
        player.coreInfo->landProgress->landNumber = land;
        player.gameData->completedTutorialStage = 7;
        const PlayerCurrencyService balances;
        balances.TopUpCurrency(*player.coreInfo, CurrencyType::Energy, 2000);
        balances.TopUpCurrency(*player.coreInfo, CurrencyType::Spins, 500);
        balances.TopUpCurrency(*player.coreInfo, CurrencyType::Standard, 5'000'000);
        balances.TopUpCurrency(*player.coreInfo, CurrencyType::Premium, 1000);
        run.Restart();
        ASSERT_TRUE(IsInGame());
    }
    PlayerTO& OnServer() { return server.Player(server.LastPlayerId()); }

    std::string Compare() {
        server.LetSomebodyAct(server.LastPlayerId());
        client.Context().mergeItemService->SendMoveOrGenerateMergeItemsAudit();
        for (int i = 0; i < 20 && OnServer().coreInfo->auditSeq < client.Context().auditSeq; ++i) {
            client.Context().gameRpcService->ExecuteCmd(std::make_shared<PollCommand>());
            run.Advance(2);
        }
        return Differences(client.Player(), OnServer());
    }

private:
    struct Setup {
        Setup() {
            EnvBuildConfig::ChooseServer("localhost:1");
            Resources::SetFolder(ASSETS_FOLDER);  // the server's rules are in it
            protobuf::RegisterPolymorphicMessages();
        }
        ~Setup() { EnvBuildConfig::ChooseServer({}); }
    };
    const Setup setup;

protected:
    GameServer server;
    LocalNetwork network{server};
    NetClient client;
    GameRun& run = client.run;
};

class EqualRecords : public testing::TestWithParam<int>, protected ServedPlay {
protected:
    EqualRecords() : ServedPlay(GetParam()) {}
};

TEST_P(EqualRecords, AfterRandomPlay) {
    constexpr int kLands[] = {12, 5, 20, 8, 33, 3, 16, 50, 27, 10};
    LogInAsSomebodyOnLand(kLands[GetParam() % std::size(kLands)]);
    const int seconds = FromEnvironment("RECORDS_SECONDS", 90);
    EXPECT_EQ(LetMonkeyPlayOn(run, static_cast<uint64_t>(GetParam()), seconds, [this] { return Compare(); }), "");
}
INSTANTIATE_TEST_SUITE_P(Some, EqualRecords, testing::Range(1, FromEnvironment("RECORDS_SEEDS", 2) + 1));

// With answers that come late, not at all, or refuse.
class EqualRecordsAmongFriends : public testing::TestWithParam<int>, protected ServedPlay {
protected:
    EqualRecordsAmongFriends() : ServedPlay(GetParam()) {}

    void SetMood(SocialServer::Mood mood) {
        using Mood = SocialServer::Mood;
        network.fate = {};
        server.orders.refusals.clear();
        if (mood == Mood::Late)
            network.fate = [](const std::string& frame) { return std::vector<Delivery>{{frame, 5}}; };
        if (mood == Mood::Silent) network.fate = [](const std::string&) { return std::vector<Delivery>(); };
        if (mood != Mood::Refuses) return;
        const auto refusal = protobuf::Make<RpcError>();
        Shared<RpcError>(refusal)->code = 50001;
        for (const GameRequestType type :
             {GameRequestType::TribeSendChatMessage, GameRequestType::JoinTribe, GameRequestType::CreateTribe,
              GameRequestType::ProcessTribeDonateCardMessage, GameRequestType::ProcessSocialGiftCard,
              GameRequestType::OpenChest, GameRequestType::GetOrSearchTribes, GameRequestType::GetLeaderboard}) {
            server.orders.refusals[type] = refusal;
        }
    }
    SocialServer Server() {
        return {.setMood = [this](SocialServer::Mood mood) { SetMood(mood); },
                .letOthersAct =
                    [this](int what) {
                        server.Tell(server.LastPlayerId(),
                                    [what](OfflineGame& game) { return SomebodyActs(game, what); });
                    },
                .give =
                    [this](const auto& change) {
                        change(client.Player());
                        change(OnServer());
                    },
                .check = [this] { return Compare(); }};
    }
};

TEST_P(EqualRecordsAmongFriends, AfterGivingTakingAndAsking) {
    LogInAsSomebodyOnLand(18);
    const int seconds = FromEnvironment("RECORDS_SECONDS", 90);
    EXPECT_EQ(LetMonkeySocialise(run, static_cast<uint64_t>(GetParam()), seconds, Server()), "");
}
INSTANTIATE_TEST_SUITE_P(Some, EqualRecordsAmongFriends, testing::Range(1, FromEnvironment("RECORDS_SEEDS", 2) + 1));

class EqualRecordsOfNewcomers : public testing::Test, protected ServedPlay {
protected:
    EqualRecordsOfNewcomers() : ServedPlay(0) {}
};

TEST_F(EqualRecordsOfNewcomers, AfterTheFirstLessons) {
    LogIn();
    Pupil pupil(run);
    const auto stage = [this]() -> int { return client.Player().gameData->completedTutorialStage; };
    for (int step = 0, before = stage(); step < 300 && stage() < 7; ++step) {
        pupil.DoNext();
        run.Advance(1);
        if (std::exchange(before, stage()) == stage()) continue;
        EXPECT_EQ(Compare(), "") << "after lesson " << before;
        run.Restart();
        ASSERT_TRUE(IsInGame());
    }
    EXPECT_EQ(stage(), 7);
    EXPECT_EQ(OnServer().gameData->completedTutorialStage, 7);
}

}  // namespace
