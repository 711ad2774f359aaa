#include "events/screens/PlayButton.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "config/GameConfig.h"
#include "engine/ui/Button.h"
#include "model/CurrencyHelper.h"
#include "schema/currency.h"
#include "ui/UIService.h"

void InitPlayNewGameButton(GlobalContext& context, CustomButton& playButton, Image& playButtonImage,
                           const GamePrice& price) {
    const LocalisationRepository& texts = *context.localisation;
    const CurrencyTemplate* currency = context.Config().GetCurrencyById(price.amount->currencyTemplateId);
    if (currency) context.uiService->SetSpriteImage("CommonUI", currency->iconName, playButtonImage);
    playButton.SetLabelText(
        price.isTicket ? texts.GetTranslation("PickOrBankMetaGame_NewGameButtonText")
                       : texts.GetFormattedTranslation("PickOrBankMetaGame_NewGameButtonWithAmountText",
                                                       CurrencyHelper::FormatCurrencyAmount(price.amount->amount)));
    playButton.SetInteractable(true);
}
