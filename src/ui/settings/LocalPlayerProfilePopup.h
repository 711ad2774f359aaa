#pragma once

#include "schema/forward/currency_types.h"
#include "ui/RootUI.h"
#include "ui/settings/AbstractPlayerProfilePopup.h"

class CustomDropdown;
class FacebookLoginOfferBase;
class LocalPlayerDisplay;
class TribeInfoDisplay;

class LocalPlayerProfilePopup final : public AbstractPlayerProfilePopup, public ICurrencyChangeListener {
    UI_COMPONENT(LocalPlayerProfilePopup, AbstractPlayerProfilePopup)
public:
    static constexpr const char* kTemplate = "UI/PlayerProfile/PlayerProfilePopup";

    void Init(Action onPlayerNameOrIconChanged);
    void PlayerCurrencyChanged(CurrencyType currencyType) override;

private:
    void ShowTribe();
    void ShowPlayer();
    void EditPlayer();
    void OnPlayerChanged();
    void OnGenderChosen(const std::string& gender);
    void OnStarSignChosen(const std::string& starSign);

    Ref<LocalPlayerDisplay> localPlayerDisplay;
    Ref<TribeInfoDisplay> tribeInfoDisplay;
    Ref<CustomDropdown> genderDropdown, starSignDropdown;
    Ref<FacebookLoginOfferBase> facebookLogin;
    Ref<CustomButton> playerIconButton;

    Action whenPlayerChanged;
};
