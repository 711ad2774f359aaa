// What is told about pets outside of their own screen: that they are still to come, that they are here, and who one of
// them is that the player has not met yet.
#pragma once

#include "ui/FeatureUnlockedDialog.h"
#include "ui/UIPopup.h"

class PetSelectionDialogOpener;
class UIPetController;

// Some of them, to look forward to.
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

// Its icon flies to the pets' button on the main screen, which appears when it arrives.
class PetsUnlockedDialog final : public FeatureUnlockedDialog {
    UI_COMPONENT(PetsUnlockedDialog, FeatureUnlockedDialog)
public:
    static constexpr const char* kTemplate = "UI/FeatureUnlockedDialogs/PetsUnlockedTutorialDialog";

    void Init();
    void Close() override;

protected:
    Object* FeatureButton() const override;
    void OnIconArrived() override;

private:
    PetSelectionDialogOpener* Opener() const;  // null: it is not on the screen now
};

class LockedPetProfilePopup final : public UIPopup {
    UI_COMPONENT(LockedPetProfilePopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/Pets/LockedPetProfilePopup";

    void Init(const PetTemplate& pet);

    PopupSize Size() const override { return kStandard; }
    std::string GetTitleText() const override;

private:
    Ref<Text> lockedText, unlockLevelText, petBioText;
    Ref<CustomButton> closeButton;
    Ref<UIPetController> petViewLoader;

    std::string petId;
};
