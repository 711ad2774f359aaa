// Tells the player that there will be more.
#pragma once

#include "engine/template/Fields.h"
#include "ui/UIPopup.h"

class ComingSoonPopup final : public UIPopup {
    UI_COMPONENT(ComingSoonPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/ComingSoonPopup";

    PopupSize Size() const override { return kStandard; }
    std::string GetTitleText() const override { return Translate("ComingSoon_Title"); }
    std::string GetPopupID() const override { return "ComingSoonPopup"; }
    std::string popupDialogPrefabPath() const override { return "PopupDialog_WideTitle"; }
    bool CloseOnClickBehindPopup() const override { return false; }

protected:
    void OnCreated() override;

private:
    Ref<CustomButton> confirmButton;
};
