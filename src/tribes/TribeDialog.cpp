#include "tribes/TribeDialog.h"

#include "model/Days.h"
#include "model/PlayerHelper.h"
#include "net/Enact.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "tribes/FindTribeScreen.h"
#include "tribes/PlayerTribeScreen.h"
#include "tribes/TribeMarket.h"
#include "tribes/TribeTipsPopup.h"

UI_TEMPLATE(TribeDialog, findTribeScreen, playerTribeScreen)
UI_CALLS(TribeDialog, OpenTipsPopup)

void TribeDialog::InitPage() {
    const auto refresh = Action::To<&TribeDialog::RefreshPages>(this);
    findTribeScreen->Init(*globalContext, refresh);
    playerTribeScreen->Init(*globalContext, refresh);
}

void TribeDialog::OpenTipsPopup() {
    auto* popup = globalContext->rootUI->Open<TribeTipsPopup>();
    if (playerTribeScreen->object->IsActive() && playerTribeScreen->IsTreeOpen()) popup->ShowWishTreeTab();
}

void TribeDialog::PlayerCurrencyChanged(CurrencyType currencyType) {
    if (currencyType == CurrencyType::TribeCoin) playerTribeScreen->ShowGains();
}

void TribeDialog::RefreshPages() {
    if (!IsPageActive()) return;
    BeginDayWhenDue(PlayersRecord(*globalContext));
    const PlayerCoreTO& core = *globalContext->Player().coreInfo;
    const GameConfig& config = globalContext->Config();
    const bool isMember = PlayerHelper::IsPlayerInTribe(core, config);
    findTribeScreen->object->SetActive(!isMember);
    playerTribeScreen->object->SetActive(isMember);
    const std::string before = std::exchange(playerTribeId, isMember ? core.playerTribeInfo->tribeId : "");
    if (isMember) {
        playerTribeScreen->Refresh();
    } else if (before.empty()) {
        findTribeScreen->ShowTribes();
    } else {
        findTribeScreen->RefreshCachedTribes();
    }
}
