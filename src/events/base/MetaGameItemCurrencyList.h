// The chain of an event's merge items, with what each of them brings.
#pragma once

#include "engine/template/Fields.h"
#include "schema/forward/board.h"

class GlobalContext;
class MergeItemDisplay;

class MetaGameCurrencyItemElement final : public Component {
    UI_COMPONENT(MetaGameCurrencyItemElement, Component)
public:
    void Init(GlobalContext& context, const ItemLevelTemplate& level, bool isLast);

private:
    Ref<MergeItemDisplay> mergeItemDisplay;
    Ref<Text> amountText;
    Ref<Image> divider;  // leads to the next one
};

class MetaGameItemCurrencyListCreator final : public Component {
    UI_COMPONENT(MetaGameItemCurrencyListCreator, Component)
public:
    void Init(GlobalContext& context, const std::vector<const ItemLevelTemplate*>& levels);

private:
    Template<MetaGameCurrencyItemElement> elementTemplate;
    Ref<Object> elementParent;
};
