// The player's own profile. Its .cpp lies in src/social, which connects the social network.
#pragma once

#include "ui/settings/AbstractPlayerProfilePopup.h"

class CustomDropdown;
class FacebookLoginOffer;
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
    Ref<FacebookLoginOffer> facebookLogin;

    Action whenPlayerChanged;
};
