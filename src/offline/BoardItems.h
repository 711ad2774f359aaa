// What the server draws for the merge board in advance.
#pragma once

#include <vector>

#include "schema/board.h"
#include "schema/items.h"
#include "schema/player.h"

void AddOutputs(const GameConfig& config, const GeneratorTemplate& generator, int count, GeneratorInfo& info);

// The numbers of the items that the next merges bring besides; mostly 0, nothing. The first ones never bring any.
protobuf::List<int32_t> DrawMergeBonuses(const PlayerTO& player, const GameConfig& config, int64_t nowMs, int count);
