#include "offline/Tournaments.h"

#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "model/TribeHelper.h"
#include "offline/Audits.h"
#include "offline/InventedTribes.h"
#include "offline/Unanswered.h"
#include "schema/currency.h"
#include "schema/device_files.h"
#include "schema/event_audits.h"
#include "schema/friends.h"
#include "schema/model_types.h"
#include "schema/social_requests.h"
#include "schema/tournaments.h"
#include "schema/tribes.h"

using protobuf::Make;

namespace {

// The record's TournamentInfo is the client's to change, so what decides on the prizes stands here.
auto& RunsOf(const OfflineGame& game) {
    return game.memory.Of<LastingServerMemory>().rankedRuns;
}
std::string ResultId(std::string_view eventId, int64_t endTime) {
    return "tournament/" + std::string(eventId) + "/" + std::to_string(endTime);
}
RankedRun* RunThatIsOn(const OfflineGame& game, std::string_view eventId) {
    for (RankedRun& run : RunsOf(game)) {
        if (run.metaGameId == eventId && run.endTime > game.nowMs) return &run;
    }
    return nullptr;
}
void NoteAsRewarded(OfflineGame& game, const protobuf::Str& eventId, int64_t endTime) {
    TournamentInfo* info = game.player.social->tournamentInfo.Find(eventId);
    if (info && info->endTime == endTime) info->rewarded = true;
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
Shared<RespGetLeaderboard> FinalBoard(const OfflineGame& game, const RankedRun& run,
                                      const ITournamentMetaGame& tournament) {
    Shared<PlayerTO> player = game.player.Clone();
    const std::string points(tournament.GetTournamentCurrencyID());
    player->coreInfo->currencies.Put(points, Make<CurrencyAmount>(points, run.points));
    OfflineGame past{game.config, *player, game.memory, run.endTime - 1};
    return BoardOf(past, run.metaGameId, tournament);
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

Shared<SentNotification> ResultOf(const RankedRun& run, int32_t position, const CurrencyList& prizes) {
    Shared<SentNotification> notification = Make<SentNotification>();
    notification->notificationType = SentNotificationType::TournamentRewards;
    notification->notificationId = run.resultId;
    TournamentRewardsNotificationTO& result = notification->tournamentRewardsNotificationTO.Ensure();
    result.metaGameId = run.metaGameId;
    result.position = position;
    result.metaGameInitialEndTime = run.endTime;
    result.rewards = prizes;
    return notification;
}

// All members of a tribe get what its place among the others earns. No prize is no news.
Shared<SentNotification> ResultOfTribes(const OfflineGame& game, const RankedRun& run) {
    const InventedTribes others(game.config, run.endTime - 1);
    const int own = others.Find(game.Core().playerTribeInfo->tribeId);
    const int64_t gathered = own < 0 ? 0 : others.Head(own)->xpTournament;  // also since the player was last here
    const int64_t points = std::max<int64_t>(run.points, gathered);
    int32_t position = 1;
    for (int number = 0; number < Sailors::Tribes; ++number) {
        position += number != own && others.Head(number)->xpTournament > points;
    }
    const TournamentRewards* row = RowFor(TribeSeasons(game).tournamentRewards, position);
    if (!row) return nullptr;
    return ResultOf(run, position, game.config.GetRewardKeyCurrencyAmounts(row->rewardKeys, game.LandNumber()));
}

Shared<SentNotification> ResultOf(const OfflineGame& game, const RankedRun& run) {
    if (run.metaGameId == TribeSeasons(game).tournamentId) return ResultOfTribes(game, run);
    const MetaGameTemplate* event = game.config.GetMetaGameById(run.metaGameId);
    const auto behaviour = event ? MetaGame::Of(*event) : nullptr;
    const ITournamentMetaGame* tournament = behaviour ? behaviour->AsTournament() : nullptr;
    if (!tournament) return nullptr;
    const Shared<RespGetLeaderboard> board = FinalBoard(game, run, *tournament);
    if (board->playerPosition < 1) return nullptr;
    const bool arePrizesPaid =
        static_cast<int64_t>(board->leaderboard->players.size()) >= tournament->GetMinPlayersToPayRewards();
    return ResultOf(run, board->playerPosition,
                    arePrizesPaid ? PrizesForPlace(game, *event, board->playerPosition) : CurrencyList());
}

// Another configuration may have moved the run's end: it is still the same one.
void Note(OfflineGame& game, const protobuf::Str& id, int64_t endTime, int64_t points) {
    const RankedRun* known = RunThatIsOn(game, id);
    const int32_t calledPlace = known ? int32_t{known->calledPlace} : 0;
    if (known && known->endTime != endTime) RunsOf(game).Erase(known->resultId);
    RankedRun& run = RunsOf(game).Ensure(ResultId(id, endTime), &RankedRun::resultId);
    run.calledPlace = calledPlace;
    run.metaGameId = id;
    run.endTime = endTime;
    run.points = points;
    TournamentInfo& info = game.player.social->tournamentInfo.Ensure(id, &TournamentInfo::id);
    info.endTime = endTime;
    info.leaderboard = run.resultId;
    info.rewarded = run.calledPlace > 0;
}

void NoteTribeSeason(OfflineGame& game) {
    const TribeTournamentConfig& seasons = TribeSeasons(game);
    const TribeTO* tribe = std::as_const(game.player).tribeInfos.Find(game.Core().playerTribeInfo->tribeId);
    if (!seasons.enable || !tribe || tribe->tribeBasicInfo->xpTournament <= 0) return;
    const int64_t nextStart = tribe->tribeBasicInfo->xpTournamentEndTime;
    if (nextStart > 0 && nextStart <= game.nowMs) return;  // these are the last season's
    const TribeHelper::Season season = TribeHelper::SeasonOf(*tribe, seasons, game.nowMs);
    if (season.isOn) Note(game, seasons.tournamentId, season.countdownEnd, tribe->tribeBasicInfo->xpTournament);
}

void OnPrizesTaken(const ProcessTournamentRewardsAudit& audit, OfflineGame& game) {
    const Shared<const SentNotification> told = TakeAnswered(game, audit.notificationId);
    if (!told) return;
    const TournamentRewardsNotificationTO& result = *told->tournamentRewardsNotificationTO;
    NoteAsRewarded(game, result.metaGameId, result.metaGameInitialEndTime);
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
    const RankedRun* run = RunThatIsOn(game, event.id);
    return run ? int32_t{run->calledPlace} : 0;
}
int64_t PointsOfBingoPlace(const MetaGameTemplate& event, int64_t place) {
    const auto behaviour = MetaGame::Of(event);
    return behaviour->PointsOfFullCard() + behaviour->AsTournament()->EntriesPerLeaderboard() + 1 - place;
}
int32_t TakePlaceInBingo(OfflineGame& game, const MetaGameTemplate& event) {
    const auto behaviour = MetaGame::Of(event);
    const int32_t place = BoardOf(game, event.id, *behaviour->AsTournament())->playerPosition;
    NoteTournaments(game);
    if (RankedRun* run = RunThatIsOn(game, event.id)) {
        run->calledPlace = place;
        NoteAsRewarded(game, run->metaGameId, run->endTime);
    }
    return place;
}

void NoteTournaments(OfflineGame& game) {
    for (const MetaGameTemplate* event :
         MetaGameService::GetAllInProgressMetaGames(game.player, game.config, game.nowMs)) {
        const auto behaviour = MetaGame::Of(*event);
        const ITournamentMetaGame* tournament = behaviour->AsTournament();
        if (!tournament || !MetaGameService::IsPlayerInLeaderboard(*game.player.coreInfo, *tournament)) continue;
        const MetaGameProgress* run = game.Core().metaGameProgress.Find(event->id);
        const int64_t startTime = MetaGameService::GetStartTime(game.player, game.config, *event, game.nowMs);
        if (run && run->startTime < startTime) continue;  // until it has begun for the player, these are the last one's
        const int64_t endTime = MetaGameService::GetEndTime(game.player, game.config, *event, game.nowMs);
        if (endTime <= game.nowMs) continue;
        Note(game, event->id, endTime, AmountOf(game.Core(), tournament->GetTournamentCurrencyID()));
    }
    NoteTribeSeason(game);
}

std::vector<Shared<SentNotification>> TakeTournamentResults(OfflineGame& game) {
    std::vector<Shared<SentNotification>> results;
    if (!game.player.social) return results;
    for (const RankedRun& run : RunsOf(game)) {
        if (game.nowMs < run.endTime) continue;
        if (const Shared<SentNotification> result = run.calledPlace > 0 ? nullptr : ResultOf(game, run)) {
            KeepUntilAnswered(game, result);
            results.push_back(result);
        } else {
            NoteAsRewarded(game, run.metaGameId, run.endTime);  // nothing to tell of it
        }
        RunsOf(game).Erase(run.resultId);
    }
    return results;
}
