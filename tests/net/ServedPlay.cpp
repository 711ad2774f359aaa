#include "tests/net/ServedPlay.h"

#include <fnmatch.h>

#include <nlohmann/json.hpp>

#include "schema/tribe.h"

namespace {

using Json = nlohmann::ordered_json;

// ---- Comparing

// Fields that only one side keeps, or that the two keep at different moments.
constexpr struct {
    std::string_view path, reason;  // with "*" for any entry of a list
} kOneSided[] = {
    {"/coreInfo/auditSeq", "the client counts for itself"},
    {"/gameData/mergeGainAdsCurrencySuccesses*", "drawn ahead: what is left is told when more is asked for"},
    {"/gameData/mergeGeneratesItemIds*", "likewise"},
    {"/gameData/countryCode", "a guess of the device's, until somebody has found out"},
    {"/gameData/bundles/*/lastShowUpTime", "each device remembers when it has shown an offer"},
    {"/gameData/bundles/*/availableUntilTime", "and until when it holds"},
    {"/gameData/lastSpinAmount", "a bet that is chosen is told with the next turn"},
    {"/social/recentEvents/*/time", "each notes when it has heard of it, which may be a night later on a silent line"},
    {"/social/tournamentInfo/*/endTime",
     "the next run's comes with its board, while prizes of the last one still wait"},
    {"/social/tournamentInfo/*/rewarded", "the server notes for itself whom it has paid"},
    // Others go on playing, and the game has them as they were when it heard of them last.
    {"/tribeInfos/*/tribeMembers/*/playerInfo/lastActiveTime", "they come and go"},
    {"/tribeInfos/*/leaderPlayerInfo/lastActiveTime", "likewise"},
    {"/tribeInfos/*/tribeMembers/*/xp*", "they gain"},
    {"/tribeInfos/*/tribeBasicInfo/xp*", "for all"},
    {"/social/tournamentInfo/*Tribe*", "where their tribe stands the server notes for itself"},
};

bool IsLeftOut(const std::string& path) {
    return std::ranges::any_of(kOneSided,
                               [&](const auto& one) { return fnmatch(one.path.data(), path.c_str(), 0) == 0; });
}
bool IsMoment(const Json& value) {
    constexpr int64_t kLongAgoMs = 1'700'000'000'000;
    return value.is_number() && value.get<int64_t>() > kLongAgoMs;
}
// Game and server each note the moment at which they hear of what others have sent, so their moments differ a little.
bool IsSameMoment(const Json& a, const Json& b) {
    constexpr int64_t kLaterMs = 60'000;
    return IsMoment(a) && IsMoment(b) && std::abs(a.get<int64_t>() - b.get<int64_t>()) < kLaterMs;
}
// An entry with nothing but its own name counts as one that is missing.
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
Json ByName(const Json& list) {
    Json named = Json::object();
    for (const Json& entry : list) {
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

}  // namespace

// Leaves out what only one side keeps: the client the tribes that it was offered last, and an empty counter for a
// request that was refused; the server those whom the player has invited into the tribe, until they come.
Json ToCompare(const PlayerTO& player) {
    Shared<PlayerTO> record = player.Clone();
    auto& asked = record->coreInfo->playerTribeInfo.Ensure().metaTribeHelpProgresses;
    const auto counters = asked;
    for (const MetaTribeHelpProgress& counter : counters) {
        if (counter.amountMetaRequestToday == 0) asked.Erase(counter.metaGameId);
    }
    const auto& membership = std::as_const(record->coreInfo)->playerTribeInfo;
    Shared<TribeTO> own = membership ? record->tribeInfos.Get(membership->tribeId) : Shared<TribeTO>();
    record->tribeInfos.Clear();
    if (own) {
        const auto applications = own->tribeApplications;
        for (const TribeMemberTO& one : applications) {
            if (one.accepted && one.applyTime == 0) own->tribeApplications.Erase(one.playerId);
        }
        record->tribeInfos.Put(own->tribeId, own);
    }
    return Json::parse(protobuf::ToJson(*record));
}

std::string Differences(const PlayerTO& client, const PlayerTO& server) {
    std::string differences;
    Compare(ToCompare(client), ToCompare(server), "", differences);
    return differences;
}
