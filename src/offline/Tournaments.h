// The server's side of tournaments: it knows on which boards the player is, and tells the place and the prizes when one
// has ended.
#pragma once

#include "offline/Notifications.h"
#include "schema/forward/social_requests.h"

Shared<RespGetLeaderboard> AnswerLeaderboard(const ReqGetLeaderboard& request, OfflineGame& game);  // Leaderboards.cpp

// The board of the run that goes on now, once the player has enough points for it.
void NoteTournaments(OfflineGame& game);

// A call of bingo takes the next place, whoever fills a card later, and is paid at once: the event's end pays no more.
int32_t TakePlaceInBingo(OfflineGame& game, const MetaGameTemplate& event);
int32_t PlaceInBingo(const OfflineGame& game, const MetaGameTemplate& event);  // 0: not called in this run
// A call lifts the player's points to this number, which is higher for those who call earlier.
int64_t PointsOfBingoPlace(const MetaGameTemplate& event, int64_t place);
CurrencyList PrizesForPlace(const OfflineGame& game, const MetaGameTemplate& event, int32_t position);

std::vector<Shared<SentNotification>> TakeTournamentResults(OfflineGame& game);  // of those that have ended since
