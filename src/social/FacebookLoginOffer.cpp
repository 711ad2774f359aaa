#include "social/FacebookLoginOffer.h"

#include "app/GlobalContext.h"
#include "engine/ui/Button.h"
#include "social/base/FacebookService.h"
#include "ui/currency/CurrencyDisplay.h"

UI_TEMPLATE(FacebookLoginOffer, button, rewardDisplay)

void FacebookLoginOffer::Init(GlobalContext& context, Action onConnected) {
    globalContext = &context;
    whenConnected = std::move(onConnected);
    rewardDisplay->InitDependencies(context);
    button->SetAction<&FacebookLoginOffer::OnClicked>(this);
    context.facebookService->onConnected.Add<&FacebookLoginOffer::Refresh>(this);
    Refresh();
}

void FacebookLoginOffer::Refresh() {
    const bool isConnected = FacebookService::IsFacebookLinked(*globalContext->player->coreInfo) &&
                             globalContext->outsideServices->socialNetwork->Account();
    object->SetActive(!isConnected);
    const CurrencyAmount* reward = FacebookService::LoginReward(*globalContext);
    rewardDisplay->object->SetActive(reward != nullptr);
    if (reward) rewardDisplay->ShowCurrency(*reward, {.usePlusSign = true, .showSingleAmount = true});
}

void FacebookLoginOffer::OnClicked() {
    globalContext->facebookService->OpenFacebookLoginDialog(Action::To<&FacebookLoginOffer::OnConnected>(this));
}
void FacebookLoginOffer::OnConnected() {
    Refresh();
    whenConnected();
}
