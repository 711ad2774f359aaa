// What the slot page shows around the reels: spins, when the next ones come, whom a fight will meet.
#include "app/GameRpcService.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "engine/core/DateUtils.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "game/combat/TargetPlayerDisplay.h"
#include "game/slot/SlotMachineBetControls.h"
#include "game/slot/SlotMachineMiniGameDialog.h"
#include "game/slot/SlotMachineTipsPopup.h"
#include "game/slot/SlotsDialogOpener.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "schema/ads.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"
#include "shop/MiniGameShop.h"
#include "tutorial/TutorialProgress.h"
#include "ui/MainDialog.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/rewards/ShowRewards.h"
#include "ui/widgets/controls/PointerEventCustomButton.h"
#include "ui/widgets/displays/SliderController.h"
#include "ui/widgets/displays/TimeDisplays.h"
#include "ui/widgets/guides/TutorialPointer.h"
#include "ui/widgets/looks/GraphicChanger.h"

namespace {
constexpr const char* kUsedAllSpins = "UsedAllSpins";
}

void SlotMachineMiniGameDialog::InitDisplays() {
    tipsButton->SetAction<&SlotMachineMiniGameDialog::OpenTipsPopup>(this);
    miniShopButton->SetAction<&SlotMachineMiniGameDialog::OpenShop>(this);
    betControls->onBetChanged.Add<&SlotMachineMiniGameDialog::ShowBet>(this);
    betControls->Refresh();
    extraSpinsCurrencyDisplay->InitDependencies(*globalContext);
    playerSpinsDisplay->Init(ShownSpins(), MaxSpins());
    ShowExtraSpins();
    const bool showsShop = PlayerService::HasCompletedTutorialFlag(*globalContext->player->gameData, kUsedAllSpins);
    shopButtonVisibilityGraphicChanger->SetActive(showsShop);
    if (globalContext->Config().root->freeSlotSpinConfig) {
        freeSpinTimeDisplay->SetTimeEndedString({});
        freeSpinTimeDisplay->Init(0, *globalContext);
        freeSpinTimeDisplay->onTimeEnded.Set(Action::To<&SlotMachineMiniGameDialog::RefreshFreeSpinDisplay>(this));
    }
    spinShop->Init(*globalContext, CurrencyType::Spins,
                   Action::To<&SlotMachineMiniGameDialog::RefreshPlayerSpinDisplay>(this));
    spinShop->SetParticleTarget(*playerSpinsDisplay->object);
    spinShop->onShopClosed.Add<&SlotMachineMiniGameDialog::RefreshAdWatchNotification>(this);
    passiveGuidePointer->SetTarget(playButton->object);
    RefreshPlayerSpinDisplay();
    RefreshLockedState();
    RefreshAdWatchNotification();
}

int64_t SlotMachineMiniGameDialog::Spins() const {
    return globalContext->playerCurrencyService->GetTotalAvailableCurrencyAmount(*globalContext->player->coreInfo,
                                                                                 CurrencyType::Spins);
}
int SlotMachineMiniGameDialog::MaxSpins() const {
    const auto& free = globalContext->Config().root->freeSlotSpinConfig;
    return free ? free->maxFreeSlotSpins : 50;
}

int SlotMachineMiniGameDialog::ShownSpins() const {
    return static_cast<int>(
        globalContext->playerCurrencyService->GetShownAmount(*globalContext->player->coreInfo, CurrencyType::Spins));
}

void SlotMachineMiniGameDialog::PlayerCurrencyChanged(CurrencyType currencyType) {
    if (currencyType == CurrencyType::Spins) {
        RefreshPlayerSpinDisplay();
        if (CanChangePage() && !attackOrRaidInProgress) betControls->Refresh();  // more spins allow larger bets
    }
    RefreshLockedState();
}

void SlotMachineMiniGameDialog::RefreshPlayerSpinDisplay() {
    playerSpinsDisplay->Set(ShownSpins(), {.onComplete = Action::To<&SlotMachineMiniGameDialog::ShowExtraSpins>(this)});
    RefreshFreeSpinDisplay();
    megaBetBannerChanger->SetActive(betControls->IsMegaBetAvailable(Spins()));
}

// Those beyond what the bar can hold; they count up by themselves.
void SlotMachineMiniGameDialog::ShowExtraSpins() {
    const int extra = std::max(ShownSpins() - MaxSpins(), 0);
    extraSpinsCurrencyDisplay->object->SetActive(extra > 0);
    const CurrencyAmount spins(CurrencyHelper::CurrencyTemplateId(CurrencyType::Spins), extra);
    extraSpinsCurrencyDisplay->ShowCurrency(spins, {.iconPrefix = {},
                                                    .usePlusSign = true,
                                                    .addCurrencyName = true,
                                                    .showSingleAmount = true,
                                                    .showAnimation = true});
}

void SlotMachineMiniGameDialog::RefreshFreeSpinDisplay() {
    const auto& free = globalContext->Config().root->freeSlotSpinConfig;
    const int64_t missing = free ? free->maxFreeSlotSpins - Spins() : 0;
    freeSpinTimeDisplay->object->SetActive(missing > 0);
    if (missing <= 0) return;
    const int64_t coming = std::min<int64_t>(free->freeSpinsRewardedPerPeriod, missing);
    const std::string rest = "{0}";  // for the time
    freeSpinTimeDisplay->SetEndTimeFormatText(
        globalContext->localisation->GetFormattedTranslation("SlotMachine_FreeSpins_Format", coming, rest));
    const int64_t period = DateUtils::MinutesToMillis(free->minutesBetweenFreeSpinsRewarded);
    freeSpinTimeDisplay->ResetEndTime(globalContext->player->gameData->lastClaimedFreeSlotSpins + period);
}

// The button to buy some appears when the player has first run out, and stays.
void SlotMachineMiniGameDialog::RefreshShopButtonVisibility() {
    PlayerGameDataTO& gameData = *globalContext->player->gameData;
    if (Spins() > 0 || PlayerService::HasCompletedTutorialFlag(gameData, kUsedAllSpins)) return;
    TutorialProgress::CompleteTutorialFlag(gameData, kUsedAllSpins, *globalContext->gameRpcService);
    shopButtonVisibilityGraphicChanger->SetActive(true);
}

void SlotMachineMiniGameDialog::RefreshAdWatchNotification() {
    adWatchNotificationObject->SetActive(SlotsDialogOpener::HasVideo(*globalContext));
}

void SlotMachineMiniGameDialog::RefreshLockedState() {
    const bool unlocked =
        PlayerHelper::IsSlotMachineUnlocked(*globalContext->player->coreInfo, globalContext->Config());
    lockedGraphicChanger->SetLocked(!unlocked);
}

void SlotMachineMiniGameDialog::OnFrame(float) {
    // A fight that was granted late, or elsewhere, changes the target without this page.
    const bool isAtRest = IsPageActive() && !attackOrRaidInProgress && globalContext->rootUI->IsMainDialogTop();
    if (isAtRest) targetPlayerDisplay->RefreshTargetPlayer(true);
    const bool points = ShouldPointAtSpin();
    if (points != passiveGuidePointer->TimerActive()) passiveGuidePointer->SetTimerActive(points);
}
// For players who have just got the machine and do not know how to go on.
bool SlotMachineMiniGameDialog::ShouldPointAtSpin() const {
    if (!IsPageActive() || isSpinning || IsAutoSpinActive() || attackOrRaidInProgress) return false;
    const PlayerTO& player = *globalContext->player;
    return player.coreInfo->landProgress->landNumber ==
               globalContext->Config().root->newPlayerConfig->levelThatSlotsUnlocks &&
           player.gameData->usedTutorialSlotResults > 0 && Spins() >= 1;
}

void SlotMachineMiniGameDialog::ShowBet() {
    targetPlayerBetParent->SetActive(betControls->IsMultiplied());
    targetPlayerBetText->SetText(
        globalContext->localisation->GetFormattedTranslation("Attack_WinMultiplier", betControls->BetAmount()));
}

void SlotMachineMiniGameDialog::OpenTipsPopup() {
    globalContext->rootUI->Open<SlotMachineTipsPopup>();
}
void SlotMachineMiniGameDialog::OpenShop() {
    StopAutoSpin();
    if (!openingShop.Running()) openingShop = StartRoutine(OpenShopAfterTurn());
}
// The shop waits until the player has seen what the turn has won.
Routine SlotMachineMiniGameDialog::OpenShopAfterTurn() {
    while (isSpinning || AreRewardsShown(*globalContext)) co_await NextFrame{};
    if (!isFightComing) spinShop->OpenShop();
}
