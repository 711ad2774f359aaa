// Asks who wants to play as a guest whether they would not rather connect.
#pragma once

#include "ui/UIPopup.h"

class CurrencyDisplay;

class GuestLoginConfirmationPopup final : public UIPopup {
    UI_COMPONENT(GuestLoginConfirmationPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/Login/GuestLoginConfirmationPopup";

    void Init(Action onGuestLoginClicked, Action onFacebookLoginClicked);

private:
    Ref<CustomButton> guestButton, facebookButton;
    Ref<Object> facebookReward;
    Ref<CurrencyDisplay> facebookLoginRewardCurrencyDisplay;
};
