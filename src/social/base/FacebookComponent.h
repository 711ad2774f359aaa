// Keeps the social network's SDK awake and logs in to it. FacebookService is what the features ask.
#pragma once

#include "engine/core/Callback.h"
#include "engine/scene/Component.h"
#include "services/OutsideServices.h"
#include "ui/ContextUser.h"

class GlobalContext;

class FacebookComponent : public Component, public ContextUser {
    UI_COMPONENT(FacebookComponent, Component)
public:
    void InitDependencies(GlobalContext& context) override;
    void AwakeInit();

    // Somebody who has logged in there with another account than the one that this game belongs to is logged out again.
    void FBLogin(Callback<ServiceResult> onFinished);

protected:
    void OnApplicationPause(bool paused) override;

private:
    SocialNetwork& Network() const;
    void ActivateApp();
    void CheckAccount();
};
