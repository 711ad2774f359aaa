// How an event or a game is played, tip by tip. A template names the family of its texts and has a text for each:
//
//     MetaGameTipsPopup+popupBody tipClausePrefix=Bingo_Tip_       # Bingo_Tip_1, Bingo_Tip_2 ...
//       eventTip number=1
//       eventTip number=2
//
//     rootUI->OpenFrom<MetaGameTipsPopup>("UI/MetaGame/BingoTipsPopup");
#pragma once

#include "schema/forward/events.h"
#include "ui/UIPopup.h"

class MetaGameTipsPopup final : public UIPopup {
    UI_COMPONENT(MetaGameTipsPopup, UIPopup)
public:
    void Init();
    void Init(const MetaGameTemplate& event);  // its tips and picture in place of the template's; it may have fewer
    static std::string TipsOf(const MetaGameTemplate& event);  // the family of its texts

    PopupSize Size() const override { return {0.96f, 0.53f, 0.6f}; }
    std::string GetTitleText() const override { return title.empty() ? Translate("Standard_Tips") : title; }

private:
    void ShowTips(const std::string& prefix);

    std::vector<Ref<Text>> tips;
    Optional<Image> picture;
    std::string tipClausePrefix = "PickOrBankInfoPopup_Tip_";
};
