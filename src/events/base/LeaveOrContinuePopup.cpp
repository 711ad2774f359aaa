#include "events/base/LeaveOrContinuePopup.h"

#include "config/GameConfig.h"
#include "engine/ui/Widgets.h"
#include "schema/currency.h"
#include "ui/UIService.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(LeaveOrContinuePopup, costCurrencyImage, watchedAdGraphicChanger, continueButton, exitButton,
            remainingRoundText)

void LeaveOrContinuePopup::Init(const CurrencyAmount& cost, bool canWatchAd, const std::string& hint, Choice exit,
                                Choice goOn) {
    watchedAdGraphicChanger->SetActive(!canWatchAd);
    std::string price = goOn.label;
    if (const CurrencyTemplate* currency = globalContext->Config().GetCurrencyById(cost.currencyTemplateId)) {
        globalContext->uiService->SetSpriteImage("CommonUI", currency->iconName, *costCurrencyImage);
        price = "<sprite name=" + currency->iconName + "> " + price;
    }
    continueButton->SetLabelText(canWatchAd ? Translate("Standard_Watch") : price);
    continueButton->SetAction({this, [this, action = goOn.whenChosen] { Choose(action); }});
    exitButton->SetLabelText(exit.label);
    exitButton->SetAction({this, [this, action = exit.whenChosen] { Choose(action); }});
    remainingRoundText->object->SetActive(!hint.empty());
    remainingRoundText->SetText(hint);
}
void LeaveOrContinuePopup::Choose(const Action& whenChosen) {
    whenChosen();
    Close();
}
