// The album's button on the main screen, with how many cards are new. It is not there until cards are unlocked.
#pragma once

#include "ui/DialogOpener.h"

class CountBadge;
class ListItemAnimator;

class CollectionsDialogOpener final : public DialogOpener {
    UI_COMPONENT(CollectionsDialogOpener, DialogOpener)
public:
    void Refresh() override;
    int GetNumNotifications() const;
    void OnButtonClicked();
    void Hide();  // until the next Refresh, which lets it appear

private:
    void InitDialogOpener() override;

    Ref<CountBadge> notificationDot;
    Ref<ListItemAnimator> listItemAnimator;

    bool unlocked = false;
};
