#include "game/board/MergeGridColorSetUnlockedDialog.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "engine/ui/Widgets.h"
#include "schema/config.h"
#include "schema/lands.h"
#include "ui/RootUI.h"
#include "ui/main/GameLogicHandler.h"

UI_TEMPLATE(MergeGridColorSetUnlockedDialog, gridColor1, gridColor2)

MergeGridColorSetUnlockedDialog* MergeGridColorSetUnlockedDialog::Show(GlobalContext& context, int32_t colorSetId) {
    const LandGridColorsSetTemplate* set = context.Config().landGridColorsSetTemplates.Find(colorSetId);
    if (!set || !context.gameLogicHandler->SetMergeGridColors(colorSetId)) return nullptr;
    return context.rootUI->Open<MergeGridColorSetUnlockedDialog>(*set);
}

void MergeGridColorSetUnlockedDialog::Init(const LandGridColorsSetTemplate& set) {
    const LocalisationRepository& texts = *globalContext->localisation;
    SimpleDialog::Init(texts.GetTranslation("MergeGridColorSetUnlocked_Title"),
                       texts.GetFormattedTranslation("MergeGridColorSetUnlocked_Text", "menu_settings"));
    const auto& colors = set.GetColors(*globalContext->player->coreInfo, globalContext->Config());
    if (colors.size() < 2) return;
    Color first, second{0, 0, 0};  // of those that cannot be read
    ParseValue(first, colors[0]);
    ParseValue(second, colors[1]);
    gridColor1->SetColor(first);
    gridColor2->SetColor(second);
}
