// Somebody who does whatever the merge board allows, on a board with something of everything.
#pragma once

#include <functional>

#include "app/GlobalContext.h"
#include "config/MergeItems.h"
#include "engine/device/Random.h"
#include "game/board/items/MergeItemService.h"
#include "schema/board.h"
#include "schema/config.h"
#include "schema/items.h"
#include "schema/model_types.h"

class BoardMoves {
public:
    using Item = MergeItemService::Item;

    explicit BoardMoves(GlobalContext& context) : context(context) {}

    void FillBoard() {
        const char* const items[] = {"b-1", "b-1", "b-2", "tools-1", "tools-1", "spawn1-1", "spawn1-1", "spawn2-1"};
        for (int cell = 0; cell < board.Width() * board.Height(); ++cell) {
            const int cover = Random::Below(12);
            const auto status = cover < 8 ? static_cast<MergeItemStatus>(cover) : MergeItemStatus::Open;
            if (cover < 11) board.AddMergeItem(NewItem(items[cell % 8], cell, status));
        }
    }

    void MakeMove() {
        RefillBonuses();
        Item item = AnyOf(gameData.mergeItems);
        const int kind = Random::Below(100);
        if (!item) {
            board.AddNextCrateToGridFromHolder();
        } else if (kind < 55) {
            Drop(item, kind < 10);
        } else if (kind < 80) {
            if (item->IsGenerator()) Dispense(item);
        } else if (kind < 84) {
            board.MoveItemFromGridToInventory(item);
        } else if (kind < 88) {
            if (Item stored = AnyOf(gameData.inventoryMergeItems)) board.MoveItemFromInventoryToGrid(stored);
        } else if (kind < 92) {
            if (item->level > 3 || Random::Below(8) == 0) board.SellItem(item);
        } else if (kind < 94) {
            board.UseCurrencyItem(item);
        } else if (kind < 96) {
            if (Random::Below(2) == 0) {
                board.TryRemoveBubble(item);
            } else if (item->bubbleStartTime) {
                board.TransformBubble(item);
            }
        } else if (kind < 97) {
            board.StartItemCooldown(item);
            board.TryRemoveMergeItemCooldown(item);
        } else if (kind < 98) {
            protobuf::MessageList<MergeItemTO> crates;
            crates.Add(NewItem("crate-1", 0, MergeItemStatus::Open)).position->Set(-1, -1);
            board.CreateMergeItemCrates(crates);
            board.AddNextCrateToGridFromHolder();
        } else {
            board.SendMoveOrGenerateMergeItemsAudit();
        }
    }

    // Told when an empty generator has got one more output, so that the server can add it, too. Without this,
    // generators stay empty.
    std::function<void(const MergeItemTO& generator, const GeneratorOutputTO& output)> onOutputDrawn;

private:
    Item NewItem(std::string_view itemId, int cell, MergeItemStatus status) {
        Item item = context.Config().GetMergeItemLevelById(itemId)->CreateMergeItemTO(cell % board.Width(),
                                                                                      cell / board.Width());
        board.InitNewGeneratorInfo(*item);
        item->mergeItemStatus = status;
        return item;
    }
    Item AnyOf(const protobuf::MessageList<MergeItemTO>& items) const {
        return items.empty() ? Item() : items.At(static_cast<size_t>(Random::Below(static_cast<int>(items.size()))));
    }

    // Draws the bonuses of the next merges ahead, as a server does.
    void RefillBonuses() {
        while (gameData.mergeGeneratesItemIds.size() < 20) {
            const auto* bonus = context.Config().GetMergeItemLevelById(Random::Below(2) ? "coins-1" : "energy-1");
            gameData.mergeGeneratesItemIds.push_back(Random::Below(8) ? 0 : bonus->id);
            gameData.mergeGainAdsCurrencySuccesses.push_back(false);
        }
    }

    // Mostly drops the item onto one that it merges with: a random cell hardly ever holds such a one.
    void Drop(const Item& item, bool anywhere) {
        Item other = AnyOf(gameData.mergeItems);
        for (int i = 0; i < 20 && !other->CanMerge(*item, context.Config()); ++i) other = AnyOf(gameData.mergeItems);
        const Position free(Random::Below(board.Width()), Random::Below(board.Height()));
        const auto drop = board.DropItem(item, anywhere ? free : *other->position);
        if (drop.result != DropResult::Merged) return;
        if (Random::Below(5) == 0) board.TrySpawnBubbleMergeItem(drop.receiver, "b-4");
        board.PostSuccessfulMergeActions(drop.receiver);
    }

    void Dispense(Item item) {
        if (item->generatorInfo->generatorOutputs.empty() && !item->IsCrate(context.Config()) && onOutputDrawn) {
            board.SendMoveOrGenerateMergeItemsAudit();
            auto output = protobuf::Make<GeneratorOutputTO>();
            output->groupIdAndLevelList.emplace_back(Random::Below(2) ? "b-1" : "tools-1");
            item->generatorInfo->generatorOutputs.Add(output);
            onOutputDrawn(*item, *output);
        }
        board.DispenseItem(item);
        if (board.IsUsedUp(*item)) board.DestroyGenerator(item);
    }

    GlobalContext& context;
    MergeItemService& board = *context.mergeItemService;
    PlayerGameDataTO& gameData = *context.player->gameData;
};
