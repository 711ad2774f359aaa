// What goes on in the player's tribe without the player.
#pragma once

#include "model/PlayerCurrencyService.h"
#include "offline/Answers.h"

// At each login: members have talked, gathered points and made the tree grow, and who was let in is there.
void BringTribeUpToDate(OfflineGame& game);
// The next login pays what a wish tree still held for the player when its time was up. A server with a record of its
// own calls this before `BeginDayWhenDue`, which begins the next tree.
void NoteWhenWishTreeIsOver(OfflineGame& game);
// Returns what was paid, so that the player hears of it. Chests show by themselves.
CurrencyList TakeGiftsOfLastWishTree(OfflineGame& game);
// Applications of the player that were open when the game was closed are answered after the next login.
void AnswerApplications(OfflineGame& game);
void AnswerRequestsToTribe(const TribeTO& tribe, OfflineGame& game);  // likewise, as it was when the game was closed
// After each fight of the player's: it makes the tree grow, by its bet, and the client is told. Nothing without a
// tribe.
void WaterWishTree(OfflineGame& game, GameState fight, bool isBlocked, int multiplier);
