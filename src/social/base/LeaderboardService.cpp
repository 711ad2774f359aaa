#include "social/base/LeaderboardService.h"

#include "app/GameLogger.h"
#include "app/GameRpcService.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "model/CurrencyHelper.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "net/BackEndServiceCommand.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/profiles.h"
#include "schema/social.h"
#include "schema/social_requests.h"
#include "schema/tribe.h"
#include "schema/tribes.h"
#include "social/base/PromptNews.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

namespace {

const std::string& Stars() {
    static const std::string id = CurrencyHelper::CurrencyTemplateId(CurrencyType::Stars);
    return id;
}

int IndexOf(const LeaderBoardTO& leaderboard, std::string_view playerId) {  // -1: not among them
    for (size_t i = 0; i < leaderboard.players.size(); ++i) {
        if (leaderboard.players[i].playerId == playerId) return static_cast<int>(i);
    }
    return -1;
}

void SortByAmount(LeaderBoardTO& leaderboard, const std::string& currencyId) {
    auto& players = leaderboard.players.elements;
    std::stable_sort(players.begin(), players.end(), [&](const auto& a, const auto& b) {
        return AmountOf(static_cast<const PlayerInfoTO&>(*a.Get()).currencies, currencyId) >
               AmountOf(static_cast<const PlayerInfoTO&>(*b.Get()).currencies, currencyId);
    });
}

template <class Boards, class Key>
const CachedLeaderboardInfo* Find(const Boards& boards, const Key& key) {
    const auto found = boards.find(key);
    return found == boards.end() ? nullptr : &found->second;
}

}  // namespace

LeaderboardService::LeaderboardService(GlobalContext& context) : globalContext(context) {
    context.coroutineRepository->StartRoutine(RefreshFromTimeToTime());
}

bool LeaderboardService::HasBoard(LeaderboardType type) const {
    switch (type) {
        case LeaderboardType::Country:
        case LeaderboardType::Global:
        case LeaderboardType::TribeStar:
            return true;
        case LeaderboardType::TribeXp:
            return globalContext.Config().root->tribeConfig->tribeTournamentConfig->enable;
        default:
            return false;
    }
}

// ---- From time to time

// Begins once the login is over and the player is on the main screen.
Routine LeaderboardService::RefreshFromTimeToTime() {
    while (!globalContext.player || !globalContext.rootUI || !globalContext.rootUI->GetMainDialog()) {
        co_await Wait{0.2};
    }
    while (true) {
        const Shared<RootConfig> rules = globalContext.Config().root;
        const int64_t interval = std::max(RefreshIntervalMSDefault, rules->leaderboardRefreshIntervalMS);
        const double pause =
            std::max(WaitTimeBetweenCommandsSecondsDefault, rules->leaderboardWaitTimeBetweenCommandsSeconds);
        for (const LeaderboardType type : {LeaderboardType::Country, LeaderboardType::Global,
                                           LeaderboardType::TribeStar, LeaderboardType::TribeXp}) {
            if (!HasBoard(type) || !IsOlderThan(Find(cachedLeaderboards, type), interval)) continue;
            RefreshLeaderboard(type);
            co_await Wait{pause};
        }
        std::vector<std::string> ids;  // the configuration may be replaced on the way
        for (const MetaGameTemplate* event : MetaGameService::GetAllTournamentMetaGames(globalContext.Config())) {
            ids.emplace_back(event->id);
        }
        for (const std::string& id : ids) {
            const GameConfig& config = globalContext.Config();
            const MetaGameTemplate* event = config.GetMetaGameById(id);
            const bool isDue = event &&
                               MetaGameService::IsInProgress(*globalContext.player, config, *event,
                                                             globalContext.serverTime->NowMs()) &&
                               IsOlderThan(Find(cachedTournamentLeaderboards, id), interval);
            if (!isDue) continue;
            RefreshTournamentLeaderboard(*event, false);
            co_await Wait{pause};
        }
        co_await Wait{1};
    }
}

bool LeaderboardService::IsOlderThan(const CachedLeaderboardInfo* board, int64_t ageMs) const {
    return !board || globalContext.serverTime->NowMs() - ageMs >= board->lastUpdateTime;
}
std::string LeaderboardService::OwnTribeAndSeason() const {
    const PlayerTO& player = globalContext.Player();
    const protobuf::Str& id = player.coreInfo->playerTribeInfo->tribeId;
    const TribeTO* tribe = player.tribeInfos.Find(id);
    return tribe ? id + " " + std::to_string(tribe->tribeBasicInfo->xpTournamentEndTime) : id.str();
}
bool LeaderboardService::MayAskAgain(const CachedLeaderboardInfo& board) const {
    if (board.tribe != OwnTribeAndSeason()) return bool(globalContext.gameRpcService);
    const auto asked = board.asked.lock();
    const bool isOnItsWay = asked && !asked->IsOver();
    const int interval =
        std::max(MinUpdateIntervalMSDefault, globalContext.Config().root->leaderboardMinUpdateIntervalMS);
    return !isOnItsWay && IsOlderThan(&board, interval) && globalContext.gameRpcService;
}

void LeaderboardService::Ask(CachedLeaderboardInfo& board, const std::shared_ptr<BackEndServiceCommand>& command) {
    board.asked = command;
    // The place in the last season, or of a tribe that the player has left, says nothing of the new one.
    if (std::exchange(board.tribe, OwnTribeAndSeason()) != OwnTribeAndSeason()) board.tribePosition = 0;
    globalContext.gameRpcService->ExecuteCmd(command);
}
void LeaderboardService::Store(CachedLeaderboardInfo& board, const RespGetLeaderboard& answer, int playerPosition) {
    board.leaderboardTO = answer.leaderboard;
    board.tribePosition = answer.tribePosition;
    board.playerPosition = playerPosition;
    board.lastUpdateTime = globalContext.serverTime->NowMs();
    board.onUpdated(board.leaderboardTO, playerPosition, answer.tribePosition);
}

void LeaderboardService::ForgetBoards() {
    const auto forget = [](auto& boards) {
        for (auto& [id, board] : boards) board = {.onUpdated = std::move(board.onUpdated)};
    };
    forget(cachedLeaderboards);
    forget(cachedTournamentLeaderboards);
}

// ---- The world, the country, the tribes

void LeaderboardService::RefreshLeaderboard(LeaderboardType type) {
    if (!HasBoard(type)) return;
    CachedLeaderboardInfo& board = cachedLeaderboards[type];
    if (!MayAskAgain(board)) return;
    const auto command = std::make_shared<GetLeaderboardCommand>();
    command->request.leaderboardType = type;
    command->request.amount = globalContext.Config().root->leaderboardConfig->maxPlayersInSingleRequest;
    command->onResponse = {this, [this, type](const Shared<RespGetLeaderboard>& answer) {
                               const int position = UpdateLeaderboardWithLocalPlayerIfNecessary(
                                   answer->leaderboard, answer->playerPosition, Stars());
                               NotifyPositionChange(type, position);  // compares it with the one that is still known
                               Store(cachedLeaderboards[type], *answer, position);
                           }};
    Ask(board, command);
}

void LeaderboardService::AddListener(LeaderboardType type, LeaderboardUpdateEvent listener) {
    if (HasBoard(type)) cachedLeaderboards[type].onUpdated.Add(std::move(listener));
}
void LeaderboardService::RemoveListener(LeaderboardType type, const LeaderboardUpdateEvent& listener) {
    if (const auto board = cachedLeaderboards.find(type); board != cachedLeaderboards.end()) {
        board->second.onUpdated.Remove(listener);
    }
}
Shared<LeaderBoardTO> LeaderboardService::GetLeaderboardTO(LeaderboardType type) const {
    const CachedLeaderboardInfo* board = Find(cachedLeaderboards, type);
    return board ? board->leaderboardTO : Shared<LeaderBoardTO>();
}
int LeaderboardService::GetPlayerPosition(LeaderboardType type) const {
    const CachedLeaderboardInfo* board = Find(cachedLeaderboards, type);
    return board ? board->playerPosition : 0;
}
int LeaderboardService::GetTribePosition(LeaderboardType type) const {
    const CachedLeaderboardInfo* board = Find(cachedLeaderboards, type);
    return board && board->tribe == OwnTribeAndSeason() ? board->tribePosition : 0;
}

void LeaderboardService::MovePlayer(CachedLeaderboardInfo& board, int newPosition) {
    const Shared<PlayerInfoTO> player =
        board.leaderboardTO ? board.leaderboardTO->GetPlayerByPosition(board.playerPosition) : Shared<PlayerInfoTO>();
    board.playerPosition = newPosition;
    if (!player) return;
    auto& players = board.leaderboardTO->players;
    players.Erase(static_cast<size_t>(IndexOf(*board.leaderboardTO, player->playerId)));
    const int last = static_cast<int>(players.size());
    players.elements.insert(players.elements.begin() + std::clamp(newPosition - 1, 0, last), player);
}
void LeaderboardService::UpdatePlayerPosition(LeaderboardType type, int newPosition) {
    if (HasBoard(type)) MovePlayer(cachedLeaderboards[type], newPosition);
}
void LeaderboardService::UpdatePlayerPositionBaseOnNewPosition(LeaderboardType type, int newPosition) {
    if (HasBoard(type)) cachedLeaderboards[type].playerPosition = newPosition;
}
void LeaderboardService::UpdateTribePosition(LeaderboardType type, int newPosition) {
    if (HasBoard(type)) cachedLeaderboards[type].tribePosition = newPosition;
}

// ---- Tournaments

void LeaderboardService::RefreshTournamentLeaderboard(const MetaGameTemplate& metaGame, bool forceToRefresh,
                                                      Action onRefreshed) {
    const auto game = MetaGame::Of(metaGame);
    const ITournamentMetaGame* tournament = game->AsTournament();
    if (!tournament || tournament->EntriesPerLeaderboard() < 1 || !globalContext.gameRpcService) return;
    const std::string id = metaGame.id.str();
    CachedLeaderboardInfo& board = cachedTournamentLeaderboards[id];
    if (!forceToRefresh && !MayAskAgain(board)) return;
    const auto command = std::make_shared<GetLeaderboardCommand>();
    command->request.leaderboardType = LeaderboardType::Tournament;
    command->request.amount = tournament->EntriesPerLeaderboard();
    command->request.tournamentId = id;
    command->request.getEndTime =
        tournament->RequestEndTime(*globalContext.player, globalContext.Config(), globalContext.serverTime->NowMs());
    const std::string currencyId(tournament->GetTournamentCurrencyID());
    command->onResponse = {this, [this, id, currencyId, onRefreshed](const Shared<RespGetLeaderboard>& answer) {
                               TournamentInfo* known = globalContext.player->social->tournamentInfo.Find(id);
                               const int64_t endTime = answer->leaderboard ? answer->leaderboard->endTime : 0;
                               if (known && endTime != 0) known->endTime = endTime;
                               const int position = UpdateLeaderboardWithLocalPlayerIfNecessary(
                                   answer->leaderboard, answer->playerPosition, currencyId);
                               Store(cachedTournamentLeaderboards[id], *answer, position);
                               onRefreshed();
                           }};
    Ask(board, command);
}

void LeaderboardService::AddTournamentListener(const std::string& metaGameId, LeaderboardUpdateEvent listener) {
    cachedTournamentLeaderboards[metaGameId].onUpdated.Add(std::move(listener));
}
void LeaderboardService::RemoveTournamentListener(const std::string& metaGameId,
                                                  const LeaderboardUpdateEvent& listener) {
    const auto board = cachedTournamentLeaderboards.find(metaGameId);
    if (board != cachedTournamentLeaderboards.end()) board->second.onUpdated.Remove(listener);
}
Shared<LeaderBoardTO> LeaderboardService::GetTournamentLeaderboardTO(const std::string& metaGameId) const {
    const CachedLeaderboardInfo* board = Find(cachedTournamentLeaderboards, metaGameId);
    return board ? board->leaderboardTO : Shared<LeaderBoardTO>();
}
int LeaderboardService::GetTournamentPlayerPosition(const std::string& metaGameId) const {
    const CachedLeaderboardInfo* board = Find(cachedTournamentLeaderboards, metaGameId);
    return board ? board->playerPosition : 0;
}
void LeaderboardService::UpdateTournamentPlayerPosition(const std::string& metaGameId, int newPosition) {
    const auto board = cachedTournamentLeaderboards.find(metaGameId);
    if (board != cachedTournamentLeaderboards.end()) MovePlayer(board->second, newPosition);
}
void LeaderboardService::UpdateTournamentPlayerPositionBasedOnNewPosition(const std::string& metaGameId,
                                                                          int newPosition) {
    const auto board = cachedTournamentLeaderboards.find(metaGameId);
    if (board != cachedTournamentLeaderboards.end()) board->second.playerPosition = newPosition;
}

// ---- The player's own place

bool LeaderboardService::PlayerShouldBelongToLeaderboardButLeaderboardNotInclude(const LeaderBoardTO& leaderboard,
                                                                                 const std::string& currencyId) const {
    const PlayerTO& player = *globalContext.player;
    return currencyId != Stars() && AmountOf(PlayerService::CreatePlayerInfo(player)->currencies, currencyId) > 0 &&
           IndexOf(leaderboard, player.playerId) < 0;
}

int LeaderboardService::UpdateLeaderboardWithLocalPlayerIfNecessary(Shared<LeaderBoardTO> leaderboard,
                                                                    int playerPosition,
                                                                    const std::string& currencyId) const {
    if (!leaderboard) return 0;
    const PlayerTO& player = *globalContext.player;
    const Shared<PlayerInfoTO> current = PlayerService::CreatePlayerInfoWithCloneCurrency(player, currencyId);
    const bool isMissing = PlayerShouldBelongToLeaderboardButLeaderboardNotInclude(*leaderboard, currencyId);
    if (isMissing) {
        GameLogger::Debug("LeaderboardContainCurrentPlayer false");
        leaderboard->players.Add(current);
    } else {
        const int index = IndexOf(*leaderboard, player.playerId);
        const bool isRanked = playerPosition > 0 && index >= 0;
        if (!isRanked) return playerPosition;
        const size_t place = static_cast<size_t>(index);
        const int64_t shown = AmountOf(leaderboard->players[place].currencies, currencyId);
        if (shown == AmountOf(current->currencies, currencyId)) return playerPosition;
        leaderboard->players.elements[place] = current;
    }
    SortByAmount(*leaderboard, currencyId);
    const int position = IndexOf(*leaderboard, player.playerId) + 1;
    if (isMissing) {
        GameLogger::Debug("LeaderboardContainCurrentPlayer false: playerPosition " + std::to_string(position));
    }
    return position;
}

int LeaderboardService::GetNotificationThresholdForPosition(int position) const {
    int reached = -1;
    const LeaderboardConfig& rules = *globalContext.Config().root->leaderboardConfig;
    for (const int32_t threshold : rules.positionNotificationThresholds) {  // the largest first
        if (threshold < position) break;
        reached = threshold;
    }
    return reached;
}

void LeaderboardService::NotifyPositionChange(LeaderboardType type, int newPosition) const {
    const int oldPosition = GetPlayerPosition(type);
    const int newBand = GetNotificationThresholdForPosition(newPosition);
    const bool hasClimbed = newBand > 0 && newBand < GetNotificationThresholdForPosition(oldPosition);
    if (oldPosition < 1 || !hasClimbed) return;
    EventInfo news;
    news.playerInfo = PlayerService::CreatePlayerInfo(*globalContext.player);
    news.time = globalContext.serverTime->NowMs();
    news.eventType = EventType::LeaderboardAdvancement;
    news.amount = newBand;
    news.leaderboardType = type;
    PromptNews(globalContext, news);
}
