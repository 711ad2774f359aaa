// The chain of an event's merge items, with what each of them brings.
#pragma once

#include "engine/template/Fields.h"
#include "schema/forward.h"

class GlobalContext;
class MergeItemDisplay;

class MetaGameCurrencyItemElement final : public Component {
    UI_COMPONENT(MetaGameCurrencyItemElement, Component)
public:
    void InitDependencies(GlobalContext& context) { globalContext = &context; }
    void Init(const ItemLevelTemplate& level, const std::string& amountFormat);  // "+{0}"
    void SetDividerEnabled(bool enabled);

private:
    Ref<MergeItemDisplay> mergeItemDisplay;
    Ref<Text> amountText;
    Optional<Image> divider;  // leads to the next one

    Ref<GlobalContext> globalContext;
};

class MetaGameItemCurrencyListCreator final : public Component {
    UI_COMPONENT(MetaGameItemCurrencyListCreator, Component)
public:
    void InitDependencies(GlobalContext& context) { globalContext = &context; }
    void Init(std::string_view mergeItemGroupId, const std::string& amountFormat);

private:
    Template<MetaGameCurrencyItemElement> elementTemplate;
    Ref<Object> elementParent;

    Ref<GlobalContext> globalContext;
};
