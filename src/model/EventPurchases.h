// What a purchase for real money, or a step of the ladder, changes besides the balances: the season's pass is bought,
// the piggy bank is broken, the ladder is one step higher; an offer is used up, and the player has paid. It belongs to
// the purchase, not to the screen that shows it, which may be gone by then; the server's copy of the record takes it
// over in the same way.
#pragma once

#include <string_view>

#include "schema/forward/config.h"
#include "schema/forward/player.h"

void RecordPurchase(PlayerTO& player, const GameConfig& config, std::string_view productId,
                    std::string_view ladderMetaGameId, int64_t nowMs);
void RecordEventPurchase(PlayerTO& player, const GameConfig& config, std::string_view productId,
                         std::string_view ladderMetaGameId, int64_t nowMs);
