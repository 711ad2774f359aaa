// The merge board on the screen: a cell view for each cell, an item view for each item. It turns taps and drags into
// calls of MergeItemService and shows what came of them; it decides nothing itself. What happens there by itself it
// hears from that service's events.
//
//     mergeGrid->Init(context);
//     mergeGrid->onNewMergeItem.Add<&QuestManager::OnNewItem>(this);
//
// A view that leaves the board stays in memory until the end of the frame, so listeners may still read it.
#pragma once

#include <deque>

#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"
#include "game/board/items/MergeItemService.h"
#include "game/board/view/AnimatedTextManager.h"
#include "ui/currency/HeldBack.h"
#include "ui/widgets/lists/ObjectPool.h"

class IconPositionAnimator;
class MergeChestItemView;
class MergeGridCell;
class MergeGridColorer;
class MergeGridItemViewBase;
class MergeGridLayout;
class MergeItemBubble;
class MergeItemGenerator;
class MergeItemView;

class MergeGrid final : public Component {
    UI_COMPONENT(MergeGrid, Component)
public:
    using View = MergeGridItemViewBase;
    using Views = std::vector<Ref<View>>;
    using Item = Shared<MergeItemTO>;

    Event<View&> onNewMergeItem;  // also one whose sale was taken back
    Event<View&> onItemLevelUp, onNewCrateAddedToGrid;
    Event<View&> onItemDestroyed, onItemMergedAway, onItemMovedToInventory;
    Event<View&> onItemStatusChanged;
    Event<View&> onItemBeginMove, onMergeItemMoved;  // whatever came of the drag; the view may be gone
    Event<View&> onItemDoubleClicked;                // before it is used: a quest may want it
    Event<View*> onSelectedMergeItemChanged;         // null: none is selected now
    Event<View&, CurrencyType> onItemGainedCurrency;
    Event<> onOutOfEnergy, onGridReloaded;

    void Init(GlobalContext& context);
    void ReloadBoardState();  // after the player's record was replaced
    void OnMergePageActive();
    void OnMergePageInactive();
    void SetInteractable(bool interactable);
    void SetCrateAnimationInProgress(bool inProgress);  // on another screen: stars for freed cells wait for its end

    GlobalContext& Context() const { return *globalContext; }
    MergeItemService& Items() const;
    MergeGridColorer& GridColorer() const { return *gridColorer; }

    // ---- Cells and items
    MergeGridCell* GetCell(const Position& position) const;  // null: outside
    bool IsAnyCellBeingUncovered() const;
    std::vector<MergeGridCell*> GetAdjacentCells(const Position& position, bool includeDiagonals) const;
    View* GetView(const Item& item) const;  // null: it is not shown
    const Views& allMergeItemViews() const { return views; }
    void DestroyItem(View& view);  // MergeItemService has no such item any more
    void RefreshQuestIndicators();

    bool isAnyItemBeingDragged() const;
    bool noPossibleMoves() const { return !pendingSellItem && !Items().AnyPossibleMoves(); }

    // ---- Selection and sale: src/game/board/view/MergeGridSelection.cpp
    void SelectMergeItem(const Item& item);
    void DeselectSelectedItem();
    View* selectedMergeItem() const { return selected ? selected.get() : nullptr; }
    bool AddPendingSellForSelectedMergeItem();  // until the player touches the board again it can be taken back
    void SellPendingItem();
    void UndoPendingSell();
    bool hasPendingSellItem() const { return bool(pendingSellItem); }

    // ---- What is done with items: src/game/board/view/MergeGridActions.cpp
    PayResult TryRemoveCooldownOrBubble(View& view);  // for a price
    void CheckToSetUpCooldown(View& view);

    // ---- Told by the views
    bool IsSeen() const;  // its page is shown, and nothing lies above it
    Object& DraggedItemParent() const { return *draggedItemParent; }
    bool IsWantedByQuest(const MergeItemTO& item) const;
    void ShowMessage(AnimatedTextType type, const Object& above) const;
    void OnItemClicked(View& view);
    void OnItemDoubleClicked(View& view);
    void OnItemLifted(View& view);
    void OnItemDragged(View& view);
    void OnItemReleased(View& view);
    void OnBubblePopped(View& bubble);
    void RequestGeneratorCache(MergeItemGenerator& generator);
    bool IsAwaitingOutputs(const Item& generator) const;

protected:
    void OnApplicationPause(bool) override { TellServer(); }
    void OnApplicationFocus(bool) override { TellServer(); }
    void OnApplicationQuit() override { TellServer(); }

private:
    // ---- Its parts
    Ref<Group> canvasGroup;
    Ref<MergeGridLayout> cellParent;
    Ref<MergeGridColorer> gridColorer;
    Ref<AnimatedTextManager> animatedTextManager;
    Ref<Object> selectedItemIndicator, draggedItemParent;
    Template<MergeGridCell> cellTemplate;
    Template<MergeItemView> itemTemplate;
    Template<MergeItemGenerator> generatorTemplate;
    Template<MergeItemBubble> bubbleTemplate;
    Template<MergeChestItemView> chestTemplate;
    Template<IconPositionAnimator> starTemplate;
    Template<Object> levelMaxParticlesTemplate;
    Sound itemSelectedAudio, itemDroppedAudio, itemRefusedAudio, itemMergedAudio, cellUncoveredAudio;
    float cellUncoverCurrencyAnimationTime = 1, cellUncoverCurrencyAnimStaggering = 0.25f;  // seconds

    void ShowColors();
    void PlaceSelectedItemIndicator();
    void LoadGridState();
    Routine TellServerNowAndThen();
    Routine AskForOutputs();
    void TellServer();

    // ---- Views that come and go
    const Object* PrototypeFor(const MergeItemTO& item) const;  // null: there is nothing to see
    View* AddNewItemToCell(MergeGridCell& cell, const Item& item);
    View* ReplaceView(View& old, const Item& item);  // by one of the kind that the item needs now
    void TakeAway(View& view);
    void ShowSpecialParticles(const View& view) const;
    void OnItemAdded(const Item& item);
    void OnItemSpawned(const Item& source, const Item& item);
    void OnCrateReleased(const Item& crate);
    void OnItemStored(const Item& item);
    void OnItemTakenBack();

    // ---- Drops: src/game/board/view/MergeGridDrops.cpp
    MergeGridCell* CellAt(Vec2 worldPosition) const;
    MergeGridCell* TargetOf(const View& view) const;
    bool CanMergeInto(const View& view, const MergeGridCell& cell) const;
    void MarkMergePartner(MergeGridCell* cell);
    void ShowMerge(View& moved, View& receiver, const MergeItemService::Items& uncovered);

    // ---- Cells that stars have freed: src/game/board/view/MergeGridStars.cpp
    void OnPlayerLandUpgraded(const MergeItemService::UncoveredItems& uncovered);
    void SendStarsToUncoveredCells();
    Object* SourceOfStars() const;
    Routine PlayCellsUncoveredEffects();

    // ---- Uses
    void UseItem(View& view);
    void OpenChest(const Item& item);
    void UseCurrencyItem(View& view);
    bool IsAnyCooldownRunning() const;
    int64_t EndOfLastCooldown() const;                            // 0: there was none
    void StartNewItemCooldownFromQueue(int64_t freeSinceMs = 0);  // 0: now
    void OnCooldownEnded(const Item& item, int64_t freeSinceMs = 0);

    Ref<GlobalContext> globalContext;
    int width = 0, height = 0;
    std::vector<Ref<MergeGridCell>> cells;  // row by row
    Views views;
    Ref<View> selected, pendingSellItem;
    HeldBack pendingPrice;  // the price that flies to the balance
    Ref<MergeGridCell> markedPartner;
    std::deque<Item> itemsWaitingToStartCooldown;
    std::vector<Ref<MergeGridCell>> cellsUncoveredWhileInactive;
    ObjectPool<IconPositionAnimator> stars;
    RoutineHandle telling, starring;
    std::vector<Item> generatorsAwaitingOutputs, generatorsToAskFor;  // those not yet asked for are in both
    bool isVisible = false, isLoading = false, crateAnimationInProgress = false;
};
