// What happens to items of the merge board in the player's record: the game does it by these, and so does the server
// when it hears of it. Cells, moves and what the player sees of them are the game's own.
#pragma once

#include <functional>
#include <vector>

#include "schema/items.h"
#include "schema/player.h"

namespace BoardRecord {

Position SizeOf(const GameConfig& config);  // its columns and rows
int32_t NumEmptyCells(const PlayerGameDataTO& gameData, const Position& size);
Shared<MergeItemTO> ItemAt(const PlayerGameDataTO& gameData, const Position& position);  // null: the cell is empty
void RemoveItemAt(PlayerGameDataTO& gameData, const Position& position);

bool InitNewGeneratorInfo(MergeItemTO& item, const GameConfig& config);  // false: it generates nothing
// The receiver becomes one of the next level. False: there is none, or the two do not match.
bool Merge(const MergeItemTO& moved, MergeItemTO& receiver, const GameConfig& config);
bool DoesMergeItemNeedUpdateByLevel(const MergeItemTO& item, int64_t stars);  // these free it of its cover
bool LiftCover(MergeItemTO& item);  // false: there was nothing below, and the item goes
// Uncovers the items beside a merge that lie under sand, and returns them.
std::vector<Shared<MergeItemTO>> UncoverNeighbours(PlayerGameDataTO& gameData, const Position& merged);

// What a bubble whose time is over leaves in its place; null: the configuration has no such item.
const ItemLevelTemplate* WhatBubbleLeaves(const MergeItemTO& bubble, const GameConfig& config);
Shared<MergeItemTO> TransformBubble(const MergeItemTO& bubble, const GameConfig& config);

// Returns what to do once the items won so far are packed into a crate: it takes off only those, as the player goes on
// winning meanwhile.
std::function<void(PlayerGameDataTO&)> TakeRewardedItems(const PlayerGameDataTO& gameData);

}  // namespace BoardRecord
