// The server's side of tournaments: it knows on which boards the player is, and tells the place and the prizes when one
// has ended.
#pragma once

#include "offline/Notifications.h"

// The board of the run that goes on now, once the player has enough points for it.
void NoteTournaments(OfflineGame& game);

// Of those that have ended since the last time, until the player has taken the prizes. Each is told once in a session.
std::vector<Shared<SentNotification>> TakeTournamentResults(OfflineGame& game);
