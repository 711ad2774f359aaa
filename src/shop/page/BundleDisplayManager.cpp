#include "shop/page/BundleDisplayManager.h"

#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "config/Products.h"
#include "engine/core/Milliseconds.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "game/board/MetaGameManager.h"
#include "model/PlayerService.h"
#include "schema/currency_types.h"
#include "shop/bundles/AvailableBundles.h"
#include "shop/page/ShopPage.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"
#include "ui/widgets/displays/TimeDisplays.h"

UI_TEMPLATE(BundleDisplayManager, iconImage, saleText, timeSlider)

void BundleDisplayManager::InitDialogOpener() {
    GetButton()->SetAction<&BundleDisplayManager::GoToOffers>(this);  // while reels turn the shop waits for them
    Refresh();
}

void BundleDisplayManager::Refresh() {
    const bool mayBuy = PlayerService::HasCompletedInitialTutorial(*globalContext->player, globalContext->Config());
    const auto offers =
        mayBuy ? ShopHelper::GetAllAvailableShopBundles(*globalContext) : std::vector<const BundleProduct*>();
    const BundleProduct* soonest = nullptr;
    int64_t left = 0;
    for (const BundleProduct* offer : offers) {
        if (!offer->HasTimeLimit()) continue;
        const int64_t itsTime = ShopHelper::GetTimeToBundleEndMS(*globalContext, *offer);
        if (!soonest || itsTime < left) soonest = offer, left = itsTime;
    }
    saleText->object->SetActive(!soonest);
    timeSlider->object->SetActive(soonest != nullptr);
    if (soonest) {
        const int64_t end = globalContext->serverTime->NowMs() + left;
        timeSlider->InitDependencies(*globalContext);
        timeSlider->Reset(end - soonest->bundleTimeLimitMins * MinuteMS, end,
                          Action::To<&BundleDisplayManager::Refresh>(this));
    }
    const auto withIcon = std::ranges::find_if(offers, [](const auto* offer) { return !offer->iconSprite.empty(); });
    const BundleProduct* shown = soonest && !soonest->iconSprite.empty() ? soonest
                                 : withIcon != offers.end()              ? *withIcon
                                                                         : nullptr;
    globalContext->uiService->SetSpriteImage("Shop", shown ? shown->iconSprite : "coins_sack", *iconImage);

    const bool wasActive = object->IsActive();
    object->SetActive(!offers.empty());
    // First or last of the column.
    if (soonest) {
        object->MoveToBack();
    } else {
        object->MoveToFront();
    }
    const MetaGameManager* events = MetaGameManager::Of(*globalContext);
    if (events && wasActive != object->IsActive()) events->RefreshButtons();
}

void BundleDisplayManager::GoToOffers() {
    MainDialog* main = globalContext->rootUI->GetMainDialog();
    main->GoToShop(CurrencyType::Premium);
    if (ShopPage* shop = main->GetPage<ShopPage>()) shop->GoToOffers();
}
