// The spin button that can be held, and the two things that a player unlocks on this page.
#include "app/AudioService.h"
#include "app/GameReloader.h"
#include "engine/ui/Pointer.h"
#include "events/base/MetaGameProgressDisplayManager.h"
#include "game/board/MetaGameManager.h"
#include "game/slot/SlotMachineBetControls.h"
#include "game/slot/SlotMachineMiniGameDialog.h"
#include "game/slot/SlotPopups.h"
#include "model/PlayerService.h"
#include "schema/config.h"
#include "schema/land_progress.h"
#include "tutorial/TutorialProgress.h"
#include "ui/DialogQueue.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/MainMenu.h"
#include "ui/rewards/MetaGameRewardDialog.h"
#include "ui/rewards/ShowRewards.h"
#include "ui/widgets/controls/PointerEventCustomButton.h"
#include "ui/widgets/looks/GraphicChanger.h"

namespace {
constexpr const char *kAutoSpin = "AutoSpinUnlocked", *kBetMultiplier = "BetMultiplierUnlocked";
}

void SlotMachineMiniGameDialog::InitAutoSpin() {
    playButton->SetAction<&SlotMachineMiniGameDialog::Play>(this);
    playButton->onPointerDown.Add<&SlotMachineMiniGameDialog::PlayPointerDown>(this);
    playButton->onPointerUp.Add<&SlotMachineMiniGameDialog::PlayPointerUp>(this);
    StopAutoSpin();
}

CustomButton& SlotMachineMiniGameDialog::SpinButton() const {
    return *playButton;
}

void SlotMachineMiniGameDialog::PlayPointerDown() {
    if (IsAutoSpinActive()) {  // this press only ends it, and pays for no turn
        playButton->SpendPress();
        AudioService::Instance().PlaySoundEffect(autoSpinAudio);
        return StopAutoSpin();
    }
    if (IsPrizeNext()) playButton->SpendPress();  // also when the last win has landed before the finger lifts
    if (Spins() <= 0 || !PlayerService::HasCompletedTutorialFlag(*globalContext->player->gameData, kAutoSpin)) return;
    holding.Stop();
    holding = StartRoutine(WaitToStartAutoSpin());
}
void SlotMachineMiniGameDialog::PlayPointerUp() {
    if (!IsAutoSpinActive()) StopAutoSpin();
}

Routine SlotMachineMiniGameDialog::WaitToStartAutoSpin() {
    constexpr double kHoldSeconds = 1.5;
    const double start = Routines::Now();
    co_await Wait{0.2};
    autoSpinCharge->SetActive(true);
    while (Routines::Now() - start < kHoldSeconds) {
        autoSpinChargeBar->SetFill(static_cast<float>((Routines::Now() - start) / kHoldSeconds));
        co_await NextFrame{};
    }
    autoSpinCharge->SetActive(false);
    autoSpinChanger->SetActive(true);
    autoSpinning = StartRoutine(AutoSpin());
    PointerInput::LetGo();  // or prizes and popups would wait for the finger, and the reels for them
    AudioService::Instance().PlaySoundEffect(autoSpinAudio);
}

Routine SlotMachineMiniGameDialog::AutoSpin() {
    constexpr double kSecondsToSee = 2.5;
    while (true) {
        co_await Wait{0.1};
        // An event's prize is collected for players who let the reels turn: they do not want to press a button for
        // each.
        if (const Ref prize = globalContext->rootUI->GetDialog<MetaGameRewardDialog>()) {
            co_await Wait{kSecondsToSee};
            if (prize) prize->Collect();
            while (prize) co_await NextFrame{};
            continue;
        }
        if (IsCovered()) continue;  // no turn is spent unseen
        const MetaGameManager* events = MetaGameManager::Of(*globalContext);
        if (events && events->displayManager().IsPrizeDue()) continue;  // its tokens still fly
        Play();
        while (isSpinning) co_await NextFrame{};
    }
}

// Whether there is something to read above the page. Amounts that only fly past do not count.
bool SlotMachineMiniGameDialog::IsCovered() const {
    const RootUI& rootUI = *globalContext->rootUI;
    const RewardDialog* gained = rootUI.GetDialog<RewardDialog>();
    const bool isRead = (gained && gained->HasCards()) || !rootUI.IsTopDialog("MainDialog", gained);
    return isRead || mainDialog->mainMenu().isOpen() || rootUI.IsPopupOpen() || rootUI.IsPlayerListening() ||
           globalContext->dialogQueue->hasQueuedPopups() ||
           globalContext->gameReloader->IsAsking();  // a reload would lose what is won now
}

// An event's prize comes as soon as the last win has landed: the next turn would put it off.
bool SlotMachineMiniGameDialog::IsPrizeNext() const {
    const MetaGameManager* events = MetaGameManager::Of(*globalContext);
    return events && events->displayManager().IsPrizeDue() && !events->displayManager().isDispensingTokens() &&
           AreRewardsShown(*globalContext);
}

void SlotMachineMiniGameDialog::StopAutoSpin() {
    holding.Stop();
    autoSpinning.Stop();
    autoSpinCharge->SetActive(false);
    autoSpinChanger->SetActive(false);
}

// ---- Unlocked for good, with a popup, once the land is reached and the first scripted spin is over

void SlotMachineMiniGameDialog::RefreshUnlocks() {
    const auto& levels = *globalContext->Config().root->newPlayerConfig;
    Unlock(kAutoSpin, levels.levelThatAutoSpinUnlocks, "UI/MetaGame/SlotMachine/AutoSpinPopup");
    Unlock(kBetMultiplier, levels.levelThatBetMultiplierUnlocks, "UI/MetaGame/SlotMachine/BetMultiplierPopup");
    ShowUnlocks();
}
void SlotMachineMiniGameDialog::ShowUnlocks() {
    const PlayerGameDataTO& player = *globalContext->player->gameData;
    const bool canHold = PlayerService::HasCompletedTutorialFlag(player, kAutoSpin);
    autoSpinText->object->SetActive(canHold);
    holdText->object->SetActive(canHold);
    betControls->SetBetMultiplierUnlocked(PlayerService::HasCompletedTutorialFlag(player, kBetMultiplier));
    betControls->Refresh();
}

// Two can fall due at once, so their popups come one after the other.
void SlotMachineMiniGameDialog::Unlock(const char* flag, int level, const char* popupPath) {
    PlayerTO& player = *globalContext->player;
    if (PlayerService::HasCompletedTutorialFlag(*player.gameData, flag)) return;
    if (player.coreInfo->landProgress->landNumber < level || player.gameData->usedTutorialSlotResults <= 0) return;
    TutorialProgress::CompleteTutorialFlag(*player.gameData, flag, *globalContext->gameRpcService);
    const std::string path = popupPath;
    globalContext->dialogQueue->AddPopupToQueueForPage(
        OpenPopupAction(this,
                        [this, path](Action whenClosed) {
                            auto* popup = globalContext->rootUI->OpenFrom<SimplePopup>(path);
                            if (popup) popup->AddCloseAction(std::move(whenClosed));
                        }),
        MainDialogPageType::SlotMachine);
}
