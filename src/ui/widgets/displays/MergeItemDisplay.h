// Picture, name and level of a merge item in lists and popups.
//
//     wanted: MergeItemDisplay
//       itemImage: image keepAspect
//       itemNameText: text
//
//     wanted->ShowMergeItem("bloom-4", *globalContext);
#pragma once

#include <string_view>

#include "engine/template/Fields.h"
#include "schema/forward/board.h"

class GlobalContext;

class MergeItemDisplay final : public Component {
    UI_COMPONENT(MergeItemDisplay, Component)
public:
    // Arguments that name no item change nothing.
    void ShowMergeItem(const ItemLevelTemplate* level, const GlobalContext& context);
    void ShowMergeItem(std::string_view groupIdAndLevel, const GlobalContext& context);

private:
    Ref<Image> itemImage;
    Optional<Text> itemNameText, itemLevelText;
};
