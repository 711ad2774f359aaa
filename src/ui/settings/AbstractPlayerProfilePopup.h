// What the profiles of all players have in common: id, gender and what was reached.
#pragma once

#include "ui/UIPopup.h"

class AbstractPlayerProfilePopup : public UIPopup {
    UI_COMPONENT(AbstractPlayerProfilePopup, UIPopup)
public:
    PopupSize Size() const override { return kStandard; }
    std::string GetTitleText() const override { return Translate("PlayerProfilePopup_Title"); }
    std::string GetPopupID() const override { return "PlayerProfilePopup"; }

protected:
    void Init(Shared<PlayerTO> player);
    void RefreshPlayerGender();

    Shared<PlayerTO> playerToDisplay;

private:
    void InitStats();
    void CopyUidToClipboard();

    Ref<CustomButton> copyIdButton;
    Ref<Text> uidText, starText, collectionText, attackText, cardText, defenceText, chestText, raidText;
    Ref<Image> genderImage;
    int maxPlayerIDCharacters = 10;
};
