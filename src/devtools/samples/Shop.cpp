#include "config/GameConfig.h"
#include "config/Products.h"
#include "devtools/LookSamples.h"
#include "engine/template/Templates.h"
#include "shop/MultiPurchasePopup.h"
#include "shop/NoGemsPopup.h"
#include "shop/ShopHelper.h"
#include "shop/bundles/AvailableBundles.h"
#include "shop/bundles/BundleIconButton.h"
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
LOOK_SAMPLE(BundleIcon, "Samples/BundleIcon", [](GlobalContext& context, const std::string& path) {
    const auto& bundles = context.Config().bundles;
    const auto withIcon = std::find_if(bundles.begin(), bundles.end(), [](const BundleProduct& bundle) {
        return bundle.availableInShop && !bundle.iconSprite.empty();
    });
    if (withIcon == bundles.end()) throw std::logic_error("no offer has an icon");
    Instantiate<BundleIconButton>(*Templates::Find(path), &context.rootUI->DialogLayer())->Init(context, *withIcon);
})
