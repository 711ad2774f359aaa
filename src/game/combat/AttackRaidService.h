// Takes an attack or a raid that somebody has won to its screen, and back to the page where the player was.
//
//     globalContext->attackRaidService->ChangeGameState(response->gameStateAfterClaiming);
#pragma once

#include <string>
#include <vector>

#include "engine/core/Callback.h"
#include "engine/core/Routine.h"
#include "model/PlayerCurrencyService.h"
#include "schema/config_types.h"

class GlobalContext;
class TargetPlayerDisplay;

class AttackRaidService final : public Tracked, public RoutineOwner {
public:
    explicit AttackRaidService(GlobalContext& context) : globalContext(context) {}

    // The callback always comes, at once for a state without a fight.
    void ChangeGameState(GameState newState) { ChangeGameStateWithMultiplier(newState, 1, {}); }
    void ChangeGameStateWithMultiplier(GameState newState, int multiplier, Action onStateComplete,
                                       TargetPlayerDisplay* targetPlayer = nullptr);
    // For one that was granted too late for the screen that has asked: once the player has nothing else to do, unless
    // another fight has taken its place.
    void FightWhenFree(GameState newState, int multiplier) { StartRoutine(WaitAndFight(newState, multiplier)); }
    void AttackPlayer(int multiplier, int numAttacks, Action onComplete);
    void Raid(int multiplier, Action onComplete, TargetPlayerDisplay* targetPlayer = nullptr);
    bool IsFightDue() const;  // from the moment when it is won. One that could not begin comes with the next login

private:
    struct Fight {
        Action onComplete;
        Ref<TargetPlayerDisplay> targetPlayer;  // raids only
        MainDialogPageType initialMainDialogPage;
    };
    bool IsPlayerFree() const;
    Routine WaitAndFight(GameState newState, int multiplier);
    Fight Begin(Action onComplete, TargetPlayerDisplay* targetPlayer);
    Routine AttackPlayer_Routine(int multiplier, int numAttacks, Fight fight);
    Routine Raid_Routine(int multiplier, Fight fight);  // src/game/combat/RaidDialogOpening.cpp

    void SetCratesInFlight(bool inFlight);
    void OnCloseTransition(bool receivedCrates);
    void OnAttackComplete(const Fight& fight);
    void OnRaidComplete(const Fight& fight, CurrencyList wonCurrencies, const std::vector<std::string>& chestIds);
    void ReturnToPage(MainDialogPageType page);

    static constexpr double RaidAndAttackStartDelay = 0.1;  // seconds

    GlobalContext& globalContext;
    bool isPutOff = false, isFighting = false;
};
