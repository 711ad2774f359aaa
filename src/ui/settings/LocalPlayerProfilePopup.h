#pragma once

#include "ui/settings/AbstractPlayerProfilePopup.h"

class CustomDropdown;
class FacebookLoginOfferBase;
class LocalPlayerDisplay;
class TribeInfoDisplay;

class LocalPlayerProfilePopup final : public AbstractPlayerProfilePopup {
    UI_COMPONENT(LocalPlayerProfilePopup, AbstractPlayerProfilePopup)
public:
    static constexpr const char* kTemplate = "UI/PlayerProfile/PlayerProfilePopup";

    void Init(Action onPlayerNameOrIconChanged);

private:
    void ShowTribe();
    void EditPlayer();
    void OnPlayerChanged();
    void OnGenderChosen(const std::string& gender);
    void OnStarSignChosen(const std::string& starSign);

    Ref<LocalPlayerDisplay> localPlayerDisplay;
    Ref<TribeInfoDisplay> tribeInfoDisplay;
    Ref<CustomDropdown> genderDropdown, starSignDropdown;
    Ref<FacebookLoginOfferBase> facebookLogin;

    Action whenPlayerChanged;
};
