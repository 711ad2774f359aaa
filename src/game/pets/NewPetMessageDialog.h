// Introduces a pet that has just joined the player.
#pragma once

#include "engine/core/Callback.h"
#include "engine/sound/Sounds.h"
#include "ui/SimpleDialog.h"

class UIPetController;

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
