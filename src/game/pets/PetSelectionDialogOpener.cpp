#include "game/pets/PetSelectionDialogOpener.h"

#include "app/GlobalContext.h"
#include "app/LocalPlayerDataStore.h"
#include "app/LocalisationRepository.h"
#include "config/GameConfig.h"
#include "game/pets/PetSelectionDialog.h"
#include "game/pets/PetService.h"
#include "game/pets/PetStats.h"
#include "model/PlayerHelper.h"
#include "schema/config.h"
#include "shop/AdService.h"
#include "ui/RootUI.h"
#include "ui/main/MenuEntry.h"

UI_TEMPLATE(PetSelectionDialogOpener)

int PetSelectionDialogOpener::GetNumNotifications(GlobalContext& context) {
    PlayerTO& player = *context.player;
    if (!PlayerHelper::IsPetsUnlocked(*player.coreInfo, context.Config())) return 0;
    const PetService& pets = *context.petService;
    const bool canDrink =
        pets.IsFreeManaAvailable(player) && pets.AnyPetOutOfMana(player) && !context.adService->HadNoVideo();
    return canDrink + context.localPlayerDataStore->GetNewPetCount() + pets.AvailableActivePetSlots(*player.coreInfo);
}

void PetSelectionDialogOpener::InitDialogOpener() {
    FeatureDialogOpener::InitDialogOpener();
    globalContext->petService->onHasLearnt.Add<&PetSelectionDialogOpener::OnPetHasLearnt>(this);
}
Routine PetSelectionDialogOpener::TellOfLevel(std::string petId) {
    const auto isBusy = [this] {  // still seeing what the pet has helped to win
        const RootUI& rootUI = *globalContext->rootUI;
        return !rootUI.IsMainDialogTop() || rootUI.IsDialogOpen("RewardDialog");
    };
    do {
        co_await Wait{1};
    } while (isBusy());
    const LocalisationRepository& texts = *globalContext->localisation;
    globalContext->rootUI->ShowTopSuccess(texts.GetPetName(petId) + ": " + texts.GetTranslation("Pet_LevelUp") +
                                          StarsOfPetLevel(globalContext->Config()));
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
