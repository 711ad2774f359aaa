// A line that says something about an item, with its picture. Any template may have one:
//
//     hint: MergeGridInfoElement+row
//       messageText: text
//       mergeItemDisplay: MergeItemDisplay
//         itemImage: image keepAspect
//
//     hint->ShowItem(*globalContext, text, *level);
#pragma once

#include "engine/template/Fields.h"
#include "schema/forward/board.h"

class GlobalContext;
class MergeItemDisplay;

class MergeGridInfoElement final : public Component {
    UI_COMPONENT(MergeGridInfoElement, Component)
public:
    void ShowItem(const GlobalContext& context, const std::string& message, const ItemLevelTemplate& item);
    void SetMessageText(const std::string& message);  // leaves the line shown or hidden as it was
    void Hide();

private:
    void SetVisible(bool visible);

    Ref<Text> messageText;
    Ref<MergeItemDisplay> mergeItemDisplay;
};
