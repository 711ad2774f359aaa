// The invitation to connect the social network, the question to those who would rather not, and the gift to those who
// did. FacebookService opens them.
#pragma once

#include "ui/UIPopup.h"
#include "ui/currency/HeldBack.h"

class CurrencyDisplay;

class FacebookLoginPopup final : public UIPopup {
    UI_COMPONENT(FacebookLoginPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/Login/FacebookLoginPopup";

    // Connecting closes it, too: then one of the two follows, once it has succeeded or not.
    void Init(Action onLoginSuccess, bool showConfirmationPopupOnClose, Action onCloseWithoutLogin);

    void Close() override;

private:
    Ref<Text> freeCurrencyText;
    Ref<CustomButton> facebookConnectButton;

    void OnConnectClicked();
    void CloseForGood();

    bool asksOnClose = false;
    Action whenClosed, whenLoggedIn;
};

class FacebookConfirmationPopup final : public UIPopup {
    UI_COMPONENT(FacebookConfirmationPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/FacebookConfirmationPopup";

    void Init(const CurrencyAmount* reward, Action onConfirmed, Action onCancelled);

private:
    Ref<CustomButton> connectButton, cancelButton;
    Ref<CurrencyDisplay> rewardCurrencyDisplay;

    Action Answer(Action given);
};

class FacebookLoginRewardPopup final : public UIPopup {
    UI_COMPONENT(FacebookLoginRewardPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/Facebook/FacebookLoginRewardPopup";

    void Init(const CurrencyList& rewards, Action onComplete);  // credited in this frame, or held back until now

    void Close() override;

private:
    Ref<Text> rewardText;
    std::vector<Ref<CurrencyDisplay>> currencyDisplays;

    CurrencyList uncollected;
    HeldBack heldBack;
};
