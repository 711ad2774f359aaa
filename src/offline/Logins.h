// What the server sees to when somebody logs in, each in a file of its subject.
#pragma once

#include "model/PlayerCurrencyService.h"
#include "offline/Answers.h"
#include "schema/forward/board_requests.h"
#include "schema/forward/login_requests.h"

// Does all that is due at a login: the record then has what the answer tells of. A step that throws is left out.
// Without `lastSeenMs` the player is new, and has begun with the gifts of the first day.
Shared<RespSync> BringUpToDate(OfflineGame& game, std::optional<int64_t> lastSeenMs);

// Balances, board and quests are those with which the configuration lets a player begin; what the file says, stays.
Shared<PlayerTO> NewPlayer(const GameConfig& config, int64_t nowMs, const char* file = "newplayer.bytes");
// What a new player of the offline game finds: others who have attacked him, news, cards.
void FillNewPlayer(OfflineGame& game);
void WelcomeByMail(OfflineGame& game);
void ChooseTarget(OfflineGame& game);  // for the first fight: the answer of each fight brings the next target

// The server counts the days on which the player comes, and gives each day's pack with the first login.
struct LoginDay {
    bool isNew = false;      // the pack is in the balances, its chests among those to open
    bool isInitial = false;  // the packs of the first week
};
LoginDay CountLoginDay(OfflineGame& game, int64_t lastSeenMs);
int64_t NextLoginDay(const DailyLoginConfig& rules, int64_t nowMs);  // when it begins

// Rewards a player who was away for long enough, by their land. Returns that, and what the tribe's last wish tree has
// paid.
CurrencyList GiveForAbsence(OfflineGame& game, int64_t sinceMs);

void RefillGenerators(PlayerGameDataTO& gameData, const GameConfig& config);
// An update may have taken things out of the game that the record still names. Nobody sees most of them, and they may
// come again. Only those that would be in the player's way go: guests who cannot be served, items that hold a cell
// unseen. A mystery box that held such a prize is played anew.
void ClearRemovedContent(OfflineGame& game);
// A chain of items that was added to the game stands, with its generator, on a new player's board. Who plays already
// gets that generator in a crate, as soon as they have the stars for which the new board uncovers it: the guests ask
// everybody for the new items. What the player has, wherever it is, does not come again.
void BringNewGenerators(OfflineGame& game);
// The items that merges bring along were drawn ahead. If an event has begun since, its own come with the next merges.
void DrawForNewEvents(OfflineGame& game);
// Crates with nothing but items of events that never come again would take their time to open, and bring nothing.
Shared<CrateCleanResult> ClearOldCrates(OfflineGame& game);
void BringWeeklyMail(OfflineGame& game);  // and takes away what is out of date
// Chooses by the land which videos merges can earn today. Players who have paid today get another list; those who have
// earned something already keep theirs.
void ChooseTodaysVideos(OfflineGame& game);
