// A small game server: accounts, players' records, what the gateway and the RPC layer speak. It answers game requests
// with the answers of src/offline, and a test can replace those or tell it to refuse. It knows no socket: Networks.h
// brings it clients.
//
//     GameServer server;                                     // with a folder it keeps its players over restarts
//     server.answers[GameRequestType::Spin] = [](const std::string& body, PlayerTO& player) { return ...; };
//     server.orders.status = GatewayStatus::GW_UNDER_MAINTENANCE;
#pragma once

#include <atomic>
#include <functional>
#include <map>
#include <mutex>
#include <string>

#include "codec/Codec.h"
#include "offline/Answers.h"
#include "offline/Notifications.h"
#include "schema/gateway.h"
#include "schema/headers.h"
#include "schema/rpc.h"

struct ServerOrders {  // for every answer from now on
    GatewayStatus status = GatewayStatus::GW_OK;
    std::string redirectHost;
    int redirectPort = 0;
    Shared<VersionInfoTO> newVersion;
    bool compresses = false;
    std::map<GameRequestType, Shared<RpcError>> refusals;
    Shared<RespHeaders> header;  // told with each answer: configuration, notifications ...
};

class GameServer {
public:
    explicit GameServer(std::string folder = {});

    // Takes a frame's payload, and returns the one to answer with. Whoever has brought that to the client whole calls
    // Delivered.
    struct Answer {
        std::string payload;
        std::string playerId;
        int64_t lastTold = 0;  // of the notifications in it
        protobuf::MessageList<SentNotification> told;
    };
    Answer Handle(const std::string& payload);
    void Delivered(const Answer& answer);

    using OwnAnswer = std::function<std::string(const std::string& body, PlayerTO& player)>;
    std::map<GameRequestType, OwnAnswer> answers;  // before those of src/offline

    ServerOrders orders;
    void Obey(ServerOrders newOrders);    // while clients come on threads of their own
    void BeginAs(std::string_view json);  // what new players begin with from now on
    std::atomic<int> requests = 0;
    int repeats = 0;

    // What others do of themselves: an attack, a gift, a message. The client hears of it with its next answer.
    void LetSomebodyAct(const std::string& playerId);
    void Tell(const std::string& playerId, std::function<Shared<SentNotification>(OfflineGame&)> make);
    // What the developers' console asks for: DebugEndpoints.cpp. False: nobody here knows how.
    using Values = std::map<std::string, std::string>;
    bool Debug(const std::string& endpoint, const Values& values);

    PlayerTO& Player(const std::string& playerId) { return *players.at(playerId).record; }
    const std::string& LastPlayerId() const { return lastPlayerId; }

private:
    struct Account {
        std::string ticket;
        Shared<PlayerTO> record;
        OfflineMemory memory;
        std::map<int64_t, Shared<AuditChangeRequest>> held;  // audits that came before their turn
        // Somebody has played on another device meanwhile, so all audits of this one are left out until its next login.
        bool isOvertaken = false;
        std::map<int64_t, Shared<SentNotification>> untold;  // every answer has them until one has arrived
        int64_t notifications = 0;
        int64_t nowMs = 0;  // when the player did what is being taken, or asked what is being answered
    };
    struct LatestLogin {
        int64_t time = 0;
        std::string answer, playerId;
    };
    struct Refusal {
        int code;
        std::string message;
        bool reload;
    };

    std::string HandleRpc(const std::string& payload, Answer& answer);
    Shared<RpcResponse> Respond(const RpcRequest& request, Answer& answer);
    std::string LogIn(const std::string& body, std::string& playerId);
    protobuf::Str& LinkedAccount(const std::string& playerId);  // of the social network; empty: none
    std::string Sync(Account& account);
    OfflineGame Game(Account& account) const;
    void LetTimePass(int64_t toldMs, Account& account, bool isLogin = false);
    void FindFacebookAccounts(OfflineGame& game) const;  // which belong to others
    std::string AnswerGame(GameRequestType type, const std::string& body, Account& account);
    void NoteNews(Account& account, OfflineGame& game);
    static void KeepUntold(Account& account);
    void TakeAudits(const RpcRequest& request, const ReqHeaders& told, Account& account, RespHeaders& header);
    void Load();
    void SaveAccounts() const;
    void SavePlayer(const std::string& playerId);

    const std::string folder;
    Shared<GameConfig> config;
    std::mutex lock;  // clients come on threads of their own
    std::map<std::string, Account> players;
    std::map<std::string, std::string> identities;  // "guest:...", "facebook:...", "apple:..." -> player
    std::map<std::string, LatestLogin> logins;      // by device
    std::string lastPlayerId, firstSteps;
};
