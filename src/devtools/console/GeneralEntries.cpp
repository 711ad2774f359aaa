// What fits nowhere else: the screen, the record, bundles, flags.
#include <chrono>
#include <ctime>
#include <filesystem>

#include "app/AssetBundles.h"
#include "app/FlagService.h"
#include "app/GameLogger.h"
#include "app/GameRpcService.h"
#include "app/LocalisationRepository.h"
#include "app/PlayerCache.h"
#include "codec/Codec.h"
#include "config/GameConfig.h"
#include "devtools/console/DebugConsole.h"
#include "devtools/testers/SceneTesters.h"
#include "engine/core/Join.h"
#include "engine/device/DeviceFiles.h"
#include "engine/device/ForDevelopers.h"
#include "engine/device/Resources.h"
#include "engine/resources/AssetBundle.h"
#include "engine/template/Templates.h"
#include "net/AuditChange.h"
#include "schema/board.h"
#include "schema/config.h"
#include "schema/control.h"
#include "schema/items.h"
#include "schema/progress_audits.h"
#include "schema/tribe.h"
#include "services/OutsideServices.h"
#include "tutorial/MainTutorialLauncher.h"
#include "tutorial/TriggeredTutorialStage.h"
#include "ui/RootUI.h"

namespace {

// ---- Bundles

std::string LoadedBundles() {
    const std::vector<std::string> tracked = AssetBundleHelper::LoadedBundleIds();
    const std::vector<Ref<AssetBundle>> opened = AssetBundle::Opened();
    std::string report = "-= Loaded Bundles =-\n[Tracked Loaded Bundles (" + std::to_string(tracked.size()) + "): '" +
                         Join(tracked, ",") + "' | Real Total: " + std::to_string(opened.size()) + "]\n";
    for (size_t i = 0; i < opened.size(); ++i) {
        const std::string name = std::filesystem::path(opened[i]->Path()).filename();
        report += "Loaded Bundle #" + std::to_string(i) + ": " + name + ", Contains:'" +
                  Join(opened[i]->Sheets(), " , ") + "'.\n";
    }
    return report;
}

std::string WrittenAt(const std::string& file) {
    const auto age = std::filesystem::file_time_type::clock::now() - std::filesystem::last_write_time(file);
    const std::time_t written = std::time(nullptr) - std::chrono::duration_cast<std::chrono::seconds>(age).count();
    std::tm utc{};
    gmtime_r(&written, &utc);
    char text[32];
    std::strftime(text, sizeof text, "%H:%M %d/%m/%Y", &utc);
    return text;
}

std::string DownloadedBundles(const GameConfig& config) {
    constexpr uintmax_t kMegabyte = 1'000'000;
    std::string report = "-= Downloaded Bundles =-\n";
    for (const AssetBundleInfo& info : config.assetBundleInfos) {
        const std::string id = info.bundleId.str(), path = AssetBundleHelper::GetAssetBundlePath(config, id);
        if (DeviceFiles::Exists(path)) {
            report += "Downloaded Bundle: '" + path + "', V" + std::to_string(info.version) +
                      ". Size: " + std::to_string(std::filesystem::file_size(path) / kMegabyte) +
                      "MB. Write DateTime: " + WrittenAt(path) + "\n";
        } else if (Resources::Read("bundles/" + id + ".txt")) {
            report += "Bundle: '" + id + "' came with the game.\n";
        } else {
            report += "!! MISSING Bundle: '" + id + "'. Expected path: '" + path + "' !!\n";
        }
    }
    return report;
}

// ---- The record

void PretendOutOfSync(DebugConsole& console) {
    GlobalContext& context = console.Context();
    if (!console.IsMock()) {  // a quest that no configuration has: the server must refuse it
        const auto change = std::make_shared<CompleteQuestAuditChange>();
        change->audit.questId = "test-outofsync-force";
        change->audit.itemPositionsUsed.Add(protobuf::Make<Position>(0, 0));
        context.gameRpcService->QueueAuditChange(change);
        return;
    }
    context.onRecordReplaced(true);
    const std::string text = context.localisation->GetFormattedTranslation("OutOfSync_MessageFormat", "[Debug Forced]");
    context.rootUI->Say(text);
}

// The mystery box: the one item that opens a mini game.
void NextMergesBringMysteryBoxes(DebugConsole& console) {
    constexpr int kAmount = 16, kFallback = 70;
    const ItemLevelTemplate* box = console.Context().Config().GetMergeItemLevelById("mysBox-1");
    const int32_t id = box ? int32_t{box->id} : kFallback;
    console.Tell("player/InsertNextGenExtraItemId",
                 {{"itemId", std::to_string(id)}, {"amount", std::to_string(kAmount)}});
    auto& next = console.Player().gameData->mergeGeneratesItemIds;
    next.insert(next.begin(), kAmount, id);
}

// Shows the tester, or removes it when it is there.
template <class Tester>
void Show(DebugConsole& console) {
    Object& layer = console.Context().rootUI->DialogLayer();
    if (const auto* shown = layer.GetInChildren<Tester>()) return shown->object->Destroy();
    Instantiate(*Templates::Find(Tester::kTemplate), &layer);
}

constexpr ConsoleEntry kPreferences[] = {
    // Login ids and developer flags; the device keeps its own id.
    {"ClearPrefs", [](DebugConsole&) { Preferences::DeleteAll(); }, ConsoleNeeds::Nothing},
};
constexpr ConsoleEntry kBundles[] = {
    {"Asset Bundle Info",
     [](DebugConsole& console) {
         GameLogger::Log(LoadedBundles());
         GameLogger::Log(DownloadedBundles(console.Context().Config()));
     },
     ConsoleNeeds::Nothing},
};
constexpr ConsoleEntry kTesters[] = {
    {"Testers/Conversation", Show<CharacterMessageTester>},
    {"Testers/Flight", Show<UIPositionAnimatorTester>},
    {"Testers/Order", Show<SiblingIndexTester>},
    {"Testers/Pets", Show<PetTester>},
};
constexpr ConsoleEntry kDebug[] = {
    {"Debug/Hide UI", [](DebugConsole& console) { console.SetGameUIVisibility(false); }},
    {"Debug/Hide UI and fill gaps", [](DebugConsole& console) { console.SetGameUIVisibility(false); }},
    {"Debug/Restore UI", [](DebugConsole& console) { console.SetGameUIVisibility(true); }},
    {"Debug/Next16MergeGenMysteryBox", NextMergesBringMysteryBoxes, ConsoleNeeds::Server},
    {"Debug/NextMiniGamePosition0To7",
     [](DebugConsole& console) {
         console.Tell("player/SetNextMiniGamePositionResultList", {{"resultIds", "0,1,2,3,4,5,6,7"}});
     },
     ConsoleNeeds::Server},
    {"Debug/ShowPlayerId", [](DebugConsole& console) { GameLogger::Debug(console.PlayerId()); }},
    {"Debug/ShowConfigVersion",
     [](DebugConsole& console) {
         const GameConfig& config = console.Context().Config();
         GameLogger::Debug("config version: " + config.root->version);
         GameLogger::Debug("config hashcode: " + std::to_string(config.GetHashCode()));
     },
     ConsoleNeeds::Nothing},
    {"Debug/SkipBeginnerMetaGames", [](DebugConsole& console) { console.Tell("player/SkipBeginnerMetaGames"); },
     ConsoleNeeds::Server},
    {"Debug/Log Out FB", [](DebugConsole& console) { console.Context().outsideServices->socialNetwork->LogOut(); },
     ConsoleNeeds::Nothing},
    {"Debug/Out of Sync", PretendOutOfSync},
    {"Debug/Clear PlayerTO Cache",
     [](DebugConsole& console) { console.Context().playerCache->ClearPlayerProfileCache(); }},
    {"Debug/Tribe Level Up", [](DebugConsole& console) { console.RaiseTribeLevel(); }},
};

// ---- Flags. They stay on the device.

using Flag = FlagService::Flag;
template <Flag flag, int value>
void Set(DebugConsole& console) {
    console.Context().flagService->SetFlag(flag, value);
}
void SkipTutorial(DebugConsole& console) {
    Set<Flag::SkipTutorial, 1>(console);
    if (console.Context().player) MainTutorialLauncher::CompleteTutorial(console.Context());
}

constexpr ConsoleEntry kFlags[] = {
    {"Flags/SkipIniQuests", [](DebugConsole& console) { console.Tell("player/SkipInitialQuests"); },
     ConsoleNeeds::Server},
    {"Flags/SkipTutorial", SkipTutorial, ConsoleNeeds::Nothing},
    {"Flags/Don't Skip Tutorial", Set<Flag::SkipTutorial, 0>, ConsoleNeeds::Nothing},
    {"Flags/Skip Intro", Set<Flag::SkipIntro, 1>, ConsoleNeeds::Nothing},
    {"Flags/Don't Skip Intro", Set<Flag::SkipIntro, 0>, ConsoleNeeds::Nothing},
    {"Flags/Skip Auto Popups", Set<Flag::SkipAutomaticPopups, 1>, ConsoleNeeds::Nothing},
    {"Flags/Don't Skip Auto Popups", Set<Flag::SkipAutomaticPopups, 0>, ConsoleNeeds::Nothing},
};

}  // namespace

void AddPreferenceEntries(DebugConsole& console) {
    console.Add(kPreferences);
}
void AddDebugEntries(DebugConsole& console) {
    console.Add(kDebug);
}
void AddBundleEntries(DebugConsole& console) {
    console.Add(kBundles);
    console.Add(kTesters);
}
void AddFlagEntries(DebugConsole& console) {
    console.Add(kFlags);
}
// Each lesson begins as soon as nothing else is going on, also for players who have had it or are not there yet.
void AddLessonEntries(DebugConsole& console) {
    for (const std::string& flag : TriggeredTutorialStage::AllFlags(console.Context())) {
        console.Add("Tutorial/" + flag, {&console, [&console, flag] {
                                             if (!console.Main()) return console.Refuse("the main screen is not open");
                                             console.Context().triggeredTutorialLauncher->TeachNow(flag);
                                         }});
    }
}
