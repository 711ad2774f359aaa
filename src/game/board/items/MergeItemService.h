// The player's merge board: what stands in which cell, and all that can happen there, on the context's player. The
// board's view shows what came of it and decides nothing:
//
//     const MergeItemService::Drop drop = board.DropItem(item, cell);       // merges, swaps, moves or refuses
//     if (drop.result == DropResult::Merged) board.PostSuccessfulMergeActions(drop.receiver);
//
// Each action checks everything, then changes, then keeps what the server must hear. Moves wait for each other and go
// in one batch, which every other message of the board sends on its way first.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "config/CurrencyList.h"
#include "engine/core/Callback.h"
#include "net/MoveBatch.h"
#include "schema/currency.h"
#include "schema/forward/board_audits.h"
#include "schema/forward/event_requests.h"
#include "schema/forward/player.h"
#include "schema/items.h"

class GlobalContext;

enum class DropResult { Refused, Merged, Swapped, Moved };
enum class DispenseResult { Placed, Waiting, NoOutputs, GridFull, OutOfEnergy };
enum class PayResult { Refused, NotEnoughCurrency, Done };
enum class ClaimFruitLottoCurrencyStatus { SUCCESS, NOTFRUIT, CURRENCYMAX, INACTIVE };
enum class ItemUse { Possible, HoldsNothing, CannotCarryMore, EventOver, AllIsWon };  // of an item worth currency

class MergeItemService final : public MoveBatch {
public:
    using Item = Shared<MergeItemTO>;
    using Items = std::vector<Item>;
    using Cell = Shared<Position>;  // none: there is no such cell

    explicit MergeItemService(GlobalContext& context);

    void RefreshMergeItemGrid();  // when the server has sent a new record; drops moves that were not sent
    Event<> onBoardReplaced;      // all items are new objects

    // ---- Cells: MergeItemService.cpp
    int32_t Width() const { return width; }
    int32_t Height() const { return height; }
    bool IsPositionWithinBounds(const Position& position) const;
    Item GetMergeItem(const Position& position) const;
    Cell GetFirstEmptyPosition() const;                            // row by row
    Cell GetClosestEmptyPosition(const Position& position) const;  // other than itself
    int32_t NumEmptyGridSpaces() const;
    Item FindItem(const std::function<bool(const MergeItemTO&)>& isMeant) const;  // the first; none: there is no such
    const ItemLevelTemplate* LevelOf(const MergeItemTO& item) const;              // null: nobody knows such items
    bool DoesGridHaveEmptySpaces() const { return NumEmptyGridSpaces() > 0; }

    void AddMergeItem(Item item);  // to the cell that it names
    void AddMergeItem(Item item, const Position& position);
    void RemoveMergeItem(Item item);

    // For the board's view, when an item comes or goes without its doing.
    Event<const Item&> onItemAdded;                                     // it stands in its cell
    Event<const Item& /*source*/, const Item& /*item*/> onItemSpawned;  // after onItemAdded: it comes out of the source
    Event<const Item&> onCrateReleased;                                 // after onItemAdded: from the crate holder
    Event<const Item&> onItemStored, onItemTakenBack;                   // into the backpack, out of it
    Event<> onCratesChanged;                                            // in the holder

    // ---- A drop of an open item: Moves.cpp
    struct Drop {
        DropResult result = DropResult::Refused;
        Item receiver = {};    // into which it was merged, or with which it changed places
        Items uncovered = {};  // neighbours of a merge. A blank cover is no longer on the board.
    };
    Drop DropItem(Item item, const Position& target);
    // When the merge has been seen: it counts for events, and a bubble or a bonus may follow it.
    void PostSuccessfulMergeActions(Item receiver);
    Event<const Item& /*receiver*/, const protobuf::MessageList<ProgressiveMetaGameReward>& /*points*/> onMergeCounted;
    Event<const Item& /*receiver*/> onItemMerged;
    Event<> onMergeFinished;  // what the merge itself has brought stands on the board

    bool AnyPossibleMoves() const;  // an empty cell or two that merge

    // ---- Generators and crates: Generators.cpp
    struct Dispensed {
        DispenseResult result = DispenseResult::NoOutputs;
        Item item = {};
    };
    Dispensed DispenseItem(Item generator);
    bool IsUsedUp(const MergeItemTO& generator) const;
    void DestroyGenerator(Item generator);
    bool InitNewGeneratorInfo(MergeItemTO& item) const;            // false: it generates nothing
    void AskForOutputs(const Items& generators, Action whenOver);  // the server draws more for each
    void RegisterGeneratorChanged(Item item);                      // it has done so
    static bool HasGeneratorBeenUsed(const MergeItemTO& generator) {
        return generator.generatorInfo && std::as_const(generator.generatorInfo)->generatedAmount > 0;
    }

    // ---- Waiting times: Cooldowns.cpp
    // Begins now unless told otherwise. False: the item needs no cooldown, or it has begun.
    bool StartItemCooldown(Item item, int64_t startMs = 0);
    int32_t GetUseCooldownSeconds(const MergeItemTO& item, const ItemLevelTemplate& level) const;
    int64_t GetItemCooldownEndTime(const MergeItemTO& item) const;
    bool IsItemCooldownActive(const MergeItemTO& item) const;
    bool HasItemCooldownEnded(const MergeItemTO& item) const;  // false also for an item that needs none
    bool CanItemBeUsed(const MergeItemTO& item) const { return HasItemCooldownEnded(item) == item.useNeedCooldown; }
    bool HasGeneratorCooldownActive(const MergeItemTO& item) const;
    int64_t GetWaitEndTime(const MergeItemTO& item) const;  // of the generator's rest, or else of its use
    bool CanRemoveMergeItemCooldownForFree();               // the first time
    PayResult TryRemoveMergeItemCooldown(Item item);        // of a generator, or else of its use
    void OnLogin() { freeCrateUnlockedUsed = false; }       // the new record knows

    // ---- Bubbles: Bubbles.cpp
    bool TrySpawnBubbleMergeItem(Item merged, std::string_view itemId);
    PayResult TryRemoveBubble(Item bubble);
    int64_t GetBubbleEndTime(const MergeItemTO& bubble) const;
    // Null: the configuration has no such item. The bubble then stays until somebody buys it free.
    const ItemLevelTemplate* WhatBubbleLeaves(const MergeItemTO& bubble) const;
    Item TransformBubble(Item bubble);  // its time is over: another item stands in its place

    // ---- Crates and the backpack: Storage.cpp
    void CreateMergeItemCrates(
        const protobuf::MessageList<MergeItemTO>& rewardCrates);  // without a cell: to the holder
    Item AddNextCrateToGridFromHolder();                          // none: the holder is empty or the board is full
    void PackRewardedItemsToCrate();                              // asks the server to
    bool InventoryFull() const;
    bool IsInventoryUnlocked() const;
    bool CanGoIntoInventory(const MergeItemTO& item) const;
    bool MoveItemFromGridToInventory(Item item);
    bool MoveItemFromInventoryToGrid(Item item);
    bool AddItemToInventory(Item item);                    // from nowhere, which only developers may; false: it is full
    Item GetMergeItemThatCanGoIntoInventory() const;       // neither a generator nor what pays
    const CurrencyAmount* NextInventorySlotPrice() const;  // null: all are bought
    PayResult BuyInventorySlot();

    // ---- Items that are worth something: Trade.cpp
    CurrencyList GetMergeItemCurrencyRewards(const MergeItemTO& item) const;
    const CurrencyAmount* GetRewardCurrencyAmount(const MergeItemTO& item) const;  // the first of them
    bool IsOfEndedEvent(const MergeItemTO& item) const;                            // then it is only good for selling
    ClaimFruitLottoCurrencyStatus CanClaimFruitLottoCurrencies(const CurrencyList& amounts) const;
    ClaimFruitLottoCurrencyStatus CanClaimJigsawLottoCurrencies(const CurrencyList& amounts) const;
    ItemUse UseOf(const MergeItemTO& item) const;
    bool IsOfNoUseInThisRun(const MergeItemTO& item) const;  // of its event
    bool UseCurrencyItem(Item item);
    const CurrencyAmount* GetSalePrice(const MergeItemTO& item) const;  // null: nobody buys it
    bool IsMergeItemSellable(const MergeItemTO& item) const { return GetSalePrice(item); }
    bool SellItem(Item item);

    // ---- Covers that lift by stars
    // Uncovers those that the player's stars free. The copies are for the server: all of them as they were, and those
    // that stay on the board as they are now.
    struct UncoveredItems {
        protobuf::MessageList<MergeItemTO> before, after;
    };
    UncoveredItems UncoverItemsByStars();
    void RegisterUncovered(const UncoveredItems& items);  // unless another audit tells of them
    Event<const UncoveredItems&> onItemsUncovered;        // for the board's view, once the server has been told

    // ---- Questions of lessons and popups: Questions.cpp
    bool CanPlayerCreateByMerging(const ItemLevelTemplate& wanted) const;
    const ItemLevelTemplate* FindGeneratorForGroup(std::string_view groupId) const;
    Item GetCrateContainingItemWithID(std::string_view itemId) const;  // as the next thing that comes out
    std::vector<const ItemLevelTemplate*> GetAllItemLevelsInGroup(std::string_view groupId) const;

    // ---- What the server must hear: Batch.cpp
    void SendMoveOrGenerateMergeItemsAudit() override;
    size_t CountUntoldMoves() const override;
    std::shared_ptr<IAuditChange> UntoldMoves() const override;
    protobuf::MessageList<ProgressiveMetaGameReward> CountMerge();  // gives what it has added to events' points

private:
    int32_t LandNumber() const;
    int64_t GetGeneratorCooldownEndTime(const MergeItemTO& item) const;  // 0: it never rests
    PlayerGameDataTO& GameData() const;

    const ItemLevelTemplate* NextOutput(Item generator);  // null: none
    void SwapItemsBetweenGridPositions(MergeItemTO& one, MergeItemTO& other);
    void MoveItemToEmptyPosition(Item item, const Position& target);
    bool TryToSpawnExtraMergeItem(Item receiver);
    void SpawnExtraMergeItem(Item receiver, int32_t itemId);
    void ExecuteGetMergeItemGenerationSuccessesCache();

    void AddMoveHistory(const Position* from, const Position* to);
    void RecordNewItem(const MergeItemTO& item);
    void RegisterItemChanged(Item item);
    void RegisterItemStored(Item item);
    bool Pay(const CurrencyAmount& price, const char* reason, const std::string& itemId) const;
    template <class Audit>
    void Earn(const CurrencyList& rewards, const MergeItemTO& item, Audit& audit) const;

    GlobalContext& globalContext;
    int32_t width = 0, height = 0;
    // What has happened since the last batch was sent. New and removed items are copies, as they were then; the others
    // are the board's own and go as they are when it is sent.
    Shared<MoveOrGenerateMergeItemsAudit> batch;
    int64_t energySpent = 0;       // by these moves
    bool generatedBubble = false;  // by the merge that is being finished: it gets no bonus
    bool freeCrateUnlockedUsed = false;
};
