#include "start/GuestLoginConfirmationPopup.h"

#include "engine/ui/Button.h"
#include "social/base/FacebookService.h"
#include "ui/currency/CurrencyDisplay.h"

UI_TEMPLATE(GuestLoginConfirmationPopup, guestButton, facebookButton, facebookReward,
            facebookLoginRewardCurrencyDisplay)

void GuestLoginConfirmationPopup::Init(Action onGuestLoginClicked, Action onFacebookLoginClicked) {
    guestButton->onClick.Add(std::move(onGuestLoginClicked));
    facebookButton->onClick.Add(std::move(onFacebookLoginClicked));
    const CurrencyAmount* reward = FacebookService::FirstLoginReward(*globalContext);
    facebookReward->SetActive(reward != nullptr);
    if (!reward) return;
    facebookLoginRewardCurrencyDisplay->InitDependencies(*globalContext);
    facebookLoginRewardCurrencyDisplay->ShowCurrency(
        *reward, {.usePlusSign = true, .showSingleAmount = true, .showAnimation = true});
}
