// Who stands where: the player among the people of the offline game, in the place that their stars or points earn.
#include <span>

#include "model/CurrencyHelper.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "model/TribeHelper.h"
#include "offline/Answers.h"
#include "offline/InventedPlayers.h"
#include "offline/InventedTribes.h"
#include "offline/Tournaments.h"
#include "schema/currency_types.h"
#include "schema/events.h"
#include "schema/friends.h"
#include "schema/progress.h"
#include "schema/social_requests.h"
#include "schema/tribes.h"

using protobuf::Make;

namespace {

using Board = RespGetLeaderboard;

std::set<std::string> FriendsAndTribe(const PlayerTO& player) {
    std::set<std::string> ids(player.social->friends.begin(), player.social->friends.end());
    const TribeTO* tribe = player.tribeInfos.Find(player.coreInfo->playerTribeInfo->tribeId);
    if (!tribe) return ids;
    for (const TribeMemberTO& member : tribe->tribeMembers) ids.insert(member.playerId.str());
    return ids;
}

void RankByStars(Board& board, const ReqGetLeaderboard& request, const OfflineGame& game) {
    const std::string stars = CurrencyHelper::CurrencyTemplateId(CurrencyType::Stars);
    const Sailors sailors(game.config, game.nowMs);
    std::vector<Sailor> ranked = sailors.Everybody();
    // Friends and members of the tribe play on, also when somebody new has taken their number.
    for (const std::string& id : FriendsAndTribe(game.player)) {
        const std::optional<Sailor> known = sailors.Who(id);
        const bool isReplaced = known && ranked[known->number].career != known->career;
        if (isReplaced) ranked.push_back(*known);
    }
    if (request.leaderboardType == LeaderboardType::Country) {
        std::erase_if(ranked, [](const Sailor& sailor) { return !sailor.isFromHere; });
    }
    constexpr int kPlayer = -1;
    const Sailor player{.number = kPlayer, .stars = AmountOf(game.Core(), stars)};
    ranked.push_back(player);
    const auto isAhead = [](const Sailor& a, const Sailor& b) {
        return a.stars != b.stars ? a.stars > b.stars : a.number < b.number;
    };
    board.playerPosition = 1 + static_cast<int32_t>(std::ranges::count_if(
                                   ranked, [&](const Sailor& sailor) { return isAhead(sailor, player); }));
    const auto shown = std::clamp<ptrdiff_t>(request.amount, 0, std::ssize(ranked));  // only the first of thousands
    std::partial_sort(ranked.begin(), ranked.begin() + shown, ranked.end(), isAhead);
    for (const Sailor& sailor : std::span(ranked).first(static_cast<size_t>(shown))) {
        board.leaderboard->players.Add(sailor.number == kPlayer
                                           ? PlayerService::CreatePlayerInfoWithCloneCurrency(game.player, stars)
                                           : sailors.ProfileOf(sailor));
    }
}

// ---- Tournaments. Each run has others on the player's board, who gather points all the time that it lasts.

int64_t PointsForAllLevels(const MetaGame& game) {
    constexpr int64_t kWithoutLevels = 80;
    int64_t sum = 0;
    for (const MetaGameReward& level : game.GetAllRewards()) {
        for (const CurrencyAmount& cost : level.cost) sum += cost.amount;
    }
    return sum > 0 ? sum : kWithoutLevels;
}

void RankByPoints(Board& board, const ReqGetLeaderboard& request, OfflineGame& game) {
    const MetaGameTemplate* event = game.config.GetMetaGameById(request.tournamentId);
    const auto kind = event ? MetaGame::Of(*event) : nullptr;
    const ITournamentMetaGame* tournament = kind ? kind->AsTournament() : nullptr;
    if (!tournament) throw RequestRefused("there is no such tournament");
    const std::string points(tournament->GetTournamentCurrencyID());
    // Once the event is over, the run that the player was in: when a new player's first event ends, another run has its
    // place.
    const MetaGameProgress* last = game.IsRunning(*event) ? nullptr : game.Core().metaGameProgress.Find(event->id);
    const int64_t duringRun = last ? int64_t{last->startTime} : game.nowMs;
    const int64_t start = MetaGameService::GetStartTime(game.player, game.config, *event, duringRun);
    const int64_t end = MetaGameService::GetEndTime(game.player, game.config, *event, duringRun);
    if (request.getEndTime) board.leaderboard->endTime = end;
    const double passed = std::clamp(
        static_cast<double>(game.nowMs - start) / static_cast<double>(std::max<int64_t>(end - start, 1)), 0., 1.);
    const auto most = static_cast<double>(PointsForAllLevels(*kind));
    const Sailors sailors(game.config, game.nowMs);
    const bool isOnBoard = MetaGameService::IsPlayerInLeaderboard(*game.player.coreInfo, *tournament);
    auto& players = board.leaderboard->players;
    constexpr int32_t kMostEntries = 1000;  // whatever a configuration may say
    const int32_t entries = std::min({int32_t{request.amount}, tournament->EntriesPerLeaderboard(), kMostEntries});
    for (int i = 1; i < entries; ++i) {  // one place is the player's, also before the first point
        const int64_t run = start / 1000 * 100 + i;
        const double effort = std::pow(Sailors::Chance(run, 1), 2);  // few do much
        Shared<PlayerInfoTO> rival =
            sailors.ProfileOf(sailors.At(static_cast<int>(Sailors::Count * Sailors::Chance(run, 2))));
        rival->currencies.Ensure(points, &CurrencyAmount::currencyTemplateId).amount =
            1 + static_cast<int64_t>(most * 0.8 * effort * passed);
        players.Add(rival);
    }
    const auto pointsOf = [&](const protobuf::AnyShared& player) -> auto& {
        return static_cast<PlayerInfoTO&>(*player.Get()).currencies.Find(points)->amount;
    };
    std::ranges::stable_sort(players.elements, [&](const auto& a, const auto& b) { return pointsOf(a) > pointsOf(b); });
    const int32_t calledPlace = PlaceInBingo(game, *event);
    const int32_t fullCard = kind->PointsOfFullCard();
    int64_t place = 0;
    for (const protobuf::AnyShared& rival : players.elements) {
        if (++place == calledPlace) ++place;
        if (fullCard > 0 && pointsOf(rival) >= fullCard) pointsOf(rival) = PointsOfBingoPlace(*event, place);
    }
    if (!isOnBoard) return;
    const Shared<PlayerInfoTO> player = PlayerService::CreatePlayerInfoWithCloneCurrency(game.player, points);
    const int64_t owned = player->currencies.Find(points)->amount;
    const auto isAhead = [&](const auto& rival) { return pointsOf(rival) >= owned; };
    const auto below = std::ranges::partition_point(players.elements, isAhead);
    const auto called = players.elements.begin() + std::min<ptrdiff_t>(calledPlace - 1, std::ssize(players.elements));
    const auto own = players.elements.insert(calledPlace > 0 ? called : below, player);
    board.playerPosition = static_cast<int32_t>(own - players.elements.begin()) + 1;
}

// ---- Tribes

void RankTribes(Board& board, const ReqGetLeaderboard& request, const OfflineGame& game) {
    const InventedTribes tribes(game.config, game.nowMs);
    std::vector<Shared<TribeTO>> ranked;
    for (int number = 0; number < Sailors::Tribes; ++number) {
        Shared<TribeTO> tribe = Make<TribeTO>();
        tribe->tribeBasicInfo = tribes.Head(number);
        tribe->tribeId = tribe->tribeBasicInfo->tribeId;
        ranked.push_back(tribe);
    }
    const protobuf::Str own = game.Core().playerTribeInfo->tribeId;
    if (const TribeTO* tribe = own.empty() ? nullptr : game.player.tribeInfos.Find(own)) {
        std::erase_if(ranked, [&own](const auto& other) { return other->tribeId == own; });
        ranked.push_back(tribe->Clone());
        ranked.back()->tribeBasicInfo = TribeHelper::HeadNow(*tribe, game.player);
    }
    const bool byPoints = request.leaderboardType == LeaderboardType::TribeXp;
    std::ranges::stable_sort(ranked, [byPoints](const Shared<TribeTO>& a, const Shared<TribeTO>& b) {
        return byPoints ? a->tribeBasicInfo->xpTournament > b->tribeBasicInfo->xpTournament
                        : a->tribeBasicInfo->starSum > b->tribeBasicInfo->starSum;
    });
    for (size_t i = 0; i < ranked.size(); ++i) {
        if (!own.empty() && ranked[i]->tribeId == own) board.tribePosition = static_cast<int32_t>(i) + 1;
        if (static_cast<int64_t>(i) < request.amount) board.leaderboard->tribes.Add(ranked[i]);
    }
}

}  // namespace

Shared<Board> AnswerLeaderboard(const ReqGetLeaderboard& request, OfflineGame& game) {
    Shared<Board> board = Make<Board>();
    board->leaderboard = Make<LeaderBoardTO>();
    switch (request.leaderboardType) {
        case LeaderboardType::Tournament:
            RankByPoints(*board, request, game);
            break;
        case LeaderboardType::TribeStar:
        case LeaderboardType::TribeXp:
            RankTribes(*board, request, game);
            break;
        default:
            RankByStars(*board, request, game);
    }
    for (PlayerInfoTO& player : board->leaderboard->players) NameTribe(player, game);
    return board;
}
OFFLINE_ANSWER(GetLeaderboard, AnswerLeaderboard)
