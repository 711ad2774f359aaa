// What the player does on a bingo card, but for the call: BingoCall.h. Its rules: model/events/BingoRules.h.
#pragma once

#include "config/CurrencyList.h"
#include "schema/forward/tournaments.h"

class GlobalContext;

// The prizes of lines that were completed since the last time; the player has them at once.
CurrencyList ClaimBingoLines(GlobalContext& context, const BingoTournamentVersion2MetaGameTemplate& event);
