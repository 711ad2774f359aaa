#include "game/board/MergeGridInfoElement.h"

#include "engine/ui/Widgets.h"
#include "ui/widgets/displays/MergeItemDisplay.h"

UI_TEMPLATE(MergeGridInfoElement, messageText, mergeItemDisplay)

void MergeGridInfoElement::ShowItem(const GlobalContext& context, const std::string& message,
                                    const ItemLevelTemplate& item) {
    SetMessageText(message);
    SetVisible(true);
    mergeItemDisplay->ShowMergeItem(&item, context);
}
void MergeGridInfoElement::SetMessageText(const std::string& message) {
    messageText->SetText(message);
}
void MergeGridInfoElement::Hide() {
    SetVisible(false);
}
void MergeGridInfoElement::SetVisible(bool visible) {
    messageText->object->SetActive(visible);
    mergeItemDisplay->object->SetActive(visible);
}
