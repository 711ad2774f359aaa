// The run of an event, as it is for this player: the one that is on, or else the latest.
#pragma once

#include <cstdint>

#include "engine/core/Routine.h"
#include "schema/forward/events.h"
#include "schema/forward/progress.h"

class GlobalContext;
struct MetaGameOpening;

// Opens the event's screen, or the popup that explains it; that popup does not open by itself again in this run.
void OpenEvent(GlobalContext& context, const MetaGameTemplate& event, const MetaGameOpening& opening);
// How far the player is in it. It is made when it is first asked for.
MetaGameProgress& ProgressOf(GlobalContext& context, const MetaGameTemplate& event);
bool IsOver(const GlobalContext& context, const MetaGameTemplate& event);  // by its schedule
// When it ends: the server may have set another end than the schedule's, as for a bingo that was called often enough.
int64_t EndOfRun(const GlobalContext& context, const MetaGameTemplate& event);
// Asks for what only the server draws: a picture, or the numbers of a card. False: it has not come; ask again.
Answer<bool> AskForDraw(GlobalContext& context, const MetaGameTemplate& event);
// Asks the server on which leaderboards the player is by now; the record has them when the answer comes.
void GetLatestTournamentInfo(GlobalContext& context);
