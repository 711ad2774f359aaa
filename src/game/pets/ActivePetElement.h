// A place for a pet at work: empty, or with the pet that has it.
#pragma once

#include "app/GlobalContext.h"
#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "ui/ContextUser.h"

class GraphicChanger;
class ManaStatusDisplay;

class ActivePetElement final : public Component, public ContextUser {
    UI_COMPONENT(ActivePetElement, Component)
public:
    void InitEmpty(Action onAddPetClicked);
    void Init(const PetTO& pet, Action onAddPetClicked, Action onPetModified);  // its profile opens when it is pressed

    const std::string& PetId() const { return petId; }  // empty: there is none
    CustomButton& ProfileButton() const { return *m_profileButton; }
    CustomButton& AddPetButton() const { return *m_AddPetButton; }

    void Welcome();                    // the pet has just come
    void SetSelected(bool on);         // it waits for the pet that is to have it
    void SetReplacementMode(bool on);  // a pet waits for one of the places
    void SetReplaceButtonActive(bool on);
    void RefreshNotification();
    void RefreshPetManaStatus();
    void ShowPetProfile();

private:
    void OnProfileClicked();
    void OnReplaceClicked();

    Ref<Image> petProfileIcon;
    Ref<Animator> animator;
    Ref<CustomButton> m_profileButton, m_AddPetButton, m_ReplacePetButton;
    Ref<GraphicChanger> petActiveGraphicChanger;  // filled or empty
    Ref<ManaStatusDisplay> manaStatusDisplay;
    Ref<SimpleAnimation> simpleAnimation;
    Ref<Object> notificationObj;

    std::string petId;
    Action onAddPet, onPetModified;
    bool replacementMode = false;
};
