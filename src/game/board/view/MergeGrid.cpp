#include "game/board/view/MergeGrid.h"

#include "app/AudioService.h"
#include "app/GameLogger.h"
#include "app/GlobalContext.h"
#include "app/Pools.h"
#include "config/GameConfigConstants.h"
#include "engine/core/Contains.h"
#include "engine/device/System.h"
#include "engine/motion/Particles.h"
#include "engine/ui/Widgets.h"
#include "game/board/view/MergeChestItemView.h"
#include "game/board/view/MergeGridCell.h"
#include "game/board/view/MergeGridColorer.h"
#include "game/board/view/MergeGridLayout.h"
#include "game/board/view/MergeItemBubble.h"
#include "game/board/view/MergeItemGenerator.h"
#include "model/PlayerCurrencyService.h"
#include "schema/board.h"
#include "schema/config.h"
#include "schema/config_types.h"
#include "schema/quests.h"
#include "ui/effects/UIPositionAnimator.h"
#include "ui/main/GameLogicHandler.h"

UI_TEMPLATE(MergeGrid, canvasGroup, cellParent, gridColorer, animatedTextManager, selectedItemIndicator,
            draggedItemParent, cellTemplate, itemTemplate, generatorTemplate, bubbleTemplate, chestTemplate,
            starTemplate, levelMaxParticlesTemplate, itemSelectedAudio, itemDroppedAudio, itemRefusedAudio,
            itemMergedAudio, cellUncoveredAudio, cellUncoverCurrencyAnimationTime, cellUncoverCurrencyAnimStaggering)

MergeItemService& MergeGrid::Items() const {
    return *globalContext->mergeItemService;
}

void MergeGrid::Init(GlobalContext& context) {
    globalContext = &context;
    width = Items().Width(), height = Items().Height();
    context.spritesheetPool->LoadSpritesheet("MergeBoard");  // else it is bare when it first comes into view
    for (const char* sheet : GameConfigConstants::MergeItemSheets) context.spritesheetPool->LoadSpritesheet(sheet);
    cellParent->SetUp(width, height);
    animatedTextManager->Init(context);
    gridColorer->Init(width, height);
    ShowColors();
    for (int i = 0; i < width * height; ++i) {
        cells.push_back(cellTemplate.Instantiate(cellParent->object));
        cells.back()->Init(*this, i % width, i / width);
    }
    stars = ObjectPool<IconPositionAnimator>([this] { return starTemplate.Instantiate(draggedItemParent.get()); });
    LoadGridState();

    MergeItemService& items = Items();
    items.onItemAdded.Add<&MergeGrid::OnItemAdded>(this);
    items.onItemSpawned.Add<&MergeGrid::OnItemSpawned>(this);
    items.onCrateReleased.Add<&MergeGrid::OnCrateReleased>(this);
    items.onItemStored.Add<&MergeGrid::OnItemStored>(this);
    items.onItemTakenBack.Add<&MergeGrid::OnItemTakenBack>(this);
    items.onItemsUncovered.Add<&MergeGrid::OnPlayerLandUpgraded>(this);
    context.gameLogicHandler->onMergeGridColorsChanged.Add<&MergeGrid::ShowColors>(this);
    System::OnScreenChanged().Add<&MergeGrid::PlaceSelectedItemIndicator>(this);
    telling = StartLastingRoutine(TellServerNowAndThen());
}

void MergeGrid::ShowColors() {
    gridColorer->RefreshPlayerGridColors(*globalContext->player->coreInfo, globalContext->Config());
}

// ---- The player's record

void MergeGrid::LoadGridState() {
    isLoading = true;  // waiting times that begin now take their turns afterwards
    const auto items = globalContext->player->gameData->mergeItems;  // a copy: views of empty crates remove them
    for (size_t i = 0; i < items.size(); ++i) {
        if (MergeGridCell* cell = GetCell(*std::as_const(items[i]).position)) AddNewItemToCell(*cell, items.At(i));
    }
    isLoading = false;
    for (const auto& cell : cells) cell->RefreshMergeItem(true);
    StartNewItemCooldownFromQueue(EndOfLastCooldown());
}

void MergeGrid::ReloadBoardState() {
    pendingSellItem = {};
    globalContext->playerCurrencyService->ClearPendingCurrency();
    DeselectSelectedItem();
    MarkMergePartner(nullptr);
    for (const auto& view : std::exchange(views, {})) view->object->Destroy();
    for (const auto& cell : cells) cell->SetItem(nullptr);
    itemsWaitingToStartCooldown.clear();
    cellsUncoveredWhileInactive.clear();
    generatorsAwaitingOutputs.clear();
    generatorsToAskFor.clear();
    gridColorer->RestoreAllToOriginalColor();
    ShowColors();
    LoadGridState();
    onGridReloaded();
    SetInteractable(true);
}

Routine MergeGrid::TellServerNowAndThen() {
    constexpr double kUsualSeconds = 5;
    while (true) {
        const int32_t configured = globalContext->Config().root->clientMoveMergeItemsAuditWaitTimeSecond;
        co_await Wait{configured < 1 ? kUsualSeconds : configured};
        while (!generatorsAwaitingOutputs.empty()) co_await Wait{0.1};
        TellServer();
    }
}
void MergeGrid::TellServer() {
    if (globalContext) Items().SendMoveOrGenerateMergeItemsAudit();
}

// ---- The page around it

void MergeGrid::OnMergePageActive() {
    isVisible = true;
    SetInteractable(true);
    SendStarsToUncoveredCells();
}
void MergeGrid::OnMergePageInactive() {
    isVisible = false;
    SellPendingItem();
    DeselectSelectedItem();
    SetInteractable(false);
}
void MergeGrid::SetInteractable(bool interactable) {
    canvasGroup->SetInteractable(interactable);
    canvasGroup->catchesTouches = interactable;
    if (!interactable) object->LoseTouches();
}

// ---- Cells and items

MergeGridCell* MergeGrid::GetCell(const Position& position) const {
    if (position.x < 0 || position.y < 0 || position.x >= width || position.y >= height) {
        GameLogger::Error(GameLogger::GeneralError, "Cannot get cell as location is outside of the grid size");
        return nullptr;
    }
    return cells[position.x + position.y * width].get();
}
std::vector<MergeGridCell*> MergeGrid::GetAdjacentCells(const Position& position, bool includeDiagonals) const {
    constexpr int kSides[][2] = {{-1, 0}, {1, 0}, {0, 1}, {0, -1}, {1, 1}, {1, -1}, {-1, 1}, {-1, -1}};
    std::vector<MergeGridCell*> adjacent;
    for (size_t i = 0; i < (includeDiagonals ? 8 : 4); ++i) {
        const Position side(position.x + kSides[i][0], position.y + kSides[i][1]);
        if (Items().IsPositionWithinBounds(side)) adjacent.push_back(GetCell(side));
    }
    return adjacent;
}
MergeGrid::View* MergeGrid::GetView(const Item& item) const {
    const auto shows = [&item](const Ref<View>& view) { return view->mergeItemTO() == item; };
    const auto found = std::find_if(views.begin(), views.end(), shows);
    return found == views.end() ? nullptr : found->get();
}
bool MergeGrid::isAnyItemBeingDragged() const {
    return std::any_of(views.begin(), views.end(), [](const Ref<View>& view) { return view->IsBeingDragged(); });
}

bool MergeGrid::IsWantedByQuest(const MergeItemTO& item) const {
    if (item.mergeItemStatus != MergeItemStatus::Open || item.bubbleStartTime != 0) return false;
    const std::string itemId = item.groupIdAndLevel();
    for (const protobuf::Str& questId : globalContext->Player().gameData->activeQuests) {
        const QuestTemplate* quest = globalContext->Config().GetQuestById(questId);
        if (!quest) continue;
        const auto& wanted = quest->itemLevelsRequired;
        if (Contains(wanted, itemId)) return true;
    }
    return false;
}
void MergeGrid::RefreshQuestIndicators() {
    for (const auto& cell : cells) cell->RefreshQuestIndicator();
}
void MergeGrid::ShowMessage(AnimatedTextType type, const Object& above) const {
    if (type != AnimatedTextType::ItemLevelledUp) AudioService::Instance().PlaySoundEffect(itemRefusedAudio);
    animatedTextManager->ShowAnimatedText(type, above.WorldRect().Center());
}

// ---- Views that come and go

const Object* MergeGrid::PrototypeFor(const MergeItemTO& item) const {
    const ItemLevelTemplate* level = Items().LevelOf(item);
    if (!level) return nullptr;  // the cell shows its cover, and below that there is nothing
    if (level->itemType == ItemType::Generator || (level->itemType == ItemType::Standard && item.generatorInfo)) {
        return generatorTemplate.Prototype();
    }
    if (level->itemType == ItemType::GainChest) return chestTemplate.Prototype();
    return item.bubbleStartTime != 0 && !level->bubbleId.empty() ? bubbleTemplate.Prototype()
                                                                 : itemTemplate.Prototype();
}

MergeGrid::View* MergeGrid::AddNewItemToCell(MergeGridCell& cell, const Item& item) {
    if (const View* there = cell.mergeItemView()) {
        const std::string complaint = "Failed to add item (" + item->ToString() + ") to cell (" +
                                      cell.position().ToString() + ") as it was not empty. Cell already contains: (" +
                                      there->mergeItemTO()->ToString() + ")";
        GameLogger::Error(GameLogger::GeneralError, complaint);
        globalContext->LogOnLoggly("DuplicateItemError", complaint);
        return nullptr;
    }
    const Object* prototype = PrototypeFor(*item);
    if (!prototype) return nullptr;
    if (item->generatorInfo && item->mergeItemStatus == MergeItemStatus::Open && Items().IsUsedUp(*item)) {
        Items().DestroyGenerator(item);
        return nullptr;
    }
    View* view = Instantiate<View>(*prototype, &cell.ItemViewParent());
    view->Init(*this, item);
    cell.SetItem(view);
    views.push_back(view);
    view->PutIntoCell(cell);
    if (Items().LevelOf(*item)->autoBeginCooldown || item->useCooldownStartTime != 0) CheckToSetUpCooldown(*view);
    onNewMergeItem(*view);
    ShowSpecialParticles(*view);
    return view;
}

void MergeGrid::ShowSpecialParticles(const View& view) const {
    const ItemLevelTemplate* level = Items().LevelOf(*view.mergeItemTO());
    if (level && level->showSpecialParticles) levelMaxParticlesTemplate.Instantiate(view.object);
}

// Out of its cell and out of sight, whatever it was doing.
void MergeGrid::TakeAway(View& view) {
    if (selected.get() == &view) DeselectSelectedItem();
    std::erase(views, Ref<View>(&view));
    for (const auto& cell : cells) {
        if (cell->mergeItemView() != &view) continue;
        cell->SetItem(nullptr);
        cell->RefreshMergeItem();
    }
    view.object->Destroy();
}
void MergeGrid::DestroyItem(View& view) {
    TakeAway(view);
    onItemDestroyed(view);
    StartNewItemCooldownFromQueue();  // the other items may have waited for its cooldown
}

MergeGrid::View* MergeGrid::ReplaceView(View& old, const Item& item) {
    DestroyItem(old);
    return AddNewItemToCell(*GetCell(*item->position), item);
}

// ---- What MergeItemService does by itself

void MergeGrid::OnItemAdded(const Item& item) {
    MergeGridCell* cell = Items().IsPositionWithinBounds(*item->position) ? GetCell(*item->position) : nullptr;
    if (!cell) return;
    if (!cell->mergeItemView()) AddNewItemToCell(*cell, item);
    cell->RefreshMergeItem();
}
void MergeGrid::OnItemSpawned(const Item& source, const Item& item) {
    View* view = GetView(item);
    if (view) view->Spawn(GetCell(*source->position)->object->WorldRect().Center(), *GetCell(*item->position));
}
void MergeGrid::OnCrateReleased(const Item& crate) {
    if (View* view = GetView(crate)) onNewCrateAddedToGrid(*view);
}
void MergeGrid::OnItemStored(const Item& item) {
    View* view = GetView(item);
    if (!view) return;
    AudioService::Instance().PlaySoundEffect(itemSelectedAudio);
    TakeAway(*view);
    onItemMovedToInventory(*view);
}
void MergeGrid::OnItemTakenBack() {
    AudioService::Instance().PlaySoundEffect(itemSelectedAudio);
}
