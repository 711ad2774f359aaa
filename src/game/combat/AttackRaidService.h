// Takes an attack or a raid that somebody has won to its screen, and back to the page where the player was.
//
//     globalContext->attackRaidService->ChangeGameState(response->gameStateAfterClaiming);
#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Routine.h"
#include "schema/config_types.h"
#include "schema/forward/model_types.h"

class GlobalContext;
class TargetPlayerDisplay;

class AttackRaidService final : public Tracked, public RoutineOwner {
public:
    explicit AttackRaidService(GlobalContext& context) : globalContext(context) {}

    // The callback always comes, at once for a state without a fight.
    void ChangeGameState(GameState newState) { ChangeGameStateWithMultiplier(newState, 1, {}); }
    void ChangeGameStateWithMultiplier(GameState newState, int multiplier, Action onStateComplete,
                                       TargetPlayerDisplay* targetPlayer = nullptr);
    // Once the player has nothing else to do, unless another fight has taken its place by then.
    void FightWhenFree(GameState newState, int multiplier, double delaySeconds = 0);
    void AttackPlayer(int multiplier, int numAttacks, Action onComplete);
    void Raid(int multiplier, Action onComplete, TargetPlayerDisplay* targetPlayer = nullptr);
    // Opens the fight in which the game was last left, with the bet that has led to it.
    void Resume(GameState fight, Action onStateComplete);
    // Call it before anything that may lead to a new fight: that would take the place of one that still waits, or that
    // the last spin may win once its answer comes. False: go on; no fight waits, or it has failed twice in a row and is
    // left alone for one turn.
    bool ResumeWaiting(Action onStateComplete = {});
    static void NoteBet(int multiplier);  // as soon as a turn may lead to a fight: the game may be killed
    bool IsFightDue() const;              // from the moment when it is won, unless it was put off
    bool IsOpeningFight() const { return isFighting && IsFightDue(); }  // or it is open, and not fought yet

private:
    Routine WaitAndFight(GameState newState, int multiplier, double delaySeconds);
    Action Begin(int multiplier, Action onComplete);  // what to call when the fight is over
    Routine OpenAttack(int multiplier, int numAttacks, Action whenOver);
    Routine OpenRaid(int multiplier, Ref<TargetPlayerDisplay> targetPlayer, Action whenOver);

    void SetCratesInFlight(bool inFlight);
    void OnCloseTransition(bool receivedCrates);
    void ReturnToPage(MainDialogPageType page);

    static constexpr double RaidAndAttackStartDelay = 0.1;  // seconds

    GlobalContext& globalContext;
    bool isPutOff = false, isFighting = false;
    bool isSecondTry = false;  // of the fight that was put off
};
