#include "game/board/MergeItemInfoPopup.h"

#include "app/LocalisationRepository.h"
#include "engine/ui/Widgets.h"
#include "game/board/items/MergeItemService.h"
#include "schema/board.h"
#include "schema/config.h"
#include "ui/RootUI.h"
#include "ui/widgets/displays/MergeItemDisplay.h"
#include "ui/widgets/lists/ScrollItemManager.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(MergeItemInfoElement, mergeItemDisplay, stageNumberText, arrowImage, selectedGraphicChanger)
UI_TEMPLATE(MergeItemInfoPopup, templateDisplayParent, generatorArea, chainNameText, levels, generatorItemViewElement)

void MergeItemInfoPopup::Show(GlobalContext& context, std::string_view groupIdAndLevel) {
    const ItemLevelTemplate* level = context.Config().GetMergeItemLevelById(groupIdAndLevel);
    if (!level) return;
    context.rootUI->OpenAbove<MergeItemInfoPopup>(level->GetID(), level->GetLevel());
}

void MergeItemInfoPopup::Init(std::string_view groupId, int32_t level) {
    std::vector<const ItemLevelTemplate*> chain;  // some of its levels may be missing
    for (const ItemLevelTemplate& item : globalContext->Config().itemLevels) {
        if (item.GetID() == groupId) chain.push_back(&item);
    }
    std::ranges::sort(chain, {}, &ItemLevelTemplate::GetLevel);
    if (!chain.empty()) chainNameText->SetText(globalContext->localisation->GetMergeItemName(*chain[0]));
    int stage = 0;
    ShowEach(levels, chain, [&](MergeItemInfoElement& element, const ItemLevelTemplate* item) {
        element.mergeItemDisplay->ShowMergeItem(item, *globalContext);
        element.stageNumberText.get()->SetText(std::to_string(++stage));
        element.arrowImage.get()->SetActive(item != chain.back());
        element.selectedGraphicChanger.get()->SetActive(item->GetLevel() == level);
    });
    const ItemLevelTemplate* generator = globalContext->mergeItemService->FindGeneratorForGroup(groupId);
    generatorArea->SetActive(generator);
    generatorItemViewElement->mergeItemDisplay->ShowMergeItem(generator, *globalContext);
    // A short chain would be lost in the popup, as any would be on a tablet.
    const Vec2 size = templateDisplayParent->Size(), room = templateDisplayParent->Parent()->Size();
    templateDisplayParent->SetScale(std::clamp(std::min(room.x / size.x, room.y / size.y), 1.f, 1.4f));
}
