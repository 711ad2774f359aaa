#include "game/slot/SlotMachineBetControls.h"

#include "app/GlobalContext.h"
#include "app/LocalPlayerDataStore.h"
#include "engine/core/Contains.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "model/PlayerCurrencyService.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"
#include "schema/slot.h"
#include "ui/RootUI.h"

UI_TEMPLATE(SlotMachineBetControls, betText, changeBetButton)

void SlotMachineBetControls::InitDependencies(GlobalContext& context) {
    globalContext = &context;
    changeBetButton->SetAction<&SlotMachineBetControls::ChangeToNext>(this);
    changeBetButton->onDisabledClick.Set(Action::To<&SlotMachineBetControls::TellHowManySpins>(this));
}

void SlotMachineBetControls::Refresh() {
    const PlayerTO& player = *globalContext->player;
    const int land = player.coreInfo->landProgress->landNumber;
    const int64_t spins = globalContext->playerCurrencyService->GetTotalAvailableCurrencyAmount(
        *globalContext->player->coreInfo, CurrencyType::Spins);
    std::vector<const BetMultiplier*> levels;
    for (const BetMultiplier& level : globalContext->Config().root->betMultipliers) levels.push_back(&level);
    std::stable_sort(levels.begin(), levels.end(), [](auto* a, auto* b) { return a->betAmount < b->betAmount; });
    usableBets.clear();
    for (const BetMultiplier* level : levels) {
        if (land >= level->requiredLevel && spins >= level->requiredSpinsRemaining)
            usableBets.push_back(level->betAmount);
    }
    const auto mega =
        std::find_if(levels.begin(), levels.end(), [](auto* level) { return level->requiredSpinsRemaining >= 1; });
    if (mega != levels.end()) minReqSpinsForMegaBet = (*mega)->requiredSpinsRemaining;

    const int remembered = player.gameData->lastSpinAmount;
    const bool isUsable = Contains(usableBets, remembered);
    currentBet = isUsable ? remembered : bettingUnlocked && !usableBets.empty() ? usableBets.back() : 1;
    Show();
    changeBetButton->SetInteractable(usableBets.size() > 1);
}

void SlotMachineBetControls::ChangeBet(int direction) {
    if (usableBets.empty()) return;
    const int count = static_cast<int>(usableBets.size());
    const auto current = std::find(usableBets.begin(), usableBets.end(), currentBet);
    const int index = current == usableBets.end() ? count - 1 : static_cast<int>(current - usableBets.begin());
    currentBet = usableBets[(index + direction + count) % count];
    globalContext->player->gameData->lastSpinAmount = currentBet;
    globalContext->localPlayerDataStore->localData->chosenBet = currentBet;
    globalContext->localPlayerDataStore->SaveFile();
    Show();
}

void SlotMachineBetControls::SetBetMultiplierUnlocked(bool unlocked) {
    bettingUnlocked = unlocked;
    object->SetActive(unlocked);
    if (!unlocked) currentBet = 1;
    Show();
}
void SlotMachineBetControls::SetInteractable(bool interactable) {
    changeBetButton->SetInteractable(interactable && usableBets.size() > 1);
}

// A player who knows of bets may have too few spins for them.
void SlotMachineBetControls::TellHowManySpins() {
    if (usableBets.size() > 1) return;  // the button is only off while the reels turn
    globalContext->rootUI->ShowTopNotification(Translate("MegaBets_SpinsRequired", minReqSpinsForMegaBet));
}

void SlotMachineBetControls::Show() {
    betText->SetText(Translate("SlotMachine_BetFormat", currentBet));
    onBetChanged();
}
