#include "events/base/MetaGameInfoElements.h"

#include "engine/ui/Widgets.h"
#include "ui/UIService.h"
#include "ui/widgets/lists/ScrollItemManager.h"

UI_TEMPLATE(MetaGameCollectInfoElement, infoText, amountText, image)
UI_TEMPLATE(MetaGameMergeItemInfoUI, mergeItemProgressionImages, mergeItemSpacingImages)

void MetaGameCollectInfoElement::Init(const std::string& text, int64_t amount, const UIService& uiService,
                                      const std::string& imageName, const std::string& spritesheetName) {
    infoText->SetText(text);
    amountText->SetText(std::to_string(amount));
    uiService.SetSpriteImage(spritesheetName, imageName, *image);
}

void MetaGameMergeItemInfoUI::Init(const UIService& uiService, const std::vector<const ItemLevelTemplate*>& levels) {
    ScrollItemManager<Image>(mergeItemProgressionImages).GetScrollItems(static_cast<int>(levels.size()));
    ScrollItemManager<Image>(mergeItemSpacingImages).GetScrollItems(static_cast<int>(levels.size()) - 1);
    for (size_t i = 0; i < levels.size(); ++i) uiService.SetMergeItemSprite(levels[i], *mergeItemProgressionImages[i]);
}
