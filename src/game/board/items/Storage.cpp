// Where items wait beside the board: reward crates in the holder, and what the player puts into the backpack.
#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "engine/device/Log.h"
#include "game/board/items/MergeItemService.h"
#include "model/BoardRecord.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "net/AskServer.h"
#include "net/AuditChange.h"
#include "net/AuditedCurrencies.h"
#include "net/Enact.h"
#include "schema/board.h"
#include "schema/board_audits.h"
#include "schema/board_requests.h"
#include "schema/config.h"
#include "schema/config_types.h"
#include "schema/model_types.h"
#include "schema/request_types.h"

using protobuf::Make;

// ---- Reward crates

void MergeItemService::CreateMergeItemCrates(const protobuf::MessageList<MergeItemTO>& rewardCrates) {
    for (const MergeItemTO& rewardCrate : rewardCrates) {
        if (!rewardCrate.IsGenerator()) continue;
        Item crate = rewardCrate.Clone();
        const Position& cell = *std::as_const(*crate).position;
        const bool hasFreeCell = IsPositionWithinBounds(cell) && !GetMergeItem(cell);
        if (!hasFreeCell && cell.x >= 0 && cell.y >= 0) {
            Log::Write(Log::Warning, "no free cell for the crate " + crate->ToString() + ": it goes to the holder");
        }
        if (hasFreeCell) {
            AddMergeItem(crate);
        } else {
            GameData().crateHolder.Add(crate);
        }
    }
    if (!rewardCrates.empty()) onCratesChanged();
}

MergeItemService::Item MergeItemService::AddNextCrateToGridFromHolder() {
    auto& holder = GameData().crateHolder;
    Cell cell = GetFirstEmptyPosition();
    if (!cell || holder.empty()) return {};
    Item crate = holder.At(holder.size() - 1);
    holder.Erase(holder.size() - 1);
    crate->position = cell;
    crate->mergeItemSource = MergeItemSource::CrateHolder;
    RecordNewItem(*crate);
    AddMergeItem(crate);
    onCrateReleased(crate);
    return crate;
}

void MergeItemService::PackRewardedItemsToCrate() {
    if (GameData().rewardedItems.empty() || FindAsked(globalContext, GameRequestType::PackRewardItemsToCrate)) return;
    SendMoveOrGenerateMergeItemsAudit();  // the server puts the crate on a free cell
    const auto command = std::make_shared<PackRewardItemsToCrateCommand>();
    const auto packed =
        [this, take = BoardRecord::TakeRewardedItems(GameData())](const RespPackRewardItemsToCrate& response) {
            if (response.status != PackRewardItemsStatus::NoError) return;
            take(GameData());
            CreateMergeItemCrates(response.rewardCrates);
        };
    AskServer(globalContext, command, {&globalContext, packed}, {});
}

// ---- The backpack. In moves it has x = -1.

bool MergeItemService::IsInventoryUnlocked() const {
    return PlayerHelper::IsInventoryUnlocked(*globalContext.player->coreInfo, globalContext.Config());
}
bool MergeItemService::InventoryFull() const {
    return !PlayerService::DoesPlayerHaveEmptyInventorySlots(GameData());
}
bool MergeItemService::CanGoIntoInventory(const MergeItemTO& item) const {
    if (item.mergeItemStatus != MergeItemStatus::Open || item.bubbleStartTime != 0) return false;
    return !IsItemCooldownActive(item);
}

bool MergeItemService::MoveItemFromGridToInventory(Item item) {
    if (!IsInventoryUnlocked() || InventoryFull() || !CanGoIntoInventory(*item)) return false;
    if (GetMergeItem(*item->position) != item) return false;
    RemoveMergeItem(item);
    GameData().inventoryMergeItems.Add(item);
    const Position backpack(-1, 0);
    AddMoveHistory(item->position.get(), &backpack);
    RegisterItemStored(item);
    onItemStored(item);
    return true;
}

bool MergeItemService::AddItemToInventory(Item item) {
    if (InventoryFull()) return false;
    GameData().inventoryMergeItems.Add(item);
    onItemStored(item);
    return true;
}

bool MergeItemService::MoveItemFromInventoryToGrid(Item item) {
    auto& stored = GameData().inventoryMergeItems;
    const auto place = std::find(stored.elements.begin(), stored.elements.end(), item);
    Cell cell = GetFirstEmptyPosition();
    const bool isPossible = cell && place != stored.elements.end();
    globalContext.analyticsHelper->LogUIEvent("move_from_inventory_to_grid", isPossible);
    if (!isPossible) return false;
    const Position slot(-1, static_cast<int32_t>(place - stored.elements.begin()));
    AddMoveHistory(&slot, cell.get());
    RegisterItemStored(item);
    stored.elements.erase(place);
    item->position = cell;
    AddMergeItem(item);
    onItemTakenBack(item);
    return true;
}

MergeItemService::Item MergeItemService::GetMergeItemThatCanGoIntoInventory() const {
    return FindItem([&](const MergeItemTO& item) {
        const ItemLevelTemplate* level = LevelOf(item);
        return CanGoIntoInventory(item) && !item.IsGenerator() && level && level->itemType != ItemType::GainCurrency;
    });
}

const CurrencyAmount* MergeItemService::NextInventorySlotPrice() const {
    const auto& prices = globalContext.Config().root->inventoryConfig->unlockSlotsPrices;
    const auto bought = static_cast<size_t>(GameData().purchasedInventorySlotAmount);
    return bought < prices.size() ? &prices[bought] : nullptr;
}
PayResult MergeItemService::BuyInventorySlot() {
    const CurrencyAmount* price = NextInventorySlotPrice();
    if (!price) return PayResult::Refused;
    const AuditedCurrencies currencies(globalContext.player->coreInfo->currencies);
    if (!Pay(*price, "InventorySlotPurchase", {})) return PayResult::NotEnoughCurrency;
    const auto change = std::make_shared<PurchaseInventorySlotAuditChange>();
    change->audit.priceIndex = GameData().purchasedInventorySlotAmount;
    Enact(globalContext, change, currencies);
    return PayResult::Done;
}
