#include "game/pets/PetSelectionDialogOpener.h"

#include "app/GlobalContext.h"
#include "app/LocalPlayerDataStore.h"
#include "config/GameConfig.h"
#include "game/pets/PetSelectionDialog.h"
#include "model/PetService.h"
#include "model/PlayerHelper.h"
#include "schema/config.h"
#include "ui/main/MenuEntry.h"

UI_TEMPLATE(PetSelectionDialogOpener)

int PetSelectionDialogOpener::GetNumNotifications(GlobalContext& context) {
    PlayerTO& player = *context.player;
    if (!PlayerHelper::IsPetsUnlocked(*player.coreInfo, context.Config())) return 0;
    const PetService& pets = *context.petService;
    const bool canDrink = pets.IsFreeManaAvailable(player) && pets.AnyPetOutOfMana(player);
    return canDrink + context.localPlayerDataStore->GetNewPetCount() + pets.AvailableActivePetSlots(*player.coreInfo);
}

bool PetSelectionDialogOpener::IsUnlocked() const {
    return PlayerHelper::IsPetsUnlocked(*globalContext->player->coreInfo, globalContext->Config());
}
void PetSelectionDialogOpener::OnButtonClicked() {
    PetSelectionDialog::Open(*globalContext);  // which refreshes the main screen's badges when it closes
}

MENU_ENTRY(petButton,
           {.label = "MainMenu_Pets",
            .unlockLand = [](const RootConfig& root) -> int32_t { return root.newPlayerConfig->levelThatPetsUnlocks; },
            .count = PetSelectionDialogOpener::GetNumNotifications,
            .open = [](GlobalContext& context) { PetSelectionDialog::Open(context); }})
