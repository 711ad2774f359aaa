#include "events/base/MetaGameItemCurrencyList.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "engine/ui/Widgets.h"
#include "model/CurrencyHelper.h"
#include "schema/board.h"
#include "schema/config.h"
#include "ui/widgets/displays/MergeItemDisplay.h"

UI_TEMPLATE(MetaGameCurrencyItemElement, mergeItemDisplay, amountText, divider)
UI_TEMPLATE(MetaGameItemCurrencyListCreator, elementTemplate, elementParent)

void MetaGameCurrencyItemElement::Init(GlobalContext& context, const ItemLevelTemplate& level, bool isLast) {
    mergeItemDisplay->ShowMergeItem(&level, context);
    const CurrencyAmount* brings =
        context.Config().GetRewardKeyCurrencyAmount(level.GetRewardKey(), context.LandNumber());
    amountText->SetText(brings
                            ? context.localisation->GetFormattedTranslation(
                                  "MetaGame_CurrencyPointFormat", CurrencyHelper::FormatCurrencyAmount(brings->amount))
                            : "");
    divider->object->SetActive(!isLast);
}

void MetaGameItemCurrencyListCreator::Init(GlobalContext& context,
                                           const std::vector<const ItemLevelTemplate*>& levels) {
    object->SetActive(!levels.empty());  // some events are not played on the board
    for (const auto& old : elementParent->Children()) old->Destroy();
    for (const ItemLevelTemplate* level : levels) {
        elementTemplate.Instantiate(elementParent.get())->Init(context, *level, level == levels.back());
    }
}
