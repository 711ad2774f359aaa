// The server's side of tournaments: it knows on which boards the player is, and tells the place and the prizes when one
// has ended.
#pragma once

#include "offline/Notifications.h"
#include "schema/forward/social_requests.h"

Shared<RespGetLeaderboard> AnswerLeaderboard(const ReqGetLeaderboard& request, OfflineGame& game);  // Leaderboards.cpp

// The board of the run that goes on now, once the player has enough points for it.
void NoteTournaments(OfflineGame& game);

// Who calls bingo has a place by that, whoever fills a card later, and is paid for it at once: the end pays no more.
int32_t TakePlaceInBingo(OfflineGame& game, const MetaGameTemplate& event);
int32_t PlaceInBingo(const OfflineGame& game, const MetaGameTemplate& event);  // 0: not called in this run
// A call brings points up to so many: more than to who calls later.
int64_t PointsOfBingoPlace(const MetaGameTemplate& event, int64_t place);
CurrencyList PrizesForPlace(const OfflineGame& game, const MetaGameTemplate& event, int32_t position);

std::vector<Shared<SentNotification>> TakeTournamentResults(OfflineGame& game);  // of those that have ended since
