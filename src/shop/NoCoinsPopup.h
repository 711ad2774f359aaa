// Offers coins, for gems, to who has too few for what they wanted.
//
//     NoCoinsPopup::Show(context, Action::To<&LandViewPage::RefreshBuildButtons>(this));
#pragma once

#include <string>

#include "shop/InGameProductPurchasePopup.h"

class NoCoinsPopup final : public InGameProductPurchasePopup {
    UI_COMPONENT(NoCoinsPopup, InGameProductPurchasePopup)
public:
    static constexpr const char* kTemplate = "UI/Shop/NoCoinsPopup";

    static void Show(GlobalContext& context, Action whenClosed);

protected:
    std::string GetDescription() const override { return Translate("NotEnoughCurrencyPopup_CoinsDesc"); }
};
