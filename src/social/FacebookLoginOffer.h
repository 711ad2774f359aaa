#pragma once

#include "ui/FacebookLoginOfferBase.h"

class CurrencyDisplay;

class FacebookLoginOffer final : public FacebookLoginOfferBase {
    UI_COMPONENT(FacebookLoginOffer, FacebookLoginOfferBase)
public:
    void Init(GlobalContext& context, Action onConnected) override;
    void Refresh() override;
    CustomButton& Button() const override { return *button; }

private:
    void OnClicked();
    void OnConnected();

    Ref<CustomButton> button;
    Ref<CurrencyDisplay> rewardDisplay;

    Ref<GlobalContext> globalContext;
    Action whenConnected;
};
