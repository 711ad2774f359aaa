// The button that invites the player to connect the social network, with what that pays. Who has done so does not see
// it. The theme has it as `facebookOffer`; what it does is social/FacebookLoginOffer.h.
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"

class GlobalContext;

class FacebookLoginOfferBase : public Component {
    UI_COMPONENT(FacebookLoginOfferBase, Component)
public:
    virtual void Init(GlobalContext& context, Action onConnected) = 0;
    virtual void Refresh() = 0;
    virtual CustomButton& Button() const = 0;
};
