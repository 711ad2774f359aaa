#include "devtools/LookSamples.h"
#include "shop/NoGemsPopup.h"
#include "shop/bundles/BundlePopup.h"
#include "shop/bundles/BundleRules.h"

LOOK_SAMPLE(NoGems, "UI/Shop/NoGemsPopup",
            [](GlobalContext& context, const std::string&) { NoGemsPopup::Show(context); })
LOOK_SAMPLE(Bundle, "UI/Shop/BundlePopup", [](GlobalContext& context, const std::string&) {
    BundlePopup::Show(context, *ShopHelper::GetAllAvailableShopBundles(context).back(), {});
})
