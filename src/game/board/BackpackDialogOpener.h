// The backpack beside the board: a tap opens it, and items of the board can be dropped into it.
#pragma once

#include "ui/DialogOpener.h"

class UIDropArea;

class BackpackDialogOpener final : public DialogOpener {
    UI_COMPONENT(BackpackDialogOpener, DialogOpener)
public:
    void Refresh() override;
    void GridFullIndicator(bool isFull);  // true: the icon grows, as a hint to put an item away
    void SetOpeningEnabled(bool enabled) { openingEnabled = enabled; }

protected:
    void InitDialogOpener() override;

private:
    Ref<SimpleAnimation> tokenReceivedAnimation;  // its clips are Received, Hover and Grow
    Ref<UIDropArea> dropArea;
    Ref<Object> notificationObj;

    void OnButtonClicked();
    void OnDropped(Component* dropped);
    void OnItemEnter();
    void OnItemExit();

    bool hasShownNotifications = false;  // once while the game runs
    bool openingEnabled = true;          // lessons keep it shut
};
