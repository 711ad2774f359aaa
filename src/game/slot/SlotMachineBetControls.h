// How many spins one press costs, and so what an attack or a raid will be worth. Levels come from the configuration;
// the player may use those that their land and their spins allow. The last choice is remembered, also while it is out
// of reach.
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "ui/ContextUser.h"

class GlobalContext;

class SlotMachineBetControls : public Component, public ContextUser {
    UI_COMPONENT(SlotMachineBetControls, Component)
public:
    Event<> onBetChanged;

    void InitDependencies(GlobalContext& context) override;
    void Refresh();
    void ChangeBet(int direction);
    void SetBetMultiplierUnlocked(bool unlocked);
    void SetInteractable(bool interactable);

    int BetAmount() const { return currentBet; }
    bool IsMultiplied() const { return bettingUnlocked && currentBet > 1; }
    bool IsMegaBetAvailable(int64_t playerSpins) const {
        return bettingUnlocked && playerSpins >= minReqSpinsForMegaBet;
    }

private:
    void Show();
    void ChangeToNext() { ChangeBet(1); }
    void TellHowManySpins();

    Ref<Text> betText;
    Ref<CustomButton> changeBetButton;

    std::vector<int> usableBets;  // amounts, smallest first
    int currentBet = 1;
    int64_t minReqSpinsForMegaBet = 999999;
    bool bettingUnlocked = false;
};
