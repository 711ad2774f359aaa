// Offers coins, for gems, to who has too few for what they wanted.
//
//     NoCoinsPopup::Show(context, BuildPopup::kId, Action::To<&LandViewPage::RefreshBuildButtons>(this));
#pragma once

#include <string>

#include "engine/template/Fields.h"
#include "schema/forward.h"
#include "ui/UIPopup.h"

class InGameProductElement;

class NoCoinsPopup final : public UIPopup {
    UI_COMPONENT(NoCoinsPopup, UIPopup)
public:
    // Above the popup of that id when it is open.
    static void Show(GlobalContext& context, const std::string& parentPopupId, Action whenClosed);

    float width() const override { return PopupWidth; }
    float height() const override { return PopupHeight; }
    std::string popupDialogPrefabPath() const override { return "PopupDialog_WideTitle"; }
    std::string GetTitleText() const override { return Translate("NotEnoughCurrencyPopup_Coins"); }

    void Init(const InGameProduct& product);

private:
    void OnBought(const CurrencyAmount& bought, const InGameProduct& product);
    void GoToGems();

    Ref<InGameProductElement> inGameProductElement;
};
