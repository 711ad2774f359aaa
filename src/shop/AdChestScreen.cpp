#include "shop/AdChestScreen.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "config/GameConfig.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "schema/ads.h"
#include "schema/chests.h"
#include "shop/VideoRewardsService.h"
#include "ui/UIService.h"

UI_TEMPLATE(AdChestScreen, animator, chestImage, chestNameText, watchAdButton, cancelButton)
UI_TRIGGERS(AdChestScreen, animator, {"Appear", {}}, {"Close", {}})

namespace {
const CurrencyAdReward* RewardOf(const GlobalContext& context, const std::string& watchAdProductId) {
    const AdsWatchingProduct* product = context.Config().GetAdsWAtchingProductById(watchAdProductId);
    return product ? context.Config().GetCurrencyAdRewardById(product->currencyAdRewardId) : nullptr;
}
}  // namespace

std::string AdChestScreen::ChestOf(const GlobalContext& context, const std::string& watchAdProductId) {
    const CurrencyAdReward* reward = RewardOf(context, watchAdProductId);
    return reward && !reward->chestIds.empty() ? reward->chestIds[0].str() : "";
}

void AdChestScreen::Init(GlobalContext& context, const std::string& watchAdProductId, Callback<bool> onClosed) {
    globalContext = &context;
    productId = watchAdProductId;
    onClose = std::move(onClosed);
    if (const ChestTemplate* chest = context.Config().GetChestById(ChestOf(context, productId))) {
        context.uiService->SetSpriteImage("ChestsAndCardCommon", chest->shopSpriteName, *chestImage);
        chestNameText->SetText(context.localisation->GetTranslation(LocalisationRepository::GetEnum(chest->chestType)));
    }
    watchAdButton->SetAction<&AdChestScreen::WatchAdToBuy>(this);
    cancelButton->SetAction<&AdChestScreen::Close>(this);
}

void AdChestScreen::Open() {
    open = true;
    object->SetActive(true);
    animator->SetTrigger("Appear");
}

void AdChestScreen::WatchAdToBuy() {
    const CurrencyAdReward* reward = RewardOf(*globalContext, productId);
    if (!reward || !globalContext->videoRewardsService->IsAdRewardAvailable(productId)) return Close();
    globalContext->videoRewardsService->OnVideoRewardClicked(reward->id.str(),
                                                             Callback<bool>::To<&AdChestScreen::OnAdClosed>(this));
}

// After closing a video too early, the player may begin again, or leave the chest.
void AdChestScreen::OnAdClosed(bool isRewardDue) {
    adWatched = isRewardDue;
    if (adWatched) Close();
}

void AdChestScreen::Close() {
    if (!std::exchange(open, false)) return;
    animator->SetTrigger("Close");
    onClose(adWatched);
}
