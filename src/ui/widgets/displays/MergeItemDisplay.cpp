#include "ui/widgets/displays/MergeItemDisplay.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "engine/ui/Widgets.h"
#include "schema/board.h"
#include "schema/config.h"
#include "ui/UIService.h"

UI_TEMPLATE(MergeItemDisplay, itemImage, itemNameText, itemLevelText)

void MergeItemDisplay::ShowMergeItem(const ItemLevelTemplate* level, const GlobalContext& context) {
    if (!level) return;
    context.uiService->SetMergeItemSprite(level, *itemImage);
    const LocalisationRepository& texts = *context.localisation;
    if (Text* name = itemNameText.get()) name->SetText(texts.GetMergeItemName(*level));
    if (Text* number = itemLevelText.get()) {
        number->SetText(texts.GetFormattedTranslation("ItemInfoPopup_LevelFormat", level->GetLevel()));
    }
}
void MergeItemDisplay::ShowMergeItem(std::string_view groupIdAndLevel, const GlobalContext& context) {
    ShowMergeItem(context.Config().GetMergeItemLevelById(groupIdAndLevel), context);
}
