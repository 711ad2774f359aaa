#include "tests/net/DebugEndpoints.h"

#include <chrono>
#include <cstdlib>
#include <sstream>

#include "devtools/console/DebugServer.h"
#include "engine/device/Time.h"
#include "model/BoardRecord.h"
#include "model/LandHelper.h"
#include "model/PlayerCurrencyService.h"
#include "offline/BoardItems.h"
#include "offline/Logins.h"
#include "offline/NextResults.h"
#include "offline/SpinAnswers.h"
#include "schema/config.h"
#include "schema/land_progress.h"
#include "schema/land_requests.h"
#include "schema/lands.h"
#include "schema/model_types.h"
#include "schema/quests.h"
#include "schema/tribe.h"

namespace {

using Values = GameServer::Values;

int NumberIn(const Values& values, const char* name) {
    const auto found = values.find(name);
    return found == values.end() ? 0 : std::atoi(found->second.c_str());
}
std::string TextIn(const Values& values, const char* name) {
    const auto found = values.find(name);
    return found == values.end() ? "" : found->second;
}

void MoveTo(OfflineGame& game, int land) {
    const LandTemplate* target = game.config.GetLandById(land);
    if (!target || target->order != land) return;
    const auto brought = LandHelper::BroughtBySkippedLands(*target, game.player, game.config);
    LandHelper::Arrive(game.player, *target, *brought, game.config, game.nowMs);
}

void AddItem(OfflineGame& game, const Values& values) {
    const ItemLevelTemplate* level =
        game.config.GetMergeItemLevel(TextIn(values, "groupId"), NumberIn(values, "level"));
    PlayerGameDataTO& gameData = *game.player.gameData;
    const Position place(NumberIn(values, "x"), NumberIn(values, "y"));
    if (!level || BoardRecord::ItemAt(gameData, place)) return;
    gameData.mergeItems.Add(level->CreateMergeItemTO(place.x, place.y));
    RefillGenerators(gameData, game.config);
}

std::vector<std::string> ListIn(const Values& values, const char* name) {
    std::vector<std::string> parts;
    std::istringstream list(TextIn(values, name));
    for (std::string part; std::getline(list, part, ',');) parts.push_back(part);
    return parts;
}

// "missionRaid" is any quest that leads to a raid, and "missionShield" one that brings a shield.
std::string QuestOfMission(const std::string& mission, const GameConfig& config) {
    const std::map<std::string, GameState> fights = {{"missionAttack", GameState::Attack},
                                                     {"missionDoubleAttack", GameState::DoubleAttackOne},
                                                     {"missionRaid", GameState::Steal}};
    const auto fight = fights.find(mission);
    for (const QuestTemplate& quest : config.quests) {
        const auto bringsShield = [](const protobuf::Str& key) { return key.str().starts_with("shield"); };
        const bool isMeant = fight != fights.end()
                                 ? quest.gameStateAfterClaiming == fight->second
                                 : mission == "missionShield" && std::ranges::any_of(quest.rewardKeys, bringsShield);
        if (isMeant) return quest.questId.str();
    }
    return {};
}

const std::map<std::string, void (*)(OfflineGame&, const Values&)> kEndpoints = {
    {"player/award-currency",
     [](OfflineGame& game, const Values& values) {
         const CurrencyAmount gained(TextIn(values, "currencyId"), NumberIn(values, "amount"));
         const bool isCard = PlayerCurrencyServiceV2::IsCardCurrency(gained, game.config);
         PlayerCurrencyService().TopUpCurrency(PlayerCurrencyServiceV2::BalancesOf(*game.player.coreInfo, isCard),
                                               gained.currencyTemplateId, gained.amount);
     }},
    {"player/MoveToSpecifiedLand",
     [](OfflineGame& game, const Values& values) { MoveTo(game, NumberIn(values, "land")); }},
    {"player/MoveToNextLand",
     [](OfflineGame& game, const Values&) { MoveTo(game, game.player.coreInfo->landProgress->landNumber + 1); }},
    {"player/DestroyAllBuildings",
     [](OfflineGame& game, const Values&) {
         for (LandFeatureProgressTO& built : game.player.coreInfo->landProgress->featureProgress) {
             built.destroyed = built.destroyed || built.levelNumber >= 0;
         }
     }},
    {"player/upgradeLandFeatures",
     [](OfflineGame& game, const Values&) {
         LandProgressTO& progress = *game.player.coreInfo->landProgress;
         const LandTemplate* land = game.config.GetLandById(progress.landNumber);
         for (const LandFeatureTemplate& feature : land->landFeatures) {
             LandFeatureProgressTO& built = progress.GetOrCreateLandFeatureProgress(feature.featureOrder);
             if (!LandHelper::IsLandFeatureFullyUpgraded(built, *land)) ++built.levelNumber;
         }
     }},
    {"player/addItemToBoard", AddItem},
    {"player/removeMergeItem",
     [](OfflineGame& game, const Values& values) {
         BoardRecord::RemoveItemAt(*game.player.gameData, Position(NumberIn(values, "x"), NumberIn(values, "y")));
     }},
    {"player/SetNextSpinResult",
     [](OfflineGame& game, const Values& values) {
         ForceSpinResult(game.memory.Of<SpinState>(), TextIn(values, "resultId"));
     }},
    {"player/SetNextQuestResultList",
     [](OfflineGame& game, const Values& values) {
         auto& next = game.memory.Of<NextResults>().questIds;
         next.clear();
         for (const std::string& mission : ListIn(values, "resultIds")) {
             if (const std::string id = QuestOfMission(mission, game.config); !id.empty()) next.push_back(id);
         }
     }},
    {"player/SetNextMiniGamePositionResultList",
     [](OfflineGame& game, const Values& values) {
         auto& next = game.memory.Of<NextResults>().miniGamePositions;
         next.clear();
         for (const std::string& position : ListIn(values, "resultIds")) next.push_back(std::atoi(position.c_str()));
     }},
    {"player/SkipInitialQuests",
     [](OfflineGame& game, const Values&) {
         const auto& initial = game.config.root->newPlayerConfig->initialQuestIds;
         std::erase_if(game.player.gameData->activeQuests,
                       [&](const protobuf::Str& id) { return std::ranges::find(initial, id) != initial.end(); });
     }},
    {"player/InsertNextGenExtraItemId",
     [](OfflineGame& game, const Values& values) {
         auto& next = game.player.gameData->mergeGeneratesItemIds;
         next.insert(next.begin(), static_cast<size_t>(std::max(NumberIn(values, "amount"), 0)),
                     NumberIn(values, "itemId"));
     }},
    {"player/tribeLevelUp",
     [](OfflineGame& game, const Values&) {
         const PlayerCoreTO& core = *std::as_const(game.player).coreInfo;
         TribeTO* tribe = game.player.tribeInfos.Find(core.playerTribeInfo->tribeId);
         if (tribe) ++tribe->tribeBasicInfo.Ensure().xpLevel;
     }},
    {"player/SkipBeginnerMetaGames",
     [](OfflineGame& game, const Values&) {
         game.player.coreInfo->timeStartMetaGames = game.nowMs - game.config.MetaGameScheduleTotalTime();
     }},
    {"addPlayersToTournaments", [](OfflineGame&, const Values&) {}},  // they come by themselves
};

// The time of this machine, moved by what was asked for.
void ShiftTime(const Values& values) {
    static std::atomic<int64_t> shiftMs = 0;
    const int64_t seconds = ((NumberIn(values, "d") * 24 + NumberIn(values, "h")) * 60 + NumberIn(values, "m")) * 60 +
                            NumberIn(values, "s");
    shiftMs = NumberIn(values, "reset") ? 0 : shiftMs + seconds * 1000;
    Time::SetDeviceClock([] {
        const auto now = std::chrono::system_clock::now().time_since_epoch();
        return std::chrono::duration_cast<std::chrono::milliseconds>(now).count() + shiftMs;
    });
}

std::string Decoded(const std::string& text) {
    std::string decoded;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '%' && i + 2 < text.size()) {
            decoded += static_cast<char>(std::strtol(text.substr(i + 1, 2).c_str(), nullptr, 16));
            i += 2;
        } else {
            decoded += text[i];
        }
    }
    return decoded;
}

// "GET /debug/player/tribeLevelUp?playerId=player1 HTTP/1.1"
std::string EndpointOf(const std::string& request, Values& values) {
    constexpr std::string_view kStart = "GET /debug/";
    if (!request.starts_with(kStart)) return {};
    const std::string address = request.substr(kStart.size(), request.find(' ', kStart.size()) - kStart.size());
    const size_t query = std::min(address.find('?'), address.size());
    for (size_t begin = query + 1; begin < address.size();) {
        const size_t end = std::min(address.find('&', begin), address.size());
        const std::string pair = address.substr(begin, end - begin);
        const size_t equals = std::min(pair.find('='), pair.size());
        values[Decoded(pair.substr(0, equals))] = equals < pair.size() ? Decoded(pair.substr(equals + 1)) : "";
        begin = end + 1;
    }
    return address.substr(0, query);
}

}  // namespace

bool GameServer::Debug(const std::string& endpoint, const Values& values) {
    std::lock_guard guard(lock);
    if (endpoint == "shiftTime") {
        ShiftTime(values);
        return true;
    }
    const auto known = kEndpoints.find(endpoint);
    const auto player = players.find(TextIn(values, "playerId"));
    if (known == kEndpoints.end()) return false;
    if (player == players.end()) return !values.contains("playerId");
    OfflineGame game = Game(player->second);
    known->second(game, values);
    SavePlayer(player->first);
    return true;
}

DebugEndpoints::DebugEndpoints(GameServer& server, int port) : http(false, port) {
    http.OnOthers([&server](const std::string& request, const TestServer::Send& send) {
        Values values;
        const std::string endpoint = EndpointOf(request, values);
        const char* status = server.Debug(endpoint, values) ? "200 OK" : "404 Not Found";
        send(std::string("HTTP/1.1 ") + status + "\r\nContent-Length: 0\r\n\r\n");
    });
}
