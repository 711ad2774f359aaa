#include "offline/Tournaments.h"

#include <charconv>
#include <set>

#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "model/TribeHelper.h"
#include "offline/Audits.h"
#include "offline/InventedTribes.h"
#include "schema/currency.h"
#include "schema/event_audits.h"
#include "schema/friends.h"
#include "schema/model_types.h"
#include "schema/social_requests.h"
#include "schema/tournaments.h"
#include "schema/tribes.h"

using protobuf::Make;

namespace {

struct ToldResults {
    std::set<std::string> ids;
};

// The client begins the next run with new balances, and notes its end, perhaps before this one's prizes are taken:
// which run is meant stands in the name of the board, with the points that count and the place that a call of bingo has
// taken.
std::string BoardName(std::string_view eventId, int64_t endTime, int64_t points, int64_t calledPlace) {
    return std::string(eventId) + "/" + std::to_string(endTime) + "/" + std::to_string(points) + "/" +
           std::to_string(calledPlace);
}
int64_t NumberIn(std::string_view boardName, int fromTheEnd) {
    for (; fromTheEnd > 0; --fromTheEnd) boardName = boardName.substr(0, boardName.rfind('/'));
    const std::string_view digits = boardName.substr(boardName.rfind('/') + 1);
    int64_t number = 0;
    std::from_chars(digits.data(), digits.data() + digits.size(), number);
    return number;
}
int64_t EndOf(const TournamentInfo& info) {  // 0: there is nothing to tell of it any more
    return NumberIn(info.leaderboard, 2);
}
int64_t PointsOf(const TournamentInfo& info) {
    return NumberIn(info.leaderboard, 1);
}
int32_t CalledPlaceOf(const TournamentInfo& info) {
    return static_cast<int32_t>(NumberIn(info.leaderboard, 0));
}
std::string ResultId(const TournamentInfo& info) {
    return "tournament/" + info.id + "/" + std::to_string(EndOf(info));
}

const TribeTournamentConfig& TribeSeasons(const OfflineGame& game) {
    return *game.config.root->tribeConfig->tribeTournamentConfig;
}

Shared<RespGetLeaderboard> BoardOf(OfflineGame& game, const protobuf::Str& eventId,
                                   const ITournamentMetaGame& tournament) {
    ReqGetLeaderboard request;
    request.leaderboardType = LeaderboardType::Tournament;
    request.tournamentId = eventId;
    request.amount = tournament.EntriesPerLeaderboard();
    return AnswerLeaderboard(request, game);
}
// As the board stood in its last moment.
Shared<RespGetLeaderboard> FinalBoard(const OfflineGame& game, const TournamentInfo& info,
                                      const ITournamentMetaGame& tournament) {
    Shared<PlayerTO> player = game.player.Clone();
    const std::string points(tournament.GetTournamentCurrencyID());
    player->coreInfo->currencies.Put(points, Make<CurrencyAmount>(points, PointsOf(info)));
    OfflineGame past{game.config, *player, game.memory, EndOf(info) - 1};
    return BoardOf(past, info.id, tournament);
}

// The row with the best place that the player has still reached; null: none.
template <class Rows>
const TournamentRewards* RowFor(const Rows& rows, int32_t position) {
    const TournamentRewards* earned = nullptr;
    for (const TournamentRewards& row : rows) {
        const bool isReached = position > 0 && position <= row.minPosition;
        if (isReached && (!earned || row.minPosition < earned->minPosition)) earned = &row;
    }
    return earned;
}

Shared<SentNotification> ResultOf(const TournamentInfo& info, int32_t position, const CurrencyList& prizes) {
    Shared<SentNotification> notification = Make<SentNotification>();
    notification->notificationType = SentNotificationType::TournamentRewards;
    notification->notificationId = ResultId(info);
    TournamentRewardsNotificationTO& result = notification->tournamentRewardsNotificationTO.Ensure();
    result.metaGameId = info.id;
    result.position = position;
    result.metaGameInitialEndTime = EndOf(info);
    result.rewards = prizes;
    return notification;
}

// All members of a tribe get what its place among the others earns. No prize is no news.
Shared<SentNotification> ResultOfTribes(const OfflineGame& game, const TournamentInfo& info) {
    const InventedTribes others(game.config, EndOf(info) - 1);
    const int own = others.Find(game.Core().playerTribeInfo->tribeId);
    const int64_t gathered = own < 0 ? 0 : others.Head(own)->xpTournament;  // also since the player was last here
    const int64_t points = std::max(PointsOf(info), gathered);
    int32_t position = 1;
    for (int number = 0; number < Sailors::Tribes; ++number) {
        position += number != own && others.Head(number)->xpTournament > points;
    }
    const TournamentRewards* row = RowFor(TribeSeasons(game).tournamentRewards, position);
    if (!row) return nullptr;
    return ResultOf(info, position, game.config.GetRewardKeyCurrencyAmounts(row->rewardKeys, game.LandNumber()));
}

Shared<SentNotification> ResultOf(const OfflineGame& game, const TournamentInfo& info) {
    if (info.id == TribeSeasons(game).tournamentId) return ResultOfTribes(game, info);
    const MetaGameTemplate* event = game.config.GetMetaGameById(info.id);
    const auto behaviour = event ? MetaGame::Of(*event) : nullptr;
    const ITournamentMetaGame* tournament = behaviour ? behaviour->AsTournament() : nullptr;
    if (!tournament) return nullptr;
    const Shared<RespGetLeaderboard> board = FinalBoard(game, info, *tournament);
    if (board->playerPosition < 1) return nullptr;
    const bool arePrizesPaid =
        static_cast<int64_t>(board->leaderboard->players.size()) >= tournament->GetMinPlayersToPayRewards();
    return ResultOf(info, board->playerPosition,
                    arePrizesPaid ? PrizesForPlace(game, *event, board->playerPosition) : CurrencyList());
}

void Note(OfflineGame& game, const protobuf::Str& id, int64_t endTime, int64_t points) {
    auto& infos = game.player.social->tournamentInfo;
    const TournamentInfo* known = infos.Find(id);
    const int64_t knownEnd = known ? EndOf(*known) : 0;
    if (knownEnd > 0 && knownEnd < game.nowMs && !known->rewarded) return;  // its prizes come first
    const bool isSameRun = knownEnd == endTime;
    const int32_t calledPlace = isSameRun ? CalledPlaceOf(*known) : 0;
    TournamentInfo& info = infos.Ensure(id, &TournamentInfo::id);
    info.endTime = endTime;
    info.leaderboard = BoardName(id, endTime, points, calledPlace);
    info.rewarded = isSameRun && info.rewarded;
}

// What was done in a run's last seconds may be heard of only after it. The balance is that run's until the next begins.
void NoteLastPoints(const OfflineGame& game, TournamentInfo& info) {
    const MetaGameTemplate* event = game.config.GetMetaGameById(info.id);
    const auto behaviour = event ? MetaGame::Of(*event) : nullptr;
    const ITournamentMetaGame* tournament = behaviour ? behaviour->AsTournament() : nullptr;
    const MetaGameProgress* run = game.Core().metaGameProgress.Find(info.id);
    if (!tournament || !run || run->startTime >= EndOf(info)) return;
    const int64_t points = std::max(PointsOf(info), AmountOf(game.Core(), tournament->GetTournamentCurrencyID()));
    info.leaderboard = BoardName(info.id, EndOf(info), points, CalledPlaceOf(info));
}

void NoteTribeSeason(OfflineGame& game) {
    const TribeTournamentConfig& seasons = TribeSeasons(game);
    const TribeTO* tribe = std::as_const(game.player).tribeInfos.Find(game.Core().playerTribeInfo->tribeId);
    if (!seasons.enable || !tribe || tribe->tribeBasicInfo->xpTournament <= 0) return;
    const TribeHelper::Season season = TribeHelper::SeasonOf(*tribe, seasons, game.nowMs);
    if (season.isOn) Note(game, seasons.tournamentId, season.countdownEnd, tribe->tribeBasicInfo->xpTournament);
}

void OnPrizesTaken(const ProcessTournamentRewardsAudit& audit, OfflineGame& game) {
    for (TournamentInfo& info : game.player.social->tournamentInfo) {
        if (ResultId(info) == audit.notificationId) info.rewarded = true;
    }
}
OFFLINE_AUDIT(ProcessTournamentRewards, OnPrizesTaken)

}  // namespace

CurrencyList PrizesForPlace(const OfflineGame& game, const MetaGameTemplate& event, int32_t position) {
    const auto behaviour = MetaGame::Of(event);
    const ITournamentMetaGame* tournament = behaviour->AsTournament();
    const TournamentRewards* row = tournament ? RowFor(tournament->GetTournamentRewards(), position) : nullptr;
    const int32_t land = MetaGameService::GetRewardLandNumber(event.id, game.Core());
    return row ? game.config.GetRewardKeyCurrencyAmounts(row->rewardKeys, land) : CurrencyList();
}

int32_t PlaceInBingo(const OfflineGame& game, const MetaGameTemplate& event) {
    const TournamentInfo* info = std::as_const(game.player).social->tournamentInfo.Find(event.id);
    return info && EndOf(*info) > game.nowMs ? CalledPlaceOf(*info) : 0;
}
int32_t TakePlaceInBingo(OfflineGame& game, const MetaGameTemplate& event) {
    const auto behaviour = MetaGame::Of(event);
    const int32_t place = BoardOf(game, event.id, *behaviour->AsTournament())->playerPosition;
    NoteTournaments(game);
    if (TournamentInfo* info = game.player.social->tournamentInfo.Find(event.id)) {
        info->leaderboard = BoardName(event.id, info->endTime, PointsOf(*info), place);
        info->rewarded = true;
    }
    return place;
}

void NoteTournaments(OfflineGame& game) {
    for (const MetaGameTemplate* event :
         MetaGameService::GetAllInProgressMetaGames(game.player, game.config, game.nowMs)) {
        const auto behaviour = MetaGame::Of(*event);
        const ITournamentMetaGame* tournament = behaviour->AsTournament();
        if (!tournament || !MetaGameService::IsPlayerInLeaderboard(*game.player.coreInfo, *tournament)) continue;
        const int64_t endTime = MetaGameService::GetEndTime(game.player, game.config, *event, game.nowMs);
        if (endTime <= game.nowMs) continue;
        Note(game, event->id, endTime, AmountOf(game.Core(), tournament->GetTournamentCurrencyID()));
    }
    NoteTribeSeason(game);
}

std::vector<Shared<SentNotification>> TakeTournamentResults(OfflineGame& game) {
    std::vector<Shared<SentNotification>> results;
    if (!game.player.social) return results;
    std::set<std::string>& told = game.memory.Of<ToldResults>().ids;
    for (TournamentInfo& info : game.player.social->tournamentInfo) {
        if (info.rewarded || EndOf(info) <= 0 || game.nowMs < EndOf(info)) continue;
        if (!told.insert(ResultId(info)).second) continue;
        NoteLastPoints(game, info);
        const Shared<SentNotification> result = ResultOf(game, info);
        if (result) {
            results.push_back(result);
        } else {
            info.rewarded = true;  // nothing to tell of it
        }
    }
    return results;
}
