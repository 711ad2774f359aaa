// A bubble above an item that has to wait: it offers to end the wait for a price, and disappears by itself after a
// while.
//
//     auto* bubble = Instantiate<MergeItemUnlockBubble>(*Templates::Find("UI/Board/UnlockBubble"), &layer);
//     bubble->onUnlockButtonPressed.Add<&Screen::Unlock>(this);
//     bubble->Show(*mergeGrid, view);
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "schema/items.h"

class CurrencyDisplay;
class MergeGrid;
class MergeGridItemViewBase;
class TextBubble;

class MergeItemUnlockBubble final : public Component {
    UI_COMPONENT(MergeItemUnlockBubble, Component)
public:
    Event<> onUnlockButtonPressed;

    void Show(MergeGrid& board, const MergeGridItemViewBase& view);
    void Hide();

protected:
    void OnLateFrame(float seconds) override;

private:
    void OnUnlockClicked();

    Ref<TextBubble> textBubble;
    Ref<Text> titleText, mainText;
    Ref<CurrencyDisplay> currencyDisplay;

    Ref<MergeGrid> mergeGrid;
    Shared<MergeItemTO> mergeItemTO;
};
