// How an event or a game is played, tip by tip. A template names the family of its texts and has a text for each:
//
//     MetaGameTipsPopup+popupBody tipClausePrefix=Bingo_Tip_       # Bingo_Tip_1, Bingo_Tip_2 ...
//       eventTip number=1
//       eventTip number=2
//
//     MetaGameTipsPopup::Show(*globalContext, "UI/MetaGame/BingoTipsPopup");
#pragma once

#include "ui/UIPopup.h"

class Text;

class MetaGameTipsPopup final : public UIPopup {
    UI_COMPONENT(MetaGameTipsPopup, UIPopup)
public:
    static void Show(GlobalContext& context, const std::string& templatePath, const Action& whenClosed = {});
    // Of another family of texts than the template's; it may have fewer.
    static void ShowTexts(GlobalContext& context, const std::string& templatePath, const std::string& prefix);

    float width() const override { return 0.96f; }
    float height() const override { return 0.53f; }
    float verticalPopupCenter() const override { return 0.6f; }
    std::string GetTitleText() const override { return Translate("Standard_Tips"); }

private:
    void Init(const std::string& prefix);

    std::vector<Ref<Text>> tips;
    std::string tipClausePrefix = "PickOrBankInfoPopup_Tip_";
};
