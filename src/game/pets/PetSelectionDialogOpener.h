// The pets' button on the main screen, with how much there is to do for them.
#pragma once

#include "ui/FeatureDialogOpener.h"

class PetSelectionDialogOpener final : public FeatureDialogOpener {
    UI_COMPONENT(PetSelectionDialogOpener, FeatureDialogOpener)
public:
    // New pets, and one each for a free place and for a pet that could have free mana.
    static int GetNumNotifications(GlobalContext& context);

protected:
    void InitDialogOpener() override;

private:
    void OnPetHasLearnt(const std::string& petId) { StartLastingRoutine(TellOfLevel(petId)); }
    Routine TellOfLevel(std::string petId);

    bool IsUnlocked() const override;
    int CountNotifications() const override { return GetNumNotifications(*globalContext); }
    void OnButtonClicked() override;
};
