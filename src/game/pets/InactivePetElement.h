// A pet in the list of all pets: the player's own with its level, or one that is still to be met.
#pragma once

#include "app/GlobalContext.h"
#include "engine/core/Callback.h"
#include "engine/template/Fields.h"

class PetUIDisplay;
class UIPetController;

class InactivePetElement final : public Component {
    UI_COMPONENT(InactivePetElement, Component)
public:
    void Init(GlobalContext& context, const std::string& id, Callback<InactivePetElement&> onClick);

    const std::string& PetId() const { return petId; }
    Shared<PetTO> PlayerPet() const;  // null: the player cannot use it yet
    CustomButton& Button() const { return *m_ProfileButton; }

    void Refresh();
    void SetReplacementMode(bool on);  // tints the pets that cannot be chosen

private:
    void OnClicked() { whenClicked(*this); }
    void ShowLooks();

    Ref<PetUIDisplay> petDisplay;
    Ref<CustomButton> m_ProfileButton;
    Ref<UIPetController> petViewLoader;
    Ref<Group> looks;
    std::vector<Ref<Object>> objectsOffWhenNotSelectable;
    Ref<Object> newBanner, notificationObj, activeMark;
    Color nonSelectableColor, lockedColor;

    Ref<GlobalContext> globalContext;
    std::string petId;
    Callback<InactivePetElement&> whenClicked;
    bool replacementMode = false;
};
