// What the profiles of all players have in common: id, gender and what was reached.
#pragma once

#include "ui/UIPopup.h"

class AbstractPlayerProfilePopup : public UIPopup {
    UI_COMPONENT(AbstractPlayerProfilePopup, UIPopup)

protected:
    void Init(Shared<PlayerTO> player);
    void InitStats();
    void RefreshPlayerGender();

    Shared<PlayerTO> playerToDisplay;

private:
    void CopyUidToClipboard();

    Ref<Object> idRow;
    Ref<Text> uidText, starText, collectionText, attackText, cardText, defenceText, chestText, raidText;
    Ref<Image> genderImage;
    int maxPlayerIDCharacters = 10;
};
