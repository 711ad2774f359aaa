// What depends on the configuration: results of the slot machine, items, quests.
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "devtools/console/DebugConsole.h"
#include "game/board/MergePage.h"
#include "game/board/view/MergeGrid.h"
#include "game/board/view/MergeGridItemViewBase.h"
#include "game/quests/QuestManager.h"
#include "game/quests/QuestView.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "schema/board.h"
#include "schema/config.h"
#include "schema/slot.h"
#include "start/MockGameRpcService.h"

// ---- Spins

// Names a result by the fight or the currency that it brings. Of several with one name the last one stays.
static std::string NameOf(const GlobalContext& context, const ResultWeighting& result) {
    if (result.newPlayerGameState != GameState::Base) {
        return context.localisation->GetGameStateName(result.newPlayerGameState);
    }
    if (!result.reward) return result.id.str();
    CurrencyList reward;
    reward.Add(result.reward->Clone());
    const bool isOfEvent = MetaGameService::IsCurrencyMetaGameCurrency(reward, context.Config());
    return isOfEvent ? result.id.str() : context.localisation->GetCurrencyName(result.reward->currencyTemplateId.str());
}

void AddSpinEntries(DebugConsole& console) {
    const GlobalContext& context = console.Context();
    const auto add = [&](const ResultWeighting& result) {
        const std::string id = result.id.str();
        console.Add("Force Spin/" + NameOf(context, result),
                    {&console, [&console, id] {
                         MockGameRpcService* offline = console.Offline();
                         if (offline) offline->QueueMockSpinResult(id);
                         console.Tell("player/SetNextSpinResult", {{"resultId", id}});
                     }});
    };
    for (const ResultWeighting& result : context.Config().slotWeightings) add(result);
    const MetaGameTemplate* event =
        MetaGameService::GetMetaGameToAddToSlot(console.Player(), context.Config(), context.serverTime->NowMs());
    if (!event) return;
    for (const ResultWeighting& result : event->resultWeightings) add(result);
}

// ---- Items

static void RemoveSelectedItem(DebugConsole& console) {
    const MergePage* page = console.Board();
    MergeGridItemViewBase* selected = page ? page->GetMergeGrid().selectedMergeItem() : nullptr;
    if (!selected) return console.Refuse("no item is selected");
    const Shared<MergeItemTO> item = selected->mergeItemTO();
    console.Tell("player/removeMergeItem",
                 {{"x", std::to_string(item->position->x)}, {"y", std::to_string(item->position->y)}});
    console.Context().mergeItemService->RemoveMergeItem(item);
    page->GetMergeGrid().DestroyItem(*selected);
}

static void GiveItemsOfQuest(DebugConsole& console, int place) {
    const MergePage* page = console.Board();
    const QuestView* view = page ? page->GetQuestManager().GetQuestViewAt(place) : nullptr;
    if (!view) return console.Refuse("there is no such quest");
    const GameConfig& config = console.Context().Config();
    for (const protobuf::Str& id : view->Quest().itemLevelsRequired) {
        if (const ItemLevelTemplate* level = config.GetMergeItemLevelById(id)) console.DebugAddMergeItem(*level, false);
    }
}

void AddBoardEntries(DebugConsole& console) {
    console.Add("Remove Selected Item", {&console, [&console] { RemoveSelectedItem(console); }});
    if (console.IsMock()) console.Add("Add Crate", {&console, [&console] { console.DebugAddCrate(); }});
}

void AddItemEntries(DebugConsole& console) {
    const GameConfig& config = console.Context().Config();
    constexpr int kMostQuests = 20;  // whatever a configuration may say
    const int quests = std::min(int{config.root->mergeBoardConfig->expectedNumberOfQuests}, kMostQuests);
    for (int number = 1; number <= quests; ++number) {
        console.Add("Quest/Give #" + std::to_string(number) + " Items",
                    {&console, [&console, number] { GiveItemsOfQuest(console, number - 1); }});
    }
    const auto add = [&](const std::string& path, const std::string& id,
                         void (*put)(DebugConsole&, const ItemLevelTemplate&)) {
        console.Add(path, {&console, [&console, id, put] {  // a later configuration may lack it
                               const auto* level = console.Context().Config().GetMergeItemLevelById(id);
                               if (level) put(console, *level);
                           }});
    };
    for (const ItemLevelTemplate& level : config.itemLevels) {
        const std::string id = level.groupIdAndLevel.str();
        const size_t hyphen = id.find('-');
        if (hyphen == id.npos) continue;
        const std::string place = "/" + id.substr(0, hyphen) + "/L" + id.substr(hyphen + 1);
        add("Add Merge Item" + place, id,
            [](DebugConsole& to, const ItemLevelTemplate& item) { to.DebugAddMergeItem(item, false); });
        if (!level.bubbleId.empty()) {
            add("Add Bubble Item" + place, id,
                [](DebugConsole& to, const ItemLevelTemplate& item) { to.DebugAddMergeItem(item, true); });
        }
        add("Add Item To Backpack(Mock only)" + place, id,
            [](DebugConsole& to, const ItemLevelTemplate& item) { to.DebugAddInventoryItem(item); });
    }
    if (!console.IsMock()) {
        console.Add("MetaGame/Add Player to Tournament", {&console, [&console] {
                                                              console.Ask("addPlayersToTournaments", {{"reset", "0"}});
                                                          }});
    }
}
