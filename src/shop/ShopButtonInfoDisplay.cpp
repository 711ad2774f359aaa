#include "shop/ShopButtonInfoDisplay.h"

#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "model/MetaGameService.h"
#include "model/VideoClaims.h"
#include "schema/config.h"
#include "shop/AdService.h"
#include "shop/ShopHelper.h"
#include "shop/bundles/AvailableBundles.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

UI_TEMPLATE(ShopButtonInfoDisplay, bundleActiveObject, notificationObject)

void ShopButtonInfoDisplay::Refresh() {
    const MainDialog* main = globalContext->rootUI->GetMainDialog();
    const bool isShopShown = main && main->CurrentPageType() == MainDialogPageType::Shop;
    bundleActiveObject->SetActive(!isShopShown && HasOffers());
    notificationObject->SetActive(!isShopShown && HasVideos());
}

bool ShopButtonInfoDisplay::HasOffers() const {
    const auto ladders = MetaGameService::GetInProgressMetaGamesOfType<LadderMetaGameTemplate>(
        *globalContext->player, globalContext->Config(), globalContext->serverTime->NowMs());
    return !ShopHelper::GetAllAvailableShopBundles(*globalContext).empty() ||
           std::ranges::any_of(ladders, [this](const auto* event) {
               return !MetaGame::Of(*event)->IsComplete(*globalContext->player);
           });
}
// A player who has just learned that there is no video is not called again.
bool ShopButtonInfoDisplay::HasVideos() const {
    if (globalContext->adService->HadNoVideo()) return false;
    const GameConfig& config = globalContext->Config();
    const auto pays = [&](const AdsWatchingProduct& video) {
        const CurrencyAdReward* reward = config.GetCurrencyAdRewardById(video.currencyAdRewardId);
        return reward && ShopHelper::IsVideoOnShelf(*globalContext, video) &&
               !VideoClaims::WhatLocks(*globalContext->player, *reward, globalContext->serverTime->NowMs());
    };
    return std::any_of(config.adsWatchingProducts.begin(), config.adsWatchingProducts.end(), pays);
}
