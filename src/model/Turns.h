// What a turn of the slot machine, of the lucky wheel or in a fight changes in the player's record besides the
// balances: the game does it with the answer, the server when it gives that.
#pragma once

#include <string>
#include <string_view>

#include "schema/forward/config.h"
#include "schema/forward/player.h"
#include "schema/spin.h"

struct SlotTurn {
    bool isWritten = false;     // one of a new player's first, whose results are written down
    std::string lessonId = {};  // of the lesson that explains it; empty: none
};
SlotTurn NoteSlotTurn(PlayerTO& player, const GameConfig& config, const RespSpin& result);
void NoteWheelTurn(PlayerTO& player, bool isGold, int64_t timeMs);

// The fight that a turn, a quest or a box has led to, so that it goes on at the next login when it is cut off.
void BeginFight(PlayerTO& player, GameState fight);  // none for the base state
void NoteAttack(PlayerTO& player);                   // a second one may follow; then the revenge is taken
bool SettleScore(PlayerTO& player, std::string_view attackedPlayerId);  // true: they had attacked the player before
void NoteRaid(PlayerTO& player);
