// What is told about pets outside of their own screen.
#pragma once

#include "schema/forward/currency_types.h"
#include "schema/forward/pets.h"
#include "ui/FeatureUnlockedDialog.h"
#include "ui/UIPopup.h"

class UIPetController;

// Shows some pets to players who cannot have any yet.
class PetFeatureLockedDialog final : public SimpleDialog {
    UI_COMPONENT(PetFeatureLockedDialog, SimpleDialog)
public:
    static constexpr const char* kTemplate = "UI/FeatureUnlockedDialogs/PetFeatureLockedDialog";

    void Init();

protected:
    void OnInit() override;

private:
    std::vector<Ref<UIPetController>> petControllers;
};

class PetsUnlockedDialog final : public FeatureUnlockedDialog {
    UI_COMPONENT(PetsUnlockedDialog, FeatureUnlockedDialog)
public:
    static constexpr const char* kTemplate = "UI/FeatureUnlockedDialogs/PetsUnlockedTutorialDialog";

    void Init();

protected:
    FeatureDialogOpener* NewButton() const override;
};

// Presents a pet that has just joined the player.
class NewPetMessageDialog final : public SimpleDialog {
    UI_COMPONENT(NewPetMessageDialog, SimpleDialog)
public:
    static constexpr const char* kTemplate = "UI/FeatureUnlockedDialogs/NewPetMessageDialog";

    std::string GetDialogID() const override { return "NewPetMessageDialog"; }
    void OnClosed() override { whenClosed(); }

    void Init(const std::string& petId, Action onClosed);

private:
    Ref<UIPetController> petViewLoader;
    Sound newPetUnlockedAudio;

    Action whenClosed;
};

// Shows the two potions that every new owner of pets has already. They fly to the pets' button.
class PetShopItemsTutorialElement final : public Component {
    UI_COMPONENT(PetShopItemsTutorialElement, Component)
public:
    void Init(const GlobalContext& context, CurrencyType potion);  // hidden when new players get none

private:
    Ref<Text> amountText, nameText;
};
class PetShopItemsTutorialDialog final : public SimpleDialog {
    UI_COMPONENT(PetShopItemsTutorialDialog, SimpleDialog)
public:
    static constexpr const char* kTemplate = "Tutorial/PetShopItemsTutorialDialog";

    std::string GetDialogID() const override { return "PetShopItemsTutorialDialog"; }
    void Close() override;

    void Init();

private:
    Routine FlyAway();

    Ref<PetShopItemsTutorialElement> manaElement, xpElement;
    float itemMoveInterval = 0;  // seconds from the first one's start to the second one's

    bool isLeaving = false;
};

// Tells of a pet that the player has not met yet.
class LockedPetProfilePopup final : public UIPopup {
    UI_COMPONENT(LockedPetProfilePopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/Pets/LockedPetProfilePopup";

    void Init(const PetTemplate& pet);

    std::string GetTitleText() const override;

private:
    Ref<Text> unlockLevelText, petBioText;
    Ref<UIPetController> petViewLoader;

    std::string petId;
};
