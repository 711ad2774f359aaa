// On the land that brings them, the player meets the first pet, sends it to work, and gives it something to drink and
// to eat.
#include "app/LocalisationRepository.h"
#include "app/TextFormatSettings.h"
#include "config/GameConfig.h"
#include "engine/ui/Button.h"
#include "game/pets/ActivePetElement.h"
#include "game/pets/InactivePetElement.h"
#include "game/pets/PetDialogs.h"
#include "game/pets/PetProfilePopup.h"
#include "game/pets/PetSelectionDialog.h"
#include "game/pets/PetSelectionDialogOpener.h"
#include "game/pets/PetService.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerHelper.h"
#include "schema/bots.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/pets.h"
#include "schema/progress.h"
#include "tutorial/TriggeredTutorialStage.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

namespace {

class PetTutorialStage final : public TriggeredTutorialStage {
public:
    PetTutorialStage(GlobalContext& context) : TriggeredTutorialStage(context) { speaker = "quest_king"; }
    std::string tutorialFlag() const override { return "UnlockPets"; }
    int32_t ShouldLaunchSources() const override {
        return TutorialTriggerSources::GameOpened | TutorialTriggerSources::LandCompleted;
    }
    bool ShouldLaunch() const override {
        return PlayerHelper::IsPetsUnlocked(*globalContext.player->coreInfo, globalContext.Config());
    }
    Routine RunTutorial() override;

private:
    Routine Introduce();
    Routine SendToWork();
    Routine Feed();

    PetSelectionDialog* Screen() const { return globalContext.rootUI->GetDialog<PetSelectionDialog>(); }
    bool Has(CurrencyType potion) const {
        return globalContext.playerCurrencyService->GetTotalAvailableCurrencyAmount(*globalContext.player->coreInfo,
                                                                                    potion) > 0;
    }
    bool IsThirsty(const std::string& petId) const {  // who has enough mana refuses the bottle
        globalContext.petService->UpdatePetManaAmount(petId, *globalContext.player);
        const Shared<PetTO> pet = PetService::GetPlayerPet(petId, *globalContext.player);
        return pet && pet->mana < globalContext.Config().root->petsConfig->maxMana;
    }
    bool CanGrow(const std::string& petId) const {
        const Shared<PetTO> pet = PetService::GetPlayerPet(petId, *globalContext.player);
        return pet && Has(CurrencyType::XPPotion) && globalContext.Config().GetPetLevelMatrix(petId, pet->level + 1);
    }
};

Routine PetTutorialStage::RunTutorial() {
    constexpr double kToAppear = 3;             // seconds, at the start of the game
    co_await TurnTo(MainDialogPageType::Land);  // where their button is
    co_await ShowLand();
    const auto hasPetAtWork = [this] { return !globalContext.Player().coreInfo->activePets.empty(); };
    if (!hasPetAtWork()) co_await Introduce();  // else the game was closed in the middle of the lesson
    const Ref opener = Main().GetDialogOpenerByType<PetSelectionDialogOpener>();
    const auto isButtonThere = [&opener] { return opener && opener->GetButton()->object->IsActiveInTree(); };
    co_await Until(std::ref(isButtonThere), 0, kToAppear);
    const bool isOpen = isButtonThere() && co_await Press(opener->GetButton());
    if (!isOpen) co_return;
    if (!hasPetAtWork() && !globalContext.Player().gameData->inactivePets.empty()) co_await SendToWork();
    co_await Feed();
}

Routine PetTutorialStage::Introduce() {
    co_await UntilClosed(globalContext.rootUI->Open<PetsUnlockedDialog>());
    const auto& pets = globalContext.Config().GetSortedPets();
    const std::string first = pets.empty() ? "" : pets[0]->petId.str();
    const bool isHere = !first.empty() && globalContext.petService->IsPetUnlocked(first, *globalContext.player);
    if (isHere) co_await UntilClosed(globalContext.rootUI->Open<NewPetMessageDialog>(first, Action()));
    co_await UntilClosed(globalContext.rootUI->Open<PetShopItemsTutorialDialog>());
}

Routine PetTutorialStage::SendToWork() {
    const LocalisationRepository& texts = *globalContext.localisation;
    const std::string gain = std::to_string(globalContext.Config().root->petsConfig->manaGainPerHour) + " " +
                             texts.GetTranslation("Pet_Mana");
    const std::string text = texts.GetFormattedTranslation(
        "Tutorial_ActivatePet_Message",
        Markup{TextFormatSettings::ApplyMaterialToTextForCurrency(gain, CurrencyType::ManaPotion)});
    co_await Say(text);
    const ActivePetElement* place = Screen() ? Screen()->GetFirstActivePetElement() : nullptr;
    const bool isChosen = place && co_await Press(&place->AddPetButton());
    const InactivePetElement* pet = isChosen && Screen() ? Screen()->GetFirstInactivePetElement() : nullptr;
    if (pet) co_await Press(&pet->Button());
}

Routine PetTutorialStage::Feed() {
    constexpr double kDrinks = 1.2;  // seconds
    const auto working = globalContext.petService->GetSortedActivePets(*globalContext.player->coreInfo);
    const std::string petId = working.empty() ? "" : working[0]->petId.str();
    const ActivePetElement* pet = working.empty() || !Screen() ? nullptr : Screen()->GetActivePetElement(petId);
    const bool isThirsty = pet && IsThirsty(petId);
    if (!pet || !Has(CurrencyType::ManaPotion) || (!isThirsty && !CanGrow(petId))) co_return;
    const std::string words = isThirsty ? "Tutorial_ManaPotion_Message" : "";
    const bool isPressed = co_await Press(&pet->ProfileButton(), words);
    if (isPressed) co_await UntilPopupIsOpen();
    const Ref profile = globalContext.rootUI->GetPopup<PetProfilePopup>();
    if (profile && isThirsty) {
        const bool hasDrunk = co_await Press(&profile->ManaPotionButton());
        if (!hasDrunk) co_return;
        co_await Pause(kDrinks);
    }
    if (profile && CanGrow(petId)) co_await Press(&profile->XPPotionButton(), "Tutorial_FeedPet_Message");
}

}  // namespace
TRIGGERED_TUTORIAL(6, PetTutorialStage)
