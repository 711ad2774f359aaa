#include "devtools/console/DebugConsole.h"

#include "app/EnvBuildConfig.h"
#include "app/LocalPlayerDataStore.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "engine/device/Log.h"
#include "engine/device/Random.h"
#include "engine/template/Templates.h"
#include "game/board/MergePage.h"
#include "game/board/MetaGameManager.h"
#include "game/board/items/MergeItemService.h"
#include "game/lands/LandViewPage.h"
#include "game/lands/NextLandActions.h"
#include "model/LandHelper.h"
#include "model/PlayerCurrencyService.h"
#include "schema/board.h"
#include "schema/config.h"
#include "schema/land_progress.h"
#include "schema/land_requests.h"
#include "schema/lands.h"
#include "schema/model_types.h"
#include "schema/tribe.h"
#include "start/MockGameRpcService.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/MainMenu.h"
#include "ui/main/NavigationBar.h"

UI_TEMPLATE(DebugConsole)

DebugConsole* DebugConsole::Start(GlobalContext& context) {
    const Object* prefab = Templates::Find("UI/DevelopersConsole");
    auto* console = prefab ? Instantiate<DebugConsole>(*prefab, context.object->Parent()) : nullptr;
    if (!console) return nullptr;
    console->globalContext = &context;
    const EnvBuildConfig& build = *context.buildConfig;
    if (build.hasChosenServer) {
        DebugServer::Choose(build.netConfig.host, DebugServer::PortBeside(build.netConfig.port));
    } else {
        DebugServer::Choose(build.debugServers.development);
    }
    for (const auto add :
         {AddPreferenceEntries, AddRpcTestEntries, AddDebugEntries, AddServerEntries, AddFlagEntries,
          AddCurrencyEntries, AddLandEntries, AddTimeAndQuestEntries, AddBundleEntries, AddLessonEntries}) {
        add(*console);
    }
    console->StartLastingRoutine(console->InitAfterLogin());
    return console;
}
DebugConsole* DebugConsole::Find(Object& scene) {
    return scene.GetInChildren<DebugConsole>(true);
}

// A later login may be another way: offline there are more entries.
Routine DebugConsole::InitAfterLogin() {
    std::optional<bool> wasMock;
    while (true) {
        const bool isInGame = globalContext->player && Main();
        if (isInGame && wasMock != IsMock()) {
            wasMock = IsMock();
            AddBoardEntries(*this);
            AddSpinEntries(*this);
            AddItemEntries(*this);
            AddOthersEntries(*this);
        }
        co_await Wait{1};
    }
}

// ---- The menu

void DebugConsole::Add(std::span<const ConsoleEntry> entries) {
    for (const ConsoleEntry& entry : entries) {
        Add(entry.path, {this, [this, run = entry.run] { run(*this); }}, entry.needs);
    }
}
void DebugConsole::Add(const std::string& path, Action action, ConsoleNeeds needs) {
    menu.Add(path, {this, [this, action = std::move(action), needs] {
                        if (needs != ConsoleNeeds::Nothing && !globalContext->player) return Refuse("log in first");
                        if (needs == ConsoleNeeds::Server && IsMock()) return Refuse("only a game server can do this");
                        action();
                    }});
}
std::string DebugConsole::Run(const std::string& path) {
    const ConsoleMenu::Node* entry = menu.Find(path);
    if (!entry || entry->IsFolder()) return "the console has no entry '" + path + "'";
    const Action action = entry->action;  // it may replace itself
    refusal.clear();
    action();
    return refusal;
}

// ---- Who is there

MockGameRpcService* DebugConsole::Offline() const {
    return dynamic_cast<MockGameRpcService*>(globalContext->gameRpcService.get());
}
MainDialog* DebugConsole::Main() const {
    return globalContext->rootUI ? globalContext->rootUI->GetMainDialog() : nullptr;
}
MergePage* DebugConsole::Board() const {
    const MainDialog* main = Main();
    return main ? main->GetPage<MergePage>() : nullptr;
}

void DebugConsole::Ask(const std::string& endpoint, const Http::Form& values) const {
    if (!IsMock()) globalContext->coroutineRepository->StartRoutine(DebugServer::Send(endpoint, values));
}
void DebugConsole::Tell(const std::string& endpoint, Http::Form values) const {
    values.insert(values.begin(), {"playerId", PlayerId()});
    Ask(endpoint, values);
}
void DebugConsole::SaveMockPlayer() const {
    if (MockGameRpcService* server = Offline()) server->SaveSoon();
}

// ---- Currencies and lands

void DebugConsole::AddCurrency(int64_t amount, const CurrencyId& currency) const {
    const PlayerCurrencyService& service = *globalContext->playerCurrencyService;
    PlayerCoreTO& core = *Player().coreInfo;
    const CurrencyAmount change(std::string(std::string_view(currency)), amount);
    const bool isCard = PlayerCurrencyServiceV2::IsCardCurrency(change, globalContext->Config());
    Balances& balances = PlayerCurrencyServiceV2::BalancesOf(core, isCard);
    amount = std::max(amount, -service.GetTotalAvailableCurrencyAmount(balances, currency));
    service.TopUpCurrency(balances, currency, amount);
    SaveMockPlayer();
    Tell("player/award-currency",
         {{"currencyId", std::string(std::string_view(currency))}, {"amount", std::to_string(amount)}});
}

void DebugConsole::MoveToLand(const LandTemplate& land) const {
    const auto brought = LandHelper::BroughtBySkippedLands(land, Player(), globalContext->Config());
    NextLandActions::SkipToLand(*globalContext, land, *brought);
    SaveMockPlayer();
    globalContext->localPlayerDataStore->AddNewPets({brought->gainedPets.begin(), brought->gainedPets.end()});
    globalContext->onRecordReplaced(true);
    const MainDialog* main = Main();
    auto* page = main ? main->GetPage<LandViewPage>() : nullptr;
    if (page) page->StartLastingRoutine(page->ShowWhatItBrings(brought));
}

void DebugConsole::JumpLand(int numberOfLands) const {
    const GameConfig& config = globalContext->Config();
    const int32_t last = static_cast<int32_t>(config.lands.size());
    const int32_t target = std::min(Player().coreInfo->landProgress->landNumber + numberOfLands, last);
    if (const LandTemplate* land = config.GetLandById(target)) MoveToLand(*land);
    Ask("player/MoveToSpecifiedLand", {{"land", std::to_string(target)}, {"playerId", PlayerId()}});
}

// ---- Items

Shared<MergeItemTO> DebugConsole::DebugCreateMergeItemTO(const ItemLevelTemplate& level, bool bubble) {
    const MergeItemService& board = *globalContext->mergeItemService;
    const MergeItemService::Cell cell = board.GetFirstEmptyPosition();
    if (!cell) {
        Log::Write(Log::Info, "Unable to create debug Merge Item. No free slots found.");
        Refuse("the board is full");
        return {};
    }
    Tell("player/addItemToBoard", {{"x", std::to_string(cell->x)},
                                   {"y", std::to_string(cell->y)},
                                   {"groupId", std::string(level.GetID())},
                                   {"level", std::to_string(level.GetLevel())}});
    Shared<MergeItemTO> item = level.CreateMergeItemTO(cell->x, cell->y);
    if (bubble) {
        item->mergeItemSource = MergeItemSource::Bubble;
        item->bubbleStartTime = globalContext->serverTime->NowMs();
    }
    board.InitNewGeneratorInfo(*item);
    return item;
}
void DebugConsole::DebugAddMergeItem(const ItemLevelTemplate& level, bool bubble) {
    if (const Shared<MergeItemTO> item = DebugCreateMergeItemTO(level, bubble)) {
        globalContext->mergeItemService->AddMergeItem(item);
        SaveMockPlayer();
    }
}
void DebugConsole::DebugAddInventoryItem(const ItemLevelTemplate& level) {
    if (globalContext->mergeItemService->InventoryFull()) return Refuse("the backpack is full");
    const Shared<MergeItemTO> item = DebugCreateMergeItemTO(level, false);
    if (item && globalContext->mergeItemService->AddItemToInventory(item)) SaveMockPlayer();
}
void DebugConsole::DebugAddCrate() {
    constexpr int kMostItems = 4;
    const GameConfig& config = globalContext->Config();
    const ItemLevelTemplate* level = config.GetMergeItemLevelById("crate-1");
    Shared<MergeItemTO> crate = level ? DebugCreateMergeItemTO(*level, false) : Shared<MergeItemTO>();
    if (!crate) return;
    auto& content = crate->generatorInfo.Ensure().generatorOutputs;
    content.clear();  // of the coin that an empty one would have
    std::vector<std::string> all;
    for (const ItemLevelTemplate& item : config.itemLevels) all.emplace_back(item.groupIdAndLevel);
    for (int left = Random::Between(1, kMostItems); left > 0; --left) {
        const std::string& id = all[static_cast<size_t>(Random::Below(static_cast<int>(all.size())))];
        content.Add().groupIdAndLevelList.push_back(id);
    }
    globalContext->mergeItemService->AddMergeItem(crate);
    SaveMockPlayer();
}

void DebugConsole::RaiseTribeLevel() {
    const auto& membership = std::as_const(Player()).coreInfo->playerTribeInfo;
    TribeTO* tribe = membership ? Player().tribeInfos.Find(membership->tribeId) : nullptr;
    if (!tribe) return Refuse(kNoTribe);
    Tell("player/tribeLevelUp");
    ++tribe->tribeBasicInfo.Ensure().xpLevel;
}

// ---- The screen

void DebugConsole::SetGameUIVisibility(bool visible) const {
    MainDialog* main = Main();
    if (!main) return;
    main->SetCurrencyVisibility(visible);
    main->mainMenu().SetMenuButtonVisible(visible);
    main->metaGameManager().object->SetActive(visible);
    main->navigationBar().object->SetScale(visible ? 1 : 0);  // switched off it would forget which page is selected
}
