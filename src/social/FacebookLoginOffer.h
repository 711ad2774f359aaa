// The button that invites the player to connect the social network, with what that pays. Who has done so does not see
// it. The theme has it as `facebookOffer`.
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"

class CurrencyDisplay;
class CustomButton;
class GlobalContext;

class FacebookLoginOffer final : public Component {
    UI_COMPONENT(FacebookLoginOffer, Component)
public:
    void Init(GlobalContext& context, Action onConnected);
    void Refresh();
    CustomButton& Button() const { return *button; }

private:
    void OnClicked();
    void OnConnected();

    Ref<CustomButton> button;
    Ref<CurrencyDisplay> rewardDisplay;

    Ref<GlobalContext> globalContext;
    Action whenConnected;
};
