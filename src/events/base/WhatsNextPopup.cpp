#include "events/base/WhatsNextPopup.h"

#include "app/LocalisationRepository.h"
#include "app/TextFormatSettings.h"
#include "engine/ui/Widgets.h"

UI_TEMPLATE(WhatsNextPopup, titleText, descriptionText, unlockLevelMaterial)
UI_TEMPLATE(WhatsNextMiniGamePopup)
UI_TEMPLATE(WhatsNextTournamentPopup)
UI_TEMPLATE(WhatsNextWheelPopup)

void WhatsNextPopup::Init(int32_t unlockLevel) {
    const LocalisationRepository& texts = *globalContext->localisation;
    const std::string land = texts.GetFormattedTranslation("PetSelectionDialog_UnlockFormat", unlockLevel);
    titleText->SetText(texts.GetTranslation(TextKeys().title));
    descriptionText->SetText(texts.GetFormattedTranslation(
        TextKeys().description, Markup{TextFormatSettings::ApplyMaterialToText(land, unlockLevelMaterial)}));
}
