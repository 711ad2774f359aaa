#include "social/boards/TribeLeaderBoard.h"

#include "app/GlobalContext.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerHelper.h"
#include "model/TribeHelper.h"
#include "schema/currency_types.h"
#include "social/base/LeaderboardService.h"
#include "ui/widgets/displays/TribeInfoDisplay.h"

UI_TEMPLATE(TribeLeaderboardElement, tribeInfoDisplay)
UI_TEMPLATE(TribeLeaderBoard, noTribe)

void TribeLeaderboardElement::Setup(int rank, const TribeBasicInfo& tribe, LeaderboardType type, bool isOwn,
                                    Action whenClicked) {
    tribeInfoDisplay->InitDependencies(*globalContext);
    tribeInfoDisplay->Init(tribe);
    SetRank(rank, isOwn);
    const bool byStars = type == LeaderboardType::TribeStar;
    SetScore(CurrencyAmount(CurrencyHelper::CurrencyTemplateId(byStars ? CurrencyType::Stars : CurrencyType::TribeCoin),
                            byStars ? tribe.starSum : tribe.xpTournament),
             "CommonUI");
    SetClick(std::move(whenClicked));
}

bool TribeLeaderBoard::IsInTribe() const {
    return PlayerHelper::IsPlayerInTribe(*globalContext->player->coreInfo, globalContext->Config());
}
const TribeTO* TribeLeaderBoard::OwnTribe() const {
    const PlayerTO& player = *globalContext->player;
    if (!IsInTribe()) return nullptr;
    return player.tribeInfos.Find(player.coreInfo->playerTribeInfo->tribeId);
}

void TribeLeaderBoard::ShowLeaderBoard(LeaderboardType type) {
    if (hasInitialised) return;
    hasInitialised = true;
    leaderboardType = type;
    LeaderboardService& service = *globalContext->leaderboardService;
    service.AddListener(type, LeaderboardUpdateEvent::To<&TribeLeaderBoard::OnLeaderboardUpdated>(this));
    ShowWaiting();
    noTribe->SetActive(!IsInTribe());
    OnLeaderboardUpdated(service.GetLeaderboardTO(type), service.GetPlayerPosition(type),
                         service.GetTribePosition(type));
    AskAgain();
}
void TribeLeaderBoard::AskAgain() {
    globalContext->leaderboardService->RefreshLeaderboard(leaderboardType);
}

void TribeLeaderBoard::OnLeaderboardUpdated(const Shared<LeaderBoardTO>& list, int playerPosition, int tribePosition) {
    if (!list) return;
    received = list;
    m_localPlayerPosition = playerPosition;
    m_localTribePosition = tribePosition;
    const int count = static_cast<int>(received->tribes.size());
    ShowRows(count, tribePosition <= count ? tribePosition - 1 : -1);
    DisplayLocalPlayer();
}

void TribeLeaderBoard::DisplayLocalPlayer() {
    const TribeTO* tribe = OwnTribe();
    noTribe->SetActive(!IsInTribe());
    auto* own = dynamic_cast<TribeLeaderboardElement*>(localPlayerElement.get());
    if (!own) return;
    isPinned = tribe != nullptr;
    if (tribe) {
        own->Setup(m_localTribePosition, *TribeHelper::HeadNow(*tribe, *globalContext->player), leaderboardType, true);
    }
}

void TribeLeaderBoard::FillRow(Object& row, int index) {
    const TribeTO& tribe = received->tribes[index];
    auto& element = *row.Get<TribeLeaderboardElement>();
    element.InitDependencies(*globalContext);
    const bool isOwn = tribe.tribeId == globalContext->Player().coreInfo->playerTribeInfo->tribeId;
    const TribeTO* own = isOwn ? OwnTribe() : nullptr;
    element.Setup(index + 1, own ? *TribeHelper::HeadNow(*own, *globalContext->player) : *tribe.tribeBasicInfo,
                  leaderboardType, isOwn);
}
