#include "tests/net/GameServer.h"

#include <nlohmann/json.hpp>
#include <random>
#include <set>

#include "engine/device/DeviceFiles.h"
#include "engine/device/Log.h"
#include "engine/device/Resources.h"
#include "engine/device/Time.h"
#include "engine/net/Compression.h"
#include "model/Days.h"
#include "model/MetaGameService.h"
#include "model/News.h"
#include "offline/AccountAnswers.h"
#include "offline/Audits.h"
#include "offline/Logins.h"
#include "offline/Replies.h"
#include "offline/Tournaments.h"
#include "offline/TribeDays.h"
#include "offline/Unanswered.h"
#include "schema/device_files.h"
#include "schema/friends.h"
#include "schema/login_requests.h"
#include "schema/progress_audits.h"
#include "schema/quests.h"

using protobuf::Make;
using protobuf::MessageReader;
using protobuf::MessageWriter;

namespace {

const std::string kFacebook = "facebook:";  // begins the identity of who logs in by it
constexpr int kLoggedOut = 40013, kRefused = 50001;
constexpr int64_t kFurthestAudit = 100'000;  // beyond the next one; a game has a few

std::string NewSecret() {
    static std::random_device device;
    std::string secret;
    for (int i = 0; i < 4; ++i) secret += std::to_string(device());
    return secret;
}

template <class T>
T Resource(const char* name) {
    const auto bytes = Resources::Read(name);
    if (!bytes) throw std::runtime_error(std::string("no ") + name);
    return T(MessageReader::Read<std::remove_reference_t<decltype(*std::declval<T&>())>>(*bytes));
}

// A new player with the fields of this text, and without the balances with which others begin.
Shared<PlayerTO> BeginnerWith(std::string_view json, const GameConfig& config) {
    Shared<PlayerTO> player = NewPlayer(config, Time::DeviceUtcMs());
    if (json.empty()) return player;
    player->coreInfo->currencies.Clear();
    protobuf::MergeFromJson(*player, json);
    return player;
}

// News of the tribe that the record of the same answer has already, or something newer.
bool IsInRecord(const std::pair<const int64_t, Shared<SentNotification>>& told) {
    const auto& news = std::as_const(*told.second).tribeMessageNotificationTO;
    const TribeMessageType type = news ? news->messageType : TribeMessageType::Unknown;
    return type == TribeMessageType::ChatMessage || type == TribeMessageType::MemberJoin ||
           type == TribeMessageType::WishTreeProgressUpdate;
}

}  // namespace

GameServer::GameServer(std::string folder)
    : folder(std::move(folder)), config(Resource<Shared<GameConfig>>("config.bytes")) {
    if (this->folder.empty()) return;
    DeviceFiles::CreateFolder(this->folder);
    Load();
}

void GameServer::Obey(ServerOrders newOrders) {
    std::lock_guard guard(lock);
    orders = std::move(newOrders);
}

void GameServer::BeginAs(std::string_view json) {
    BeginnerWith(json, *config);  // throws when it is none
    std::lock_guard guard(lock);
    firstSteps = json;
}

// ---- The gateway

GameServer::Answer GameServer::Handle(const std::string& payload) {
    std::lock_guard guard(lock);
    Answer answer;
    RespGatewayMessage message;
    GatewayResponseHeader& header = message.header.Ensure();
    header.status = orders.status;
    header.newversion = orders.newVersion;
    header.redirectHost = orders.redirectHost;
    header.redirectPort = orders.redirectPort;
    try {
        if (orders.status == GatewayStatus::GW_OK) message.rpcPayload = HandleRpc(payload, answer);
    } catch (const std::exception&) {  // what comes in is no request
        header.status = GatewayStatus::GW_ERROR;
    }
    header.compressed = orders.compresses;
    answer.payload = MessageWriter::ToBytes(message);
    ++requests;
    return answer;
}

std::string GameServer::HandleRpc(const std::string& payload, Answer& answer) {
    const Shared<ReqGatewayMessage> request = MessageReader::Read<ReqGatewayMessage>(payload);
    const Shared<RpcRequest> rpc = MessageReader::Read<RpcRequest>(request->rpcPayload);
    Shared<RpcResponse> response = Respond(*rpc, answer);
    response->id = rpc->id;
    response->requestType = rpc->requestType;
    const std::string bytes = MessageWriter::ToBytes(*response);
    return orders.compresses ? common::Compression::Compress(bytes) : bytes;
}

void GameServer::Delivered(const Answer& answer) {
    std::lock_guard guard(lock);
    const auto account = players.find(answer.playerId);
    if (account == players.end()) return;
    const RecordNow record{*account->second.record, *config, Time::DeviceUtcMs()};
    for (const SentNotification& told : answer.told) {  // as the game does, in the same moment
        if (const Shared<EventInfo> news = NewsOf(told, record)) AddNews(record.player, news);
    }
    auto& untold = account->second.untold;
    if (answer.told.empty() && untold.empty()) return;
    untold.erase(untold.begin(), untold.upper_bound(answer.lastTold));
    KeepUntold(account->second);
    SavePlayer(answer.playerId);  // or a server that starts again would tell what the game has taken in by then
}

Shared<RpcResponse> GameServer::Respond(const RpcRequest& request, Answer& answer) {
    std::string& playerId = answer.playerId;
    const std::string ticket = request.authenticationTicket.str();
    Shared<RpcResponse> response = Make<RpcResponse>();
    const auto type = static_cast<GameRequestType>(request.requestType);
    Shared<RespHeaders> header = orders.header ? orders.header->Clone() : Make<RespHeaders>();
    header->serverTime = Time::DeviceUtcMs();
    const auto refuse = [&](const Refusal& refusal) {
        RpcError& error = response->error.Ensure();
        error.code = refusal.code;
        error.message = refusal.message;
        error.reload = refusal.reload;
    };
    const auto found = std::find_if(players.begin(), players.end(),
                                    [&](const auto& player) { return player.second.ticket == ticket; });
    const bool isKnown = !ticket.empty() && found != players.end();
    const auto isDone = [&] {  // only the answer was lost
        return isKnown && found->second.memory.Of<LastingServerMemory>().lastRequestTime == request.timestamp;
    };
    if (const auto ordered = orders.refusals.find(type); ordered != orders.refusals.end() && !isDone()) {
        response->error = ordered->second;
        response->rpcHeader = MessageWriter::ToBytes(*header);
        return response;
    }
    if (type == GameRequestType::Login) {
        // The same login may be sent again. A new ticket would make that of the first answer void.
        const std::string device = MessageReader::Read<ReqHeaders>(request.rpcHeader)->deviceId.str();
        LatestLogin& latest = logins[device];
        if (latest.time != request.timestamp) {
            latest = {.time = request.timestamp};
            latest.answer = LogIn(request.requestBody.str(), latest.playerId);
        }
        playerId = latest.playerId;
        response->responseBody = latest.answer;
        response->rpcHeader = MessageWriter::ToBytes(*header);
        return response;
    }
    if (!isKnown) {
        refuse({kLoggedOut, "", true});
        return response;
    }
    playerId = found->first;
    Account& account = found->second;
    const std::string body = request.requestBody.str();
    const Shared<ReqHeaders> told = MessageReader::Read<ReqHeaders>(request.rpcHeader);
    TakeAudits(request, *told, account, *header);
    const bool isLogin = type == GameRequestType::Sync;
    LetTimePass(told->time, account, isLogin);
    OfflineGame game = Game(account);
    NoteNews(account, game);
    if (isLogin && !isDone()) std::erase_if(account.untold, IsInRecord);  // the first answer's record is sent again
    for (const auto& [number, notification] : account.untold) header->notifications.Add(notification);
    answer.lastTold = account.notifications;
    if (isLogin) {  // a new login: what waits for an answer is told again
        for (const auto& waiting : TellUnanswered(game)) header->notifications.Add(waiting);
    }
    try {
        const bool changesNothing = type == GameRequestType::Poll;
        auto& last = account.memory.Of<LastingServerMemory>();
        if (changesNothing) {
            response->responseBody = AnswerGame(type, body, account);
        } else if (last.lastRequestTime == request.timestamp) {
            ++repeats;
            response->responseBody = last.lastAnswer;
        } else {
            response->responseBody = last.lastAnswer = AnswerGame(type, body, account);
            last.lastRequestTime = request.timestamp;
        }
    } catch (const RequestRefused& refusal) {
        refuse({kRefused, refusal.what(), false});
        header->notifications.clear();  // nobody looks for them there: they come with the next answer
        answer.lastTold = 0;
    }
    header->updatedStats = std::as_const(game.player).coreInfo->stats;  // all of them: any answer may be lost
    response->rpcHeader = MessageWriter::ToBytes(*header);
    answer.told = header->notifications;
    NoteTournaments(game);  // with what this request has brought
    NoteNews(account, game);
    account.memory.Of<LastingServerMemory>().lastSeenMs = game.nowMs;
    SavePlayer(playerId);
    return response;
}

// Kept from now on: the server may start again before the next request.
void GameServer::NoteNews(Account& account, OfflineGame& game) {
    for (const auto& news : TakeDueNotifications(game)) account.untold[++account.notifications] = news;
    KeepUntold(account);
}
void GameServer::KeepUntold(Account& account) {
    auto& kept = account.memory.Of<LastingServerMemory>().untold;
    kept.clear();
    for (const auto& [number, news] : account.untold) kept.Add(news);
}

// ---- Accounts

std::string GameServer::LogIn(const std::string& body, std::string& playerId) {
    const Shared<ReqLogin> request = MessageReader::Read<ReqLogin>(body);
    std::string identity = "guest:" + request->guestUUID.str();
    if (!request->facebookId.empty()) identity = kFacebook + request->facebookId.str();
    if (!request->appleId.empty()) identity = "apple:" + request->appleId.str();
    std::string guest = request->guestUUID.str();
    if (!identities.contains(identity)) {
        const auto known = identities.find("guest:" + guest);
        const bool isGuestHere = known != identities.end();
        const bool isOfOther = isGuestHere && !request->facebookId.empty() && !LinkedAccount(known->second).empty();
        if (isGuestHere && !isOfOther) {  // another way into the same account
            playerId = known->second;
        } else {
            playerId = "player" + std::to_string(players.size() + 1);
            if (!isOfOther) guest = NewSecret();  // or else the other one still comes back as a guest
            identities.try_emplace("guest:" + guest, playerId);
            players[playerId].record = BeginnerWith(firstSteps, *config);
            players[playerId].record->playerId = playerId;
            players[playerId].nowMs = Time::DeviceUtcMs();
        }
        if (identity != "guest:" + request->guestUUID.str()) identities[identity] = playerId;
    } else {
        playerId = identities.at(identity);
    }
    if (!request->facebookId.empty()) LinkedAccount(playerId) = request->facebookId;
    lastPlayerId = playerId;
    players[playerId].ticket = NewSecret();
    SavePlayer(playerId);  // first: an account without its player would keep the server from starting
    SaveAccounts();
    RespLogin response;
    response.ticket = players[playerId].ticket;
    response.guestUUID = guest;
    response.playerId = playerId;
    return MessageWriter::ToBytes(response);
}

protobuf::Str& GameServer::LinkedAccount(const std::string& playerId) {
    return players.at(playerId).record->coreInfo->linkedFacebookId;
}

std::string GameServer::Sync(Account& account) {
    OfflineGame game = Game(account);
    Shared<RespSync> response = BringUpToDate(game, account.memory.Of<LastingServerMemory>().lastSeenMs);
    NoteTournaments(game);  // the points may have come with this login
    response->player = account.record;
    return MessageWriter::ToBytes(*response);
}

// ---- The game

OfflineGame GameServer::Game(Account& account) const {
    return {*config, *account.record, account.memory, account.nowMs, false};
}

// Whatever the player does counts for the moment in which they did it, however long the way here was. Nobody does
// anything before what they have told already, or in times to come; but a device's clock may go a little fast.
void GameServer::LetTimePass(int64_t toldMs, Account& account, bool isLogin) {
    constexpr int64_t kClocksDifferMs = 10'000;
    OfflineGame before = Game(account);
    NoteTournaments(before);  // with the latest points, should one end now
    const int64_t nowMs = Time::DeviceUtcMs(), latestMs = nowMs + kClocksDifferMs;
    // A login is now, whatever the clock there says: nobody stays in an event by telling of yesterday.
    const int64_t earliestMs = std::max(account.nowMs, isLogin ? nowMs - kClocksDifferMs : 0);
    account.nowMs = std::clamp(toldMs > 0 ? toldMs : nowMs, std::min(earliestMs, latestMs), latestMs);
    OfflineGame game = Game(account);
    NoteWhenWishTreeIsOver(game);
    BeginDayWhenDue(game.Record());
    if (isLogin) return;  // the game ends events first, and shows what was left
    for (const MetaGameTemplate& event : config->metaGames) {
        MetaGameService::PayWhatIsLeft(*account.record, event, *config, game.nowMs);
    }
    for (const MetaGameTemplate& event : config->metaGames) {  // two may count the same currency
        MetaGameService::BeginRunWhenDue(*account.record, event, *config, game.nowMs);
    }
}

void GameServer::FindFacebookAccounts(OfflineGame& game) const {
    auto& taken = game.memory.Of<FacebookAccounts>().ofOtherPlayers;
    taken.clear();
    for (const auto& [identity, playerId] : identities) {
        if (identity.starts_with(kFacebook) && playerId != game.player.playerId) {
            taken.insert(identity.substr(kFacebook.size()));
        }
    }
}

std::string GameServer::AnswerGame(GameRequestType type, const std::string& body, Account& account) {
    if (const auto own = answers.find(type); own != answers.end()) return own->second(body, *account.record);
    if (type == GameRequestType::Poll) return {};
    if (type == GameRequestType::Sync) return Sync(account);
    if (type == GameRequestType::GetLatestConfig) {
        RespGetLatestConfig response;
        response.config = config;
        return MessageWriter::ToBytes(response);
    }
    OfflineGame game = Game(account);
    if (type == GameRequestType::AttachFacebook) FindFacebookAccounts(game);
    const auto answer = AnswerRequest(type, body, game);
    if (!answer) throw RequestRefused("nobody here answers " + protobuf::NameOf(type));
    for (const RecordChange& change : game.owed) change(*account.record);
    const std::string facebookId = account.record->coreInfo->linkedFacebookId.str();
    if (type == GameRequestType::AttachFacebook && !facebookId.empty()) {  // the way in from other devices
        identities[kFacebook + facebookId] = account.record->playerId.str();
        SaveAccounts();
    }
    return *answer;
}

static bool IsOfUnknownQuest(GameAuditChangeType type, const std::string& body, const GameConfig& config) {
    return type == GameAuditChangeType::CompleteQuest &&
           !config.GetQuestById(MessageReader::Read<CompleteQuestAudit>(body)->questId);
}
static bool IsTaken(GameAuditChangeType type, const std::string& body, OfflineGame& game) {
    try {
        if (IsOfUnknownQuest(type, body, game.config)) return false;
        TakeAudit(type, body, game);
        return true;
    } catch (const std::exception& error) {  // held on to, it would keep the player out for good
        Log::Write(Log::Warning, std::string("an audit cannot be taken: ") + error.what());
        return false;
    }
}

// In the order of their numbers, each once.
void GameServer::TakeAudits(const RpcRequest& request, const ReqHeaders& told, Account& account, RespHeaders& header) {
    int64_t& next = account.record->coreInfo->auditSeq;
    const auto numberOf = [&request](size_t i) {
        return MessageReader::Read<AuditHeaders>(std::as_const(request.auditChanges)[i].header)->seq;
    };
    // What was done on one device while somebody played on another fits the record no more. Taken in part it would
    // spend what was never earned, and put two things into one cell of the board. The login comes last.
    if (!request.auditChanges.empty()) {
        protobuf::Str& playedOn = account.memory.Of<LastingServerMemory>().playedOn;
        const bool isOther = !playedOn.empty() && playedOn != told.deviceId;
        account.isOvertaken = account.isOvertaken || (isOther && numberOf(0) < next);
        playedOn = told.deviceId;
    }
    if (account.isOvertaken) {
        const bool isLogin = request.requestType == static_cast<int32_t>(GameRequestType::Sync);
        account.isOvertaken = !isLogin;
        if (isLogin) header.unappliedChanges.push_back("OtherDevice");
        for (size_t i = 0; i < request.auditChanges.size(); ++i) header.finAuditSeqs.push_back(numberOf(i));
        if (!header.finAuditSeqs.empty()) next = std::max(next, header.finAuditSeqs.back() + 1);
        return account.held.clear();
    }
    std::set<int64_t> lost(told.missNotFoundAuditSeqs.begin(), told.missNotFoundAuditSeqs.end());
    for (size_t i = 0; i < request.auditChanges.size(); ++i) {
        const Shared<AuditChangeRequest> audit = request.auditChanges.At(i);
        const int64_t seq = numberOf(i);
        if (seq < next) {
            header.finAuditSeqs.push_back(seq);
        } else if (seq - next < kFurthestAudit) {  // each one before it is asked for
            account.held[seq] = audit;
        }
    }
    while (lost.contains(next) || (!account.held.empty() && account.held.begin()->first == next)) {
        if (!lost.contains(next)) {
            const AuditChangeRequest& audit = *account.held.begin()->second;
            LetTimePass(MessageReader::Read<AuditHeaders>(audit.header)->time, account);
            OfflineGame game = Game(account);
            const auto type = static_cast<GameAuditChangeType>(audit.auditType);
            if (!IsTaken(type, audit.body.str(), game)) {  // the player's copy is wrong: here is the right one
                header.unappliedChanges.push_back("Merge");
                header.player = account.record;
            }
            account.held.erase(account.held.begin());
            header.finAuditSeqs.push_back(next);
        }
        ++next;
    }
    if (account.held.empty()) return;
    for (int64_t seq = next; seq < account.held.begin()->first; ++seq) header.missAuditSeqs.push_back(seq);
    for (const auto& [seq, audit] : account.held) header.holdAuditSeqs.push_back(seq);
}

void GameServer::LetSomebodyAct(const std::string& playerId) {
    Tell(playerId, [](OfflineGame& later) { return GenerateNotification(later, RandomNotificationType()); });
}
void GameServer::Tell(const std::string& playerId, std::function<Shared<SentNotification>(OfflineGame&)> make) {
    std::lock_guard guard(lock);
    OfflineGame game = Game(players.at(playerId));
    TellLater(game, 0, std::move(make));
}

// ---- What it keeps

void GameServer::Load() {
    const auto text = DeviceFiles::Read(folder + "/accounts.json");
    if (!text) return;
    const auto json = nlohmann::json::parse(*text);
    identities = json.at("identities");
    for (const auto& [id, ticket] : json.at("tickets").get<std::map<std::string, std::string>>()) {
        players[id].ticket = ticket;
        players[id].record = MessageReader::Read<PlayerTO>(DeviceFiles::Read(folder + "/" + id).value());
        players[id].memory.Restore(DeviceFiles::Read(folder + "/" + id + ".memory").value_or(""));
        players[id].nowMs = players[id].memory.Of<LastingServerMemory>().lastSeenMs;
        const auto& kept = players[id].memory.Of<LastingServerMemory>().untold;
        for (size_t i = 0; i < kept.size(); ++i) players[id].untold[++players[id].notifications] = kept.At(i);
    }
}

void GameServer::SaveAccounts() const {
    if (folder.empty()) return;
    std::map<std::string, std::string> tickets;
    for (const auto& [id, account] : players) tickets[id] = account.ticket;
    DeviceFiles::Write(folder + "/accounts.json",
                       nlohmann::json{{"identities", identities}, {"tickets", tickets}}.dump());
}
void GameServer::SavePlayer(const std::string& playerId) {
    if (folder.empty()) return;
    Account& account = players.at(playerId);
    DeviceFiles::Write(folder + "/" + playerId + ".memory", account.memory.Store());
    DeviceFiles::Write(folder + "/" + playerId, MessageWriter::ToBytes(*account.record));
}
