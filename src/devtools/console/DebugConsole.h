// The developers' console: anything in the game at a tap. Its entries change the player's record, the screen or the
// server; each group of them has a file of its own here. In a window Tab opens it, and a few letters and Enter
// run an entry; on a phone three fingers that rest on the screen open it. The robot runs an entry by `console PATH`.
//
//     constexpr ConsoleEntry kLandEntries[] = {
//         {"Land/UpgradeLand x10", [](DebugConsole& console) { console.JumpLand(10); }},
//     };
//     void AddLandEntries(DebugConsole& console) { console.Add(kLandEntries); }
//
// Offline, entries change the record that the game plays with. With a server they do the same, so that the screen shows
// it at once, and ask the server's debug endpoints to do it, too.
#pragma once

#include <span>
#include <string>

#include "app/GlobalContext.h"
#include "devtools/console/ConsoleMenu.h"
#include "devtools/console/DebugServer.h"
#include "engine/core/Fresh.h"
#include "schema/forward/board.h"
#include "schema/forward/lands.h"

class CurrencyId;
class DebugConsole;
class MainDialog;
class MergePage;
class MockGameRpcService;

enum class ConsoleNeeds : uint8_t { Player, Nothing, Server };  // a player and a game server

struct ConsoleEntry {
    const char* path;
    void (*run)(DebugConsole& console);
    ConsoleNeeds needs = ConsoleNeeds::Player;
};

class DebugConsole final : public Component {
    UI_COMPONENT(DebugConsole, Component)
public:
    static DebugConsole* Start(GlobalContext& context);  // above all screens; null: its template has mistakes
    static DebugConsole* Find(Object& scene);            // null: this build has none

    void Add(std::span<const ConsoleEntry> entries);
    void Add(const std::string& path, Action action, ConsoleNeeds needs = ConsoleNeeds::Player);
    const ConsoleMenu& Menu() const { return menu; }
    std::string Run(const std::string& path);  // empty: done; else why not

    // ---- For entries
    static constexpr const char *kOnlyOffline = "only offline", *kNoTribe = "the player has no tribe";
    void Refuse(const std::string& why) { refusal = why; }  // it has done nothing; `Run` tells
    GlobalContext& Context() const { return *globalContext; }
    PlayerTO& Player() const { return *globalContext->player; }
    std::string PlayerId() const { return Player().playerId.str(); }
    MockGameRpcService* Offline() const;  // null: there is a server
    bool IsMock() const { return Offline(); }
    MainDialog* Main() const;  // null: it is not open
    MergePage* Board() const;  // null: the same

    // Both ask the server's debug endpoints. Offline nothing is sent. `Tell` adds the player's id.
    void Ask(const std::string& endpoint, const Http::Form& values = {}) const;
    void Tell(const std::string& endpoint, Http::Form values = {}) const;
    void SaveMockPlayer() const;

    void AddCurrency(int64_t amount, const CurrencyId& currency) const;  // below 0: takes, as far as there is any
    void JumpLand(int numberOfLands) const;
    void MoveToLand(const LandTemplate& land) const;
    Shared<MergeItemTO> DebugCreateMergeItemTO(const ItemLevelTemplate& level, bool bubble);  // null: no room
    void DebugAddMergeItem(const ItemLevelTemplate& level, bool bubble);
    void DebugAddInventoryItem(const ItemLevelTemplate& level);
    void DebugAddCrate();
    void RaiseTribeLevel();
    void SetGameUIVisibility(bool visible) const;

private:
    Routine InitAfterLogin();

    Ref<GlobalContext> globalContext;
    Fresh<ConsoleMenu> menu;
    std::string refusal;
};

// In the order in which the menu has them.
void AddPreferenceEntries(DebugConsole& console);
void AddRpcTestEntries(DebugConsole& console);
void AddDebugEntries(DebugConsole& console);
void AddServerEntries(DebugConsole& console);
void AddFlagEntries(DebugConsole& console);
void AddCurrencyEntries(DebugConsole& console);
void AddLandEntries(DebugConsole& console);
void AddTimeAndQuestEntries(DebugConsole& console);
void AddBundleEntries(DebugConsole& console);
void AddLessonEntries(DebugConsole& console);

// Added once somebody has logged in, as they depend on the configuration and on who answers.
void AddBoardEntries(DebugConsole& console);
void AddSpinEntries(DebugConsole& console);
void AddItemEntries(DebugConsole& console);
void AddOthersEntries(DebugConsole& console);  // what other players do, offline
