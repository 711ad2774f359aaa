// The merge board as the server follows it, from what the client tells of its moves.
#pragma once

#include "schema/board_audits.h"
#include "schema/config.h"
#include "schema/player.h"

// How many of them were merges.
int ReplayMoves(const MoveOrGenerateMergeItemsAudit& audit, PlayerGameDataTO& gameData, const GameConfig& config);
void TransformBubble(MergeItemTO& bubble, const GameConfig& config);  // its time is over
