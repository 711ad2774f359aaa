#include "schema/pets.h"
#include "app/LocalPlayerDataStore.h"
#include "config/GameConfig.h"
#include "devtools/LookSamples.h"
#include "game/pets/PetDialogs.h"
#include "game/pets/PetInfoPopup.h"
#include "game/pets/PetProfilePopup.h"
#include "game/pets/PetSelectionDialog.h"
#include "game/pets/PetService.h"
#include "model/PlayerCurrencyService.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"
#include "schema/progress.h"

namespace {

// Five pets, two of them at work, one tired, one new; and something to eat.
void GivePets(GlobalContext& context) {
    PlayerTO& player = *context.player;
    player.coreInfo->landProgress->landNumber = 19;
    for (const PetTemplate* known : context.petService->GetUnlockedPets(*player.coreInfo)) {
        Shared<PetTO> pet = context.petService->CreatePetTO(known->petId);
        pet->level = known->landNumberUnlock / 4;
        pet->xp = 10 * pet->level;
        player.gameData->inactivePets.Put(known->petId, pet);
    }
    context.petService->AddActivePet(player, "squirrel");
    context.petService->AddActivePet(player, "bat");
    PetService::GetPlayerPet("bat", player)->mana = 3;
    context.localPlayerDataStore->AddNewPets({"turtle"});
    for (const CurrencyType type : {CurrencyType::ManaPotion, CurrencyType::XPPotion, CurrencyType::XPPotionSmall}) {
        context.playerCurrencyService->TopUpCurrency(*player.coreInfo, type, 7);
    }
}

}  // namespace

LOOK_SAMPLE(Pets, "UI/Pets/PetSelectionDialog", [](GlobalContext& context, const std::string&) {
    GivePets(context);
    PetSelectionDialog::Open(context);
})
LOOK_SAMPLE(PetProfile, "UI/Pets/PetProfilePopup", [](GlobalContext& context, const std::string&) {
    GivePets(context);
    PetService::GetPlayerPet("puffin", *context.player)->mana = 3;
    PetProfilePopup::Show(context, "puffin", {}, {});
})
LOOK_SAMPLE(LockedPet, "UI/Pets/LockedPetProfilePopup", [](GlobalContext& context, const std::string&) {
    context.rootUI->Open<LockedPetProfilePopup>(Known(context.Config().GetPetById("dog")));
})
LOOK_SAMPLE(PetInfo, "UI/Pets/PetInfoPopup",
            [](GlobalContext& context, const std::string&) { context.rootUI->Open<PetInfoPopup>(); })
LOOK_SAMPLE(PetsLocked, "UI/FeatureUnlockedDialogs/PetFeatureLockedDialog",
            [](GlobalContext& context, const std::string&) { context.rootUI->Open<PetFeatureLockedDialog>(); })
LOOK_SAMPLE(PetItems, "Tutorial/PetShopItemsTutorialDialog",
            [](GlobalContext& context, const std::string&) { context.rootUI->Open<PetShopItemsTutorialDialog>(); })
LOOK_SAMPLE(PetsUnlocked, "UI/FeatureUnlockedDialogs/PetsUnlockedTutorialDialog",
            [](GlobalContext& context, const std::string&) { context.rootUI->Open<PetsUnlockedDialog>(); })
