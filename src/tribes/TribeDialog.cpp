#include "tribes/TribeDialog.h"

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
#include "tribes/base/WishTreeActions.h"
#include "ui/MainDialog.h"
#include "ui/main/MenuEntry.h"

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
    } else {
        before.empty() ? findTribeScreen->ShowTribes() : findTribeScreen->RefreshCachedTribes();
    }
}

MENU_ENTRY(tribeButton,
           {.label = "MainMenu_Tribe",
            .unlockLand = [](const RootConfig& root) { return root.tribeConfig->requiredLandLevel; },
            .lockedMessage = "Tribe_UnlockLevel",
            .count = [](GlobalContext& context) -> int {
                const Shared<const TribeTO> tribe = WishTreeActions::OwnTribe(context);
                return tribe && tribe->HasAnyPendingApplications(context.player->playerId);
            },
            .open =
                [](GlobalContext& context) { context.rootUI->GetMainDialog()->SetPage(MainDialogPageType::Tribe); }})
