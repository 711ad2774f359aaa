#include "events/base/PlayButton.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "config/GameConfig.h"
#include "engine/ui/Button.h"
#include "model/CurrencyHelper.h"
#include "schema/currency.h"
#include "ui/UIService.h"

void InitPlayNewGameButton(GlobalContext& context, CustomButton& playButton, Image& playButtonImage,
                           const CurrencyAmount& price, bool isTicket) {
    const LocalisationRepository& texts = *context.localisation;
    const CurrencyTemplate* currency = context.Config().GetCurrencyById(price.currencyTemplateId);
    if (currency) context.uiService->SetSpriteImage("CommonUI", currency->iconName.str(), playButtonImage);
    playButton.SetLabelText(isTicket
                                ? texts.GetTranslation("PickOrBankMetaGame_NewGameButtonText")
                                : texts.GetFormattedTranslation("PickOrBankMetaGame_NewGameButtonWithAmountText",
                                                                CurrencyHelper::FormatCurrencyAmount(price.amount)));
    playButton.SetInteractable(true);
}
