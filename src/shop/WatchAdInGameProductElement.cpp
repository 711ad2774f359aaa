#include "shop/WatchAdInGameProductElement.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "app/TimeFormatHelper.h"
#include "engine/core/Milliseconds.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerCurrencyService.h"
#include "model/VideoClaims.h"
#include "schema/chests.h"
#include "schema/config.h"
#include "schema/progress.h"
#include "shop/InGameProductElement.h"
#include "shop/ShopElementExtraRewards.h"
#include "shop/VideoRewardsService.h"
#include "ui/UIService.h"
#include "ui/widgets/displays/TimeDisplays.h"

UI_TEMPLATE(WatchAdInGameProductElement, productImage, descriptionText, subtitleText, buyButton, timerSlider,
            extraRewards, outstandingFrame, outstandingShine)

void WatchAdInGameProductElement::Init(GlobalContext& context, const AdsWatchingProduct& product, Watched whenWatched) {
    globalContext = &context;
    watchAdProduct = product.Clone();
    onWatched = std::move(whenWatched);
    timerSlider->InitDependencies(context);
    const CurrencyAdReward* reward = context.Config().GetCurrencyAdRewardById(product.currencyAdRewardId);
    if (extraRewards) extraRewards.get()->Init(context);
    if (reward && !reward->chestIds.empty()) {
        ShowChest(reward->chestIds[0]);
    } else {
        ShowCurrency();
    }
    const int64_t interval = reward ? reward->minSecondsBetweenClaims * SecondMS : 0;
    subtitleText->SetText(context.localisation->GetFormattedTranslation(
        "AdsWatchingProduct_RefreshTimeFormat", TimeFormatHelper::FormatTimeSpanText(interval, *context.localisation)));
    buyButton->SetAction<&WatchAdInGameProductElement::WatchAdToBuy>(this);
    RefreshLockedState();
}

Shared<CurrencyAmount> WatchAdInGameProductElement::Reward() const {
    const CurrencyAdRewardMatrix* row = globalContext->videoRewardsService->GetAdRewardMatrix(
        *globalContext->player, watchAdProduct->currencyAdRewardId);
    return protobuf::Make<CurrencyAmount>(CurrencyHelper::CurrencyTemplateId(watchAdProduct->currencyType),
                                          row ? row->rewardAmount : 0);
}
void WatchAdInGameProductElement::ShowCurrency() {
    globalContext->uiService->SetSpriteImage("Shop", watchAdProduct->spriteName, *productImage);
    descriptionText->SetText(
        InGameProductElement::DescriptionOf(*globalContext, *Reward(), watchAdProduct->currencyType));
}
void WatchAdInGameProductElement::ShowChest(std::string_view chestId) {
    globalContext->uiService->SetSpriteImage("ChestsAndCardCommon", watchAdProduct->spriteName, *productImage);
    const ChestTemplate* chest = globalContext->Config().GetChestById(chestId);
    if (!chest) return;
    const std::string name = LocalisationRepository::GetEnum(chest->chestType);
    descriptionText->SetText(globalContext->localisation->GetTranslation(name));
}

void WatchAdInGameProductElement::RefreshLockedState() {
    const CurrencyAdReward* reward =
        globalContext->Config().GetCurrencyAdRewardById(watchAdProduct->currencyAdRewardId);
    const CurrencyAdRewardInfo* claims =
        reward ? VideoClaims::WhatLocks(*globalContext->player, *reward, globalContext->serverTime->NowMs()) : nullptr;
    buyButton->object->SetActive(!claims);
    subtitleText->object->SetActive(!claims);
    timerSlider->object->SetActive(claims != nullptr);
    for (const auto& look : {outstandingFrame, outstandingShine}) {
        if (look) look.get()->SetActive(watchAdProduct->useOutStandingFrame && !claims);
    }
    if (!claims) return;
    timerSlider->Reset(claims->lastClaimed, VideoClaims::CountsUntil(*reward, *claims),
                       Action::To<&WatchAdInGameProductElement::RefreshLockedState>(this));
}

void WatchAdInGameProductElement::WatchAdToBuy() {
    globalContext->videoRewardsService->OnVideoRewardClicked(
        watchAdProduct->currencyAdRewardId.str(),
        Callback<bool>::To<&WatchAdInGameProductElement::OnVideoClosed>(this));
}
void WatchAdInGameProductElement::OnVideoClosed(bool isRewardDue) {
    if (!isRewardDue) return;
    RefreshLockedState();
    const auto earned = Reward();
    StartLastingRoutine(TellOfReward(earned, HeldBack(*globalContext->playerCurrencyService, *earned)));
}
Routine WatchAdInGameProductElement::TellOfReward(Shared<CurrencyAmount> earned, HeldBack prize) {
    constexpr double kMomentSeconds = 1.25;  // to find back from the video
    co_await Wait{kMomentSeconds};
    prize.LetGo();
    onWatched(*earned, *watchAdProduct);
}
