#include "offline/Tournaments.h"

#include <charconv>
#include <set>

#include "model/MetaGameService.h"
#include "offline/Audits.h"
#include "schema/currency.h"
#include "schema/event_audits.h"
#include "schema/friends.h"
#include "schema/model_types.h"
#include "schema/social_requests.h"
#include "schema/tournaments.h"

using protobuf::Make;

namespace {

struct ToldResults {
    std::set<std::string> ids;
};

// The client begins the next run with new balances, perhaps before this one's place has been asked for: the points that
// count stand in the name of the board.
std::string BoardName(std::string_view eventId, int64_t endTime, int64_t points) {
    return std::string(eventId) + "/" + std::to_string(endTime) + "/" + std::to_string(points);
}
int64_t PointsOf(const TournamentInfo& info) {
    const std::string_view name = info.leaderboard;
    const std::string_view digits = name.substr(name.rfind('/') + 1);
    int64_t points = 0;
    std::from_chars(digits.data(), digits.data() + digits.size(), points);
    return points;
}
std::string ResultId(const TournamentInfo& info) {
    return "tournament/" + info.id.str() + "/" + std::to_string(info.endTime);
}

// As the board stood in its last moment.
Shared<RespGetLeaderboard> FinalBoard(const OfflineGame& game, const TournamentInfo& info,
                                      const ITournamentMetaGame& tournament) {
    Shared<PlayerTO> player = game.player.Clone();
    const std::string points(tournament.GetTournamentCurrencyID());
    player->coreInfo->currencies.Put(points, Make<CurrencyAmount>(points, PointsOf(info)));
    OfflineGame past{game.config, *player, game.memory, info.endTime - 1};
    ReqGetLeaderboard request;
    request.leaderboardType = LeaderboardType::Tournament;
    request.tournamentId = info.id;
    request.amount = tournament.EntriesPerLeaderboard();
    const auto answer = AnswerRequest(GameRequestType::GetLeaderboard, protobuf::MessageWriter::ToBytes(request), past);
    return answer ? protobuf::MessageReader::Read<RespGetLeaderboard>(*answer) : Make<RespGetLeaderboard>();
}

// The row with the best place that the player has still reached; null: none.
const TournamentRewards* RowFor(const ITournamentMetaGame& tournament, int32_t position) {
    const TournamentRewards* earned = nullptr;
    for (const TournamentRewards& row : tournament.GetTournamentRewards()) {
        const bool isReached = position > 0 && position <= row.minPosition;
        if (isReached && (!earned || row.minPosition < earned->minPosition)) earned = &row;
    }
    return earned;
}

Shared<SentNotification> ResultOf(const OfflineGame& game, const TournamentInfo& info) {
    const MetaGameTemplate* event = game.config.GetMetaGameById(info.id);
    const auto behaviour = event ? MetaGame::Of(*event) : nullptr;
    const ITournamentMetaGame* tournament = behaviour ? behaviour->AsTournament() : nullptr;
    if (!tournament) return nullptr;
    const Shared<RespGetLeaderboard> board = FinalBoard(game, info, *tournament);
    if (board->playerPosition < 1) return nullptr;
    Shared<SentNotification> notification = Make<SentNotification>();
    notification->notificationType = SentNotificationType::TournamentRewards;
    notification->notificationId = ResultId(info);
    TournamentRewardsNotificationTO& result = notification->tournamentRewardsNotificationTO.Ensure();
    result.metaGameId = info.id;
    result.position = board->playerPosition;
    result.metaGameInitialEndTime = info.endTime;
    const bool arePrizesPaid =
        static_cast<int64_t>(board->leaderboard->players.size()) >= tournament->GetMinPlayersToPayRewards();
    const TournamentRewards* row = arePrizesPaid ? RowFor(*tournament, result.position) : nullptr;
    if (!row) return notification;
    const int32_t land = MetaGameService::GetRewardLandNumber(info.id, *game.player.coreInfo);
    for (const CurrencyAmount& prize : game.config.GetRewardKeyCurrencyAmounts(row->rewardKeys, land)) {
        result.rewards.Add(prize.Clone());
    }
    return notification;
}

void OnPrizesTaken(const ProcessTournamentRewardsAudit& audit, OfflineGame& game) {
    for (TournamentInfo& info : game.player.social->tournamentInfo) {
        if (ResultId(info) == audit.notificationId) info.rewarded = true;
    }
}
OFFLINE_AUDIT(ProcessTournamentRewards, OnPrizesTaken)

}  // namespace

void NoteTournaments(OfflineGame& game) {
    for (const MetaGameTemplate* event :
         MetaGameService::GetAllInProgressMetaGames(game.player, game.config, game.nowMs)) {
        const auto behaviour = MetaGame::Of(*event);
        const ITournamentMetaGame* tournament = behaviour->AsTournament();
        if (!tournament || !MetaGameService::IsPlayerInLeaderboard(*game.player.coreInfo, *tournament)) continue;
        const int64_t endTime = MetaGameService::GetEndTime(game.player, game.config, *event, game.nowMs);
        if (endTime <= game.nowMs) continue;
        auto& infos = game.player.social->tournamentInfo;
        const TournamentInfo* known = infos.Find(event->id);
        if (known && known->endTime < game.nowMs && !known->rewarded) continue;  // its prizes come first
        Shared<TournamentInfo> info = Make<TournamentInfo>();
        info->id = event->id;
        info->endTime = endTime;
        const CurrencyAmount* points = game.player.coreInfo->currencies.Find(tournament->GetTournamentCurrencyID());
        info->leaderboard = BoardName(event->id, endTime, points ? points->amount : 0);
        infos.Put(event->id, info);
    }
}

std::vector<Shared<SentNotification>> TakeTournamentResults(OfflineGame& game) {
    std::vector<Shared<SentNotification>> results;
    if (!game.player.social) return results;
    std::set<std::string>& told = game.memory.Of<ToldResults>().ids;
    for (TournamentInfo& info : game.player.social->tournamentInfo) {
        if (info.rewarded || info.endTime <= 0 || game.nowMs < info.endTime) continue;
        if (!told.insert(ResultId(info)).second) continue;
        const Shared<SentNotification> result = ResultOf(game, info);
        if (result) {
            results.push_back(result);
        } else {
            info.rewarded = true;  // nothing to tell of it
        }
    }
    return results;
}
