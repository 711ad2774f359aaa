#include "events/base/MetaGameItemCurrencyList.h"

#include "app/GlobalContext.h"
#include "app/TextArgument.h"
#include "engine/ui/Widgets.h"
#include "model/CurrencyHelper.h"
#include "model/board/MergeItemService.h"
#include "schema/board.h"
#include "schema/config.h"
#include "schema/land_progress.h"
#include "schema/player.h"
#include "ui/widgets/displays/MergeItemDisplay.h"

UI_TEMPLATE(MetaGameCurrencyItemElement, mergeItemDisplay, amountText, divider)
UI_TEMPLATE(MetaGameItemCurrencyListCreator, elementTemplate, elementParent)

void MetaGameCurrencyItemElement::Init(const ItemLevelTemplate& level, const std::string& amountFormat) {
    mergeItemDisplay->ShowMergeItem(&level, *globalContext);
    const CurrencyAmount* brings = globalContext->Config().GetRewardKeyCurrencyAmount(
        level.GetRewardKey(), globalContext->player->coreInfo->landProgress->landNumber);
    amountText->SetText(brings ? FormatText(amountFormat, {CurrencyHelper::FormatCurrencyAmount(brings->amount)}) : "");
}
void MetaGameCurrencyItemElement::SetDividerEnabled(bool enabled) {
    if (divider) divider.get()->object->SetActive(enabled);
}

void MetaGameItemCurrencyListCreator::Init(std::string_view mergeItemGroupId, const std::string& amountFormat) {
    const auto levels = globalContext->mergeItemService->GetAllItemLevelsInGroup(mergeItemGroupId);
    object->SetActive(!levels.empty());  // some events are not played on the board
    for (const auto& old : elementParent->Children()) old->Destroy();
    for (const ItemLevelTemplate* level : levels) {
        MetaGameCurrencyItemElement& element = *elementTemplate.Instantiate(elementParent.get());
        element.InitDependencies(*globalContext);
        element.Init(*level, amountFormat);
        element.SetDividerEnabled(level != levels.back());
    }
}
