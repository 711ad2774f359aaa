#include "events/base/WhatsNextPopup.h"

#include "app/LocalisationRepository.h"
#include "app/TextArgument.h"
#include "app/TextFormatSettings.h"
#include "engine/ui/Widgets.h"

UI_TEMPLATE(WhatsNextPopup, descriptionText, unlockLevelMaterial)

void WhatsNextPopup::Init(int32_t unlockLevel) {
    const std::string land = Translate("PetSelectionDialog_UnlockFormat", unlockLevel);
    descriptionText->SetText(FormatText(descriptionText->GetText(),
                                        {Markup{TextFormatSettings::ApplyMaterialToText(land, unlockLevelMaterial)}}));
}
