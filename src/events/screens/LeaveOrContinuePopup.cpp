#include "events/screens/LeaveOrContinuePopup.h"

#include "engine/ui/Button.h"
#include "events/screens/LoseDialog.h"
#include "events/screens/PrizeRow.h"

UI_TEMPLATE(LeaveOrContinuePopup, rewards, costImage, continueButton, exitButton, remainingRoundText)

void LeaveOrContinuePopup::Init(const LostGame& game, const std::string& exitLabel, Action exit, Action goOn) {
    rewards->Show(*globalContext, game.winnings);
    ShowPriceToContinue(*globalContext, game, *continueButton, *costImage);
    continueButton->SetAction({this, [this, goOn] { Choose(goOn); }});
    exitButton->SetLabelText(exitLabel);
    exitButton->SetAction({this, [this, exit] { Choose(exit); }});
    remainingRoundText->object->SetActive(!game.hint.empty());
    remainingRoundText->SetText(game.hint);
}
// Closed first: what the choice opens, such as an offer of gems, would close with it.
void LeaveOrContinuePopup::Choose(Action whenChosen) {
    Close();
    whenChosen();
}
