#include "social/boards/StandardLeaderBoard.h"

#include "app/GlobalContext.h"
#include "model/CurrencyHelper.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/profiles.h"
#include "schema/tournaments.h"
#include "social/base/LeaderboardService.h"
#include "social/base/TournamentById.h"
#include "social/boards/LeaderBoardElement.h"
#include "ui/widgets/lists/LongList.h"

UI_TEMPLATE(StandardLeaderBoard)

void StandardLeaderBoard::SetTournament(const MetaGameTemplate& event, int minPlayers) {
    tournamentId = event.id;
    m_minPlayersToPayRewards = minPlayers;
}
LeaderBoardScore StandardLeaderBoard::Score() const {
    const TournamentById tournament(globalContext->Config(), tournamentId);
    if (!tournament) return {CurrencyHelper::CurrencyTemplateId(CurrencyType::Stars)};
    return {std::string(tournament->GetTournamentCurrencyID()), tournament.Event().spritesheet.str()};
}
int StandardLeaderBoard::numPlayersInLeaderboard() const {
    return received ? static_cast<int>(received->players.size()) : 0;
}

void StandardLeaderBoard::ShowLeaderBoard(LeaderboardType type, Callback<int> playerPositionUpdated,
                                          Callback<const LeaderBoardTO&> playersUpdated) {
    if (hasInitialised) return RefreshLocalPlayer();
    hasInitialised = true;
    leaderboardType = type;
    onPlayerPositionUpdated = std::move(playerPositionUpdated);
    onPlayersInLeaderboardUpdated.Add(std::move(playersUpdated));
    LeaderboardService& service = *globalContext->leaderboardService;
    const auto listener = LeaderboardUpdateEvent::To<&StandardLeaderBoard::OnLeaderboardUpdated>(this);
    ShowWaiting();
    if (tournamentId.empty()) {
        service.AddListener(type, listener);
        OnLeaderboardUpdated(service.GetLeaderboardTO(type), service.GetPlayerPosition(type), 0);
    } else {
        service.AddTournamentListener(tournamentId, listener);
        OnLeaderboardUpdated(service.GetTournamentLeaderboardTO(tournamentId),
                             service.GetTournamentPlayerPosition(tournamentId), 0);
    }
    Ask();
}
void StandardLeaderBoard::Ask() {
    LeaderboardService& service = *globalContext->leaderboardService;
    if (const TournamentById tournament{globalContext->Config(), tournamentId}) {
        service.RefreshTournamentLeaderboard(tournament.Event(), false);
    } else {
        service.RefreshLeaderboard(leaderboardType);
    }
}

// The player's balance may have changed since the list came, so the player's place is worked out anew. The list is the
// service's own, so the service hears of the new place.
void StandardLeaderBoard::OnLeaderboardUpdated(const Shared<LeaderBoardTO>& list, int position, int) {
    if (!list) return;
    LeaderboardService& service = *globalContext->leaderboardService;
    received = list;
    m_localPlayerPosition = service.UpdateLeaderboardWithLocalPlayerIfNecessary(list, position, Score().currencyId);
    if (m_localPlayerPosition != position) {
        if (tournamentId.empty()) {
            service.UpdatePlayerPositionBaseOnNewPosition(leaderboardType, m_localPlayerPosition);
        } else {
            service.UpdateTournamentPlayerPositionBasedOnNewPosition(tournamentId, m_localPlayerPosition);
        }
    }
    const bool isOnList = bool(received->GetPlayerByPosition(m_localPlayerPosition));
    ShowRows(numPlayersInLeaderboard(), isOnList ? m_localPlayerPosition - 1 : -1);
    onPlayersInLeaderboardUpdated(*received);
    if (isOnList) onPlayerPositionUpdated(m_localPlayerPosition);
    if (numPlayersInLeaderboard() > 0) DisplayLocalPlayer();
}

void StandardLeaderBoard::DisplayLocalPlayer() {
    LeaderBoardElement* own = localPlayerElement.get();
    if (!own) return;
    isPinned = true;
    SetUp(*own, m_localPlayerPosition, PlayerService::CreatePlayerInfo(*globalContext->player));
}

void StandardLeaderBoard::FillRow(Object& row, int index) {
    const Shared<PlayerInfoTO> player = received->players.At(static_cast<size_t>(index));
    // The server may rank equal scores in another order.
    const bool isOwn = player->playerId == globalContext->player->playerId && m_localPlayerPosition > 0;
    auto& element = *row.Get<LeaderBoardElement>();
    element.InitDependencies(*globalContext);
    SetUp(element, isOwn ? m_localPlayerPosition : index + 1, player);
}

void StandardLeaderBoard::SetUp(LeaderBoardElement& row, int rank, const Shared<PlayerInfoTO>& player) {
    const LeaderBoardScore score = Score();
    row.Setup(rank, player, score,
              Callback<const std::string&>::To<&StandardLeaderBoard::OnLeaderboardElementClicked>(this));
    auto* rewarded = dynamic_cast<LeaderboardElementWithRewards*>(&row);
    if (!rewarded) return;
    const bool hasPoints = player->currencies.Find(score.currencyId) != nullptr;
    rewarded->SetCurrencySliderValue(AmountOf(player->currencies, score.currencyId), hasPoints ? maxScore : 0);
    rewarded->ShowRewards(GetRewardsForPosition(rank));
}

// The band that ends soonest at or after the place. One that reaches to the end of the board or beyond pays nothing.
CurrencyList StandardLeaderBoard::GetRewardsForPosition(int position) const {
    const TournamentById tournament(globalContext->Config(), tournamentId);
    if (!tournament || position < 1) return {};
    const bool alwaysPays = &tournament.Event().GetClass() == &FruitLottoTournamentMetaGameTemplate::Info;
    if (numPlayersInLeaderboard() < m_minPlayersToPayRewards && !alwaysPays) return {};
    const TournamentRewards* band = nullptr;
    int end = tournament->EntriesPerLeaderboard();
    for (const TournamentRewards& candidate : tournament->GetTournamentRewards()) {
        if (candidate.minPosition < position || candidate.minPosition >= end) continue;
        band = &candidate;
        end = candidate.minPosition;
    }
    if (!band) return {};
    const int land = MetaGameService::GetRewardLandNumber(tournamentId, *globalContext->player->coreInfo);
    return globalContext->Config().GetRewardKeyCurrencyAmounts(band->rewardKeys, land);
}
