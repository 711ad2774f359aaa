#pragma once

#include "ui/settings/AbstractPlayerProfilePopup.h"

class CustomDropdown;
class FacebookLoginOfferBase;
class LocalPlayerDisplay;

class LocalPlayerProfilePopup final : public AbstractPlayerProfilePopup {
    UI_COMPONENT(LocalPlayerProfilePopup, AbstractPlayerProfilePopup)
public:
    static constexpr const char* kTemplate = "UI/PlayerProfile/PlayerProfilePopup";

    void Init(Action onPlayerNameOrIconChanged);

private:
    void EditPlayer();
    void OnPlayerChanged();
    void OnGenderChosen(const std::string& gender);
    void OnStarSignChosen(const std::string& starSign);

    Ref<LocalPlayerDisplay> localPlayerDisplay;
    Ref<CustomButton> playerIconButton, editNameButton;
    Ref<CustomDropdown> genderDropdown, starSignDropdown;
    Ref<FacebookLoginOfferBase> facebookLogin;

    Action whenPlayerChanged;
};
