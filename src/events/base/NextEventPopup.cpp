#include "events/base/NextEventPopup.h"

#include "app/LocalisationRepository.h"
#include "config/GameConfig.h"
#include "engine/ui/Widgets.h"
#include "model/MetaGame.h"
#include "schema/currency.h"
#include "ui/UIService.h"

UI_TEMPLATE(NextEventPopup, metaGameIconImage, titleText, descriptionText, landUnlockText)

void NextEventPopup::Init(const MetaGameTemplate& event) {
    const LocalisationRepository& texts = *globalContext->localisation;
    globalContext->uiService->SetMetaGamePicture(event, *metaGameIconImage);
    titleText->SetText(texts.GetMetaGameName(event.nameTextId));
    const std::string description = event.id + "_MetaDescription";
    const CurrencyTemplate* currency =
        globalContext->Config().GetCurrencyById(MetaGame::Of(event)->GetAssociatedCurrencyID());
    descriptionText->SetText(currency ? texts.GetFormattedTranslation(description, currency->iconName)
                                      : texts.GetTranslation(description));
    landUnlockText->SetText(texts.GetFormattedTranslation("Standard_UnlockLevel", event.requiredLand));
}
