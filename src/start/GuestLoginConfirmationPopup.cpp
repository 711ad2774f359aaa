#include "start/GuestLoginConfirmationPopup.h"

#include "engine/ui/Button.h"
#include "social/FacebookService.h"
#include "ui/currency/CurrencyDisplay.h"

UI_TEMPLATE(GuestLoginConfirmationPopup, guestButton, facebookButton, facebookLoginRewardCurrencyDisplay)

void GuestLoginConfirmationPopup::Init(Action onGuestLoginClicked, Action onFacebookLoginClicked) {
    Choose(*guestButton, std::move(onGuestLoginClicked));
    Choose(*facebookButton, std::move(onFacebookLoginClicked));
    const CurrencyAmount* reward = FacebookService::LoginReward(globalContext->Config());
    if (!reward) return;
    facebookLoginRewardCurrencyDisplay->InitDependencies(*globalContext);
    facebookLoginRewardCurrencyDisplay->ShowCurrency(
        *reward, {.usePlusSign = true, .showSingleAmount = true, .showAnimation = true});
}

void GuestLoginConfirmationPopup::Choose(CustomButton& button, Action choice) {
    button.SetAction(Action::To<&GuestLoginConfirmationPopup::Close>(this));
    button.onClick.Add(std::move(choice));
}
