// The merge board as the server follows it, from what the client tells of its moves.
#pragma once

#include "model/Effects.h"

// How many of them were merges.
int ReplayMoves(const MoveOrGenerateMergeItemsAudit& audit, const RecordNow& record);
