#include "game/slot/SlotsDialogOpener.h"

#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "engine/core/DateUtils.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "schema/ads.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "shop/AdService.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/GameLogicHandler.h"
#include "ui/main/NavigationBar.h"
#include "ui/widgets/displays/TimeDisplays.h"

UI_TEMPLATE(SlotsDialogOpener, notificationObj, lockObject, freeSlotSpinTimer, spinsText, freeSlotSpinTimeDisplay)

void SlotsDialogOpener::InitDialogOpener() {
    button = &object->GetInParents<NavigationBarButton>()->Button();
    button.get()->onDisabledClick.Add<&SlotsDialogOpener::OnLockedClicked>(this);
    freeSlotSpinTimeDisplay->Init(0, *globalContext);
    freeSlotSpinTimeDisplay->onTimeEnded.Set(Action::To<&SlotsDialogOpener::GiveFreeSpins>(this));
    Refresh();
}

void SlotsDialogOpener::Unlock() {
    unlocked = true;
    const auto& free = globalContext->Config().root->freeSlotSpinConfig;
    if (!free) return;
    const int64_t next = globalContext->player->gameData->lastClaimedFreeSlotSpins +
                         DateUtils::MinutesToMillis(free->minutesBetweenFreeSpinsRewarded);
    freeSlotSpinTimeDisplay->ResetEndTime(next);
    if (next < globalContext->serverTime->NowMs()) GiveFreeSpins();
}
void SlotsDialogOpener::GiveFreeSpins() {
    if (!unlocked) return;
    const int64_t next = globalContext->gameLogicHandler->GiveFreeSlotSpins();
    if (next > 0) freeSlotSpinTimeDisplay->ResetEndTime(next);
    Refresh();
}

void SlotsDialogOpener::Refresh() {
    PlayerCoreTO& core = *globalContext->player->coreInfo;
    if (!unlocked && PlayerHelper::IsSlotMachineUnlocked(core, globalContext->Config())) Unlock();
    lockObject->SetActive(!unlocked);
    button.get()->SetInteractable(unlocked);
    const int64_t spins = globalContext->playerCurrencyService->GetShownAmount(core, CurrencyType::Spins);
    const MainDialog* main = globalContext->rootUI->GetMainDialog();
    const bool isOpen = main && main->CurrentPageType() == MainDialogPageType::SlotMachine;
    notificationObj->SetActive(unlocked && (spins > 0 || HasVideo(*globalContext)) && !isOpen);
    const auto& free = globalContext->Config().root->freeSlotSpinConfig;
    freeSlotSpinTimer->SetActive(unlocked && free && spins < free->maxFreeSlotSpins);
    spinsText->SetText(spins > 99 ? "99+" : spins > 0 ? std::to_string(spins) : "!");
}

bool SlotsDialogOpener::HasVideo(const GlobalContext& context) {
    return !context.adService->HadNoVideo() &&
           PlayerService::DoesPlayerHaveAdWatchProductsAvailableWithCurrency(
               *context.player, context.Config(), context.serverTime->NowMs(), CurrencyType::Spins);
}

void SlotsDialogOpener::OnLockedClicked() {
    MainDialog* main = globalContext->rootUI->GetMainDialog();
    if (!main) return;
    main->ShowMessage(
        Translate("MainMenu_SlotMachineLocked", globalContext->Config().root->newPlayerConfig->levelThatSlotsUnlocks));
}
