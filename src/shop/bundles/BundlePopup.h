// One offer in a popup of its own: at the start of the game, and for who has too little of something.
//
//     const BundleProduct* offer = ShopHelper::GetCheapestShopBundle(context, CurrencyType::Standard);
//     if (offer) BundlePopup::Show(context, *offer, Action::To<&LandViewPage::RefreshBuildButtons>(this));
#pragma once

#include "engine/core/Routine.h"
#include "engine/template/Fields.h"
#include "schema/forward/shop.h"
#include "ui/UIPopup.h"

class SpecialOfferShopElement;

class BundlePopup final : public UIPopup {
    UI_COMPONENT(BundlePopup, UIPopup)
public:
    // The action comes when the player has seen what was bought, or at once when the offer cannot be had now.
    static void Show(GlobalContext& context, const BundleProduct& bundle, Action whenOver,
                     bool openingOnLaunch = false);

    void Init(const BundleProduct& offered, Action whenOver, bool openingOnLaunch);

    std::string GetTitleText() const override;
    void OnBehindPopupClicked() override;  // an offer that came by itself is not closed by accident

private:
    static Routine Open(Ref<GlobalContext> context, Shared<BundleProduct> bundle, Action whenOver,
                        bool openingOnLaunch);

    Ref<SpecialOfferShopElement> specialOfferShopElement;

    Shared<BundleProduct> bundle;
    bool openedOnLaunch = false;
};
