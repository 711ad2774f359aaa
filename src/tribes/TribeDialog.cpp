#include "tribes/TribeDialog.h"

#include "app/LocalisationRepository.h"
#include "engine/ui/Widgets.h"
#include "model/Days.h"
#include "model/PlayerHelper.h"
#include "net/Enact.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/tribes.h"
#include "tribes/FindTribeScreen.h"
#include "tribes/PlayerTribeScreen.h"
#include "tribes/TribeMarket.h"
#include "tribes/TribeTipsPopup.h"

UI_TEMPLATE(TribeDialog, findTribeScreen, playerTribeScreen, lockedScreen, lockedText)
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
    const bool isUnlocked = PlayerHelper::IsTribesUnlocked(core, config);
    const bool isMember = PlayerHelper::IsPlayerInTribe(core, config);
    lockedScreen->SetActive(!isUnlocked);
    findTribeScreen->object->SetActive(isUnlocked && !isMember);
    playerTribeScreen->object->SetActive(isMember);
    const std::string before = std::exchange(playerTribeId, isMember ? core.playerTribeInfo->tribeId : "");
    if (isMember) {
        playerTribeScreen->Refresh();
    } else if (isUnlocked) {
        before.empty() ? findTribeScreen->ShowTribes() : findTribeScreen->RefreshCachedTribes();
    } else {
        lockedText->SetText(globalContext->localisation->GetFormattedTranslation(
            "Tribe_UnlockLevel", config.root->tribeConfig->requiredLandLevel));
    }
}
