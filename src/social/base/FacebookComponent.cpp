#include "social/base/FacebookComponent.h"

#include "app/GameLogger.h"
#include "app/GlobalContext.h"
#include "engine/template/Fields.h"
#include "ui/RootUI.h"

UI_TEMPLATE(FacebookComponent)

SocialNetwork& FacebookComponent::Network() const {
    return *globalContext->outsideServices->socialNetwork;
}

void FacebookComponent::InitDependencies(GlobalContext& context) {
    globalContext = &context;
    AwakeInit();
}

void FacebookComponent::AwakeInit() {
    if (Network().IsInitialized()) return ActivateApp();
    Network().Init(Action::To<&FacebookComponent::ActivateApp>(this));
}
void FacebookComponent::ActivateApp() {
    if (!Network().IsInitialized()) return GameLogger::Log("Couldn't initialize Facebook");
    Network().ActivateApp();
}

void FacebookComponent::OnApplicationPause(bool paused) {
    if (!paused) AwakeInit();
}

void FacebookComponent::FBLogin(Callback<ServiceResult> onFinished) {
    Network().LogIn({"public_profile", "email", "user_friends"},
                    {this, [this, onFinished = std::move(onFinished)](ServiceResult result) {
                         CheckAccount();
                         onFinished(result);
                     }});
}

// Not before the main screen is open: until then somebody else may be logging in, while the record is still that of the
// last player.
void FacebookComponent::CheckAccount() {
    const auto account = Network().Account();
    const Shared<PlayerTO>& player = globalContext->player;
    if (!account || !globalContext->rootUI->GetMainDialog() || player->coreInfo->linkedFacebookId.empty()) return;
    if (player->coreInfo->linkedFacebookId != account->userId) Network().LogOut();
}
