#include "config/GameConfig.h"
#include "devtools/LookSamples.h"
#include "shop/MultiPurchasePopup.h"
#include "shop/NoGemsPopup.h"
#include "shop/ShopHelper.h"
#include "shop/bundles/AvailableBundles.h"
#include "shop/bundles/BundlePopup.h"

LOOK_SAMPLE(NoGems, "UI/Shop/NoGemsPopup",
            [](GlobalContext& context, const std::string&) { NoGemsPopup::Show(context); })
LOOK_SAMPLE(MultiPurchase, "UI/Shop/MultiPurchasePopup", [](GlobalContext& context, const std::string&) {
    const InGameProduct& spins = Known(context.Config().GetInGameProductById("spinproduct2"));
    const auto buy = [&context, &spins](int amount) {
        std::ignore = ShopHelper::PurchaseInGameProduct(context, spins, ProductLocation::Shop, amount);
    };
    context.rootUI->Open<MultiPurchasePopup>(spins, 5, Callback<int>(&context, buy));
})
LOOK_SAMPLE(Bundle, "UI/Shop/BundlePopup", [](GlobalContext& context, const std::string&) {
    const auto offers = ShopHelper::GetAllAvailableShopBundles(context);
    if (offers.empty()) throw std::logic_error("nothing is on offer");
    BundlePopup::Show(context, *offers.back(), {});
})
