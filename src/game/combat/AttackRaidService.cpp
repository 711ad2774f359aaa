#include "game/combat/AttackRaidService.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/MusicPlayer.h"
#include "engine/core/Assured.h"
#include "engine/device/Preferences.h"
#include "game/board/MergePage.h"
#include "game/board/MetaGameManager.h"
#include "game/board/view/MergeGrid.h"
#include "game/combat/AttackDialog.h"
#include "game/combat/RaidDialog.h"
#include "game/combat/TargetPlayerDisplay.h"
#include "model/PlayerService.h"
#include "net/AskServer.h"
#include "schema/model_types.h"
#include "schema/player.h"
#include "ui/DialogQueue.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

static constexpr const char* kBet = "BetOfTheFight";

void AttackRaidService::ChangeGameStateWithMultiplier(GameState newState, int multiplier, Action onStateComplete,
                                                      TargetPlayerDisplay* targetPlayer) {
    switch (newState) {
        case GameState::Attack:
        case GameState::DoubleAttackTwo:
            return AttackPlayer(multiplier, 1, std::move(onStateComplete));
        case GameState::DoubleAttackOne:
            return AttackPlayer(multiplier, 2, std::move(onStateComplete));
        case GameState::Steal:
            return Raid(multiplier, std::move(onStateComplete), targetPlayer);
        default:
            onStateComplete();
    }
}

void AttackRaidService::FightWhenFree(GameState newState, int multiplier, double delaySeconds) {
    isPutOff = false;
    StartRoutine(WaitAndFight(newState, multiplier, delaySeconds));
}
Routine AttackRaidService::WaitAndFight(GameState newState, int multiplier, double delaySeconds) {
    co_await Wait{delaySeconds};
    co_await Until([this] { return !isFighting && globalContext.dialogQueue->MayOthersBegin(); });
    if (isPutOff || globalContext.Player().gameData->gameState != newState) co_return;
    ChangeGameStateWithMultiplier(newState, multiplier, {});
}

void AttackRaidService::AttackPlayer(int multiplier, int numAttacks, Action onComplete) {
    StartRoutine(OpenAttack(multiplier, numAttacks, Begin(multiplier, std::move(onComplete))));
}
void AttackRaidService::Raid(int multiplier, Action onComplete, TargetPlayerDisplay* targetPlayer) {
    StartRoutine(OpenRaid(multiplier, targetPlayer, Begin(multiplier, std::move(onComplete))));
}

bool AttackRaidService::IsFightDue() const {
    return !isPutOff && !PlayerService::IsGameStateBase(*globalContext.Player().gameData);
}

void AttackRaidService::Resume(GameState fight, Action onStateComplete) {
    ChangeGameStateWithMultiplier(fight, Preferences::GetInt(kBet, 1), std::move(onStateComplete));
}
bool AttackRaidService::ResumeWaiting(Action onStateComplete) {
    if (FindAsked(globalContext, GameRequestType::Spin)) {
        globalContext.rootUI->ShowTopNotification(globalContext.localisation->GetTranslation("TimeOut_No_Reponse"));
        return true;
    }
    const GameState fight = globalContext.Player().gameData->gameState;
    if (fight < GameState::Attack || fight > GameState::Steal) return false;  // none, or one of a later version's
    if (IsOpeningFight()) return true;
    if (FindAsked(globalContext, GameRequestType::AttackPlayer) || FindAsked(globalContext, GameRequestType::Raid))
        return false;
    isSecondTry = !isSecondTry;
    if (isSecondTry) Resume(fight, std::move(onStateComplete));
    return isSecondTry;
}
void AttackRaidService::NoteBet(int multiplier) {
    Preferences::SetInt(kBet, multiplier);
}

Action AttackRaidService::Begin(int multiplier, Action onComplete) {
    NoteBet(multiplier);
    isPutOff = false;
    isFighting = true;
    const MainDialog* main = globalContext.rootUI->GetMainDialog();
    const MainDialogPageType page = main ? main->CurrentPageType() : MainDialogPageType::None;
    const GameState fight = globalContext.Player().gameData->gameState;
    return {this, [this, page, fight, complete = std::move(onComplete)] {
                isFighting = false;
                isSecondTry = isSecondTry && globalContext.Player().gameData->gameState == fight;  // no shot counted
                globalContext.musicPlayer->PlayGameMusic();
                ReturnToPage(page);
                complete();
            }};
}

Routine AttackRaidService::OpenAttack(int multiplier, int numAttacks, Action whenOver) {
    co_await Wait{RaidAndAttackStartDelay};
    auto* dialog = globalContext.rootUI->Open<AttackDialog>(multiplier, numAttacks, whenOver);
    dialog->onCloseTransition.Add<&AttackRaidService::OnCloseTransition>(this);
}

Routine AttackRaidService::OpenRaid(int multiplier, Ref<TargetPlayerDisplay> targetPlayer, Action whenOver) {
    co_await Wait{RaidAndAttackStartDelay};
    Object* portrait = targetPlayer ? &targetPlayer->IconTransform() : nullptr;
    auto* dialog = globalContext.rootUI->Open<RaidDialog>(multiplier, portrait, whenOver);
    dialog->onCloseTransition.Add<&AttackRaidService::OnCloseTransition>(this);
    if (!targetPlayer) co_return;
    targetPlayer->SetPlayerIconVisiblity(false);  // the icon has flown to the raid
    dialog->onCloseTransition.Add(
        {targetPlayer.get(), [display = targetPlayer.get()](bool) { display->SetPlayerIconVisiblity(true); }});
}

// ---- The way back

// Popups wait until the crates have landed, and so do stars for cells that have become free.
void AttackRaidService::SetCratesInFlight(bool inFlight) {
    const MainDialog* main = globalContext.rootUI->GetMainDialog();
    if (!main) return;  // a new login has ended the fight, and shows popups after its greetings
    globalContext.dialogQueue->SetQueueEnabled(!inFlight);
    if (const MergePage* page = main->GetPage<MergePage>()) page->GetMergeGrid().SetCrateAnimationInProgress(inFlight);
}
void AttackRaidService::OnCloseTransition(bool receivedCrates) {
    SetCratesInFlight(receivedCrates);
    MainDialog* main = globalContext.rootUI->GetMainDialog();
    if (main && receivedCrates) main->SetPageImmediate(MainDialogPageType::Merge);  // they fly there
}

void AttackRaidService::ReturnToPage(MainDialogPageType page) {
    isPutOff = IsFightDue();
    MainDialog* main = globalContext.rootUI->GetMainDialog();
    if (!main) return;
    // Also runs if the player turns to another page on the way.
    const Action arrived = Assured({this, [this] { SetCratesInFlight(false); }});
    main->SetPage(page, arrived);
}
