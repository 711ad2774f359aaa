// Which server's debug endpoints are asked, and what only a server can do: move the time, choose the next quests.
#include "app/EnvBuildConfig.h"
#include "config/GameConfig.h"
#include "devtools/console/DebugConsole.h"
#include "game/board/MergePage.h"
#include "game/quests/QuestManager.h"
#include "schema/quests.h"

namespace {

template <std::string DebugServers::*server>
void Use(DebugConsole& console) {
    DebugServer::Choose(console.Context().buildConfig->debugServers.*server);
}

struct Shift {
    int days = 0, hours = 0, minutes = 0, seconds = 0;
    bool reset = false;
};
template <Shift shift>
void MoveTime(DebugConsole& console) {
    console.Ask("shiftTime", {{"d", std::to_string(shift.days)},
                              {"h", std::to_string(shift.hours)},
                              {"m", std::to_string(shift.minutes)},
                              {"s", std::to_string(shift.seconds)},
                              {"reset", std::to_string(shift.reset)}});
}

// Chooses the next quests, by the server's names for them.
void NextQuests(DebugConsole& console, const char* names) {
    console.Tell("player/SetNextQuestResultList", {{"resultIds", names}});
}

void OfferAllQuests(DebugConsole& console) {
    if (!console.IsMock()) return console.Refuse(DebugConsole::kOnlyOffline);
    auto& offered = console.Player().gameData->activeQuests;
    offered.clear();
    for (const QuestTemplate& quest : console.Context().Config().quests) offered.push_back(quest.questId);
    if (const MergePage* board = console.Board()) board->GetQuestManager().ReloadState();
}

constexpr ConsoleEntry kAddresses[] = {
    {"Server/EnableLocal", Use<&DebugServers::local>, ConsoleNeeds::Nothing},
    {"Server/DisableLocal", Use<&DebugServers::development>, ConsoleNeeds::Nothing},
    {"Server/EnableStage", Use<&DebugServers::stage>, ConsoleNeeds::Nothing},
    {"Server/DisableStage", Use<&DebugServers::development>, ConsoleNeeds::Nothing},
};
constexpr ConsoleEntry kOfServer[] = {
    {"Time/+23h59m", MoveTime<Shift{.hours = 23, .minutes = 59}>, ConsoleNeeds::Server},
    {"Time/+1d", MoveTime<Shift{.days = 1}>, ConsoleNeeds::Server},
    {"Time/+1h", MoveTime<Shift{.hours = 1}>, ConsoleNeeds::Server},
    {"Time/+1m", MoveTime<Shift{.minutes = 1}>, ConsoleNeeds::Server},
    {"Time/+1s", MoveTime<Shift{.seconds = 1}>, ConsoleNeeds::Server},
    {"Time/+10s", MoveTime<Shift{.seconds = 10}>, ConsoleNeeds::Server},
    {"Time/+30s", MoveTime<Shift{.seconds = 30}>, ConsoleNeeds::Server},
    {"Time/reset", MoveTime<Shift{.reset = true}>, ConsoleNeeds::Server},
    {"Quest/attack", [](DebugConsole& console) { NextQuests(console, "missionAttack"); }, ConsoleNeeds::Server},
    {"Quest/raid", [](DebugConsole& console) { NextQuests(console, "missionRaid"); }, ConsoleNeeds::Server},
    {"Quest/shield", [](DebugConsole& console) { NextQuests(console, "missionShield"); }, ConsoleNeeds::Server},
    {"Quest/2attack+2raid",
     [](DebugConsole& console) { NextQuests(console, "missionAttack,missionRaid,missionAttack,missionRaid"); },
     ConsoleNeeds::Server},
    {"Quest/8-Raid",
     [](DebugConsole& console) {
         NextQuests(console,
                    "missionRaid,missionRaid,missionRaid,missionRaid,missionRaid,missionRaid,missionRaid,missionRaid");
     },
     ConsoleNeeds::Server},
    {"Quest/2-DoubleAttack",
     [](DebugConsole& console) { NextQuests(console, "missionDoubleAttack,missionDoubleAttack"); },
     ConsoleNeeds::Server},
    {"Quest/Add All", OfferAllQuests},
};

}  // namespace

void AddServerEntries(DebugConsole& console) {
    console.Add(kAddresses);
}
void AddTimeAndQuestEntries(DebugConsole& console) {
    console.Add(kOfServer);
}
