#include "events/base/MetaGameInfoElements.h"

#include "app/GlobalContext.h"
#include "engine/ui/Widgets.h"
#include "model/board/MergeItemService.h"
#include "ui/UIService.h"

UI_TEMPLATE(MetaGameCollectInfoElement, infoText, amountText, image)
UI_TEMPLATE(MetaGameMergeItemInfoUI, mergeItemProgressionImages, mergeItemSpacingImages)

void MetaGameCollectInfoElement::Init(const std::string& text, int64_t amount, const UIService& uiService,
                                      const std::string& imageName, const std::string& spritesheetName) {
    infoText->SetText(text);
    amountText->SetText(std::to_string(amount));
    uiService.SetSpriteImage(spritesheetName, imageName, *image);
}

void MetaGameMergeItemInfoUI::InitDependencies(GlobalContext& context) {
    globalContext = &context;
    progressionManager = ScrollItemManager<Image>(mergeItemProgressionImages);
    spacingManager = ScrollItemManager<Image>(mergeItemSpacingImages);
}
void MetaGameMergeItemInfoUI::Init(std::string_view mergeGroupId) {
    const auto levels = globalContext->mergeItemService->GetAllItemLevelsInGroup(mergeGroupId);
    progressionManager.GetScrollItems(static_cast<int>(levels.size()));
    spacingManager.GetScrollItems(static_cast<int>(levels.size()) - 1);
    for (size_t i = 0; i < levels.size(); ++i) {
        globalContext->uiService->SetMergeItemSprite(levels[i], *progressionManager.items()[i]);
    }
}
