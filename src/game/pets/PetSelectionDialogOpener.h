// The pets' button on the main screen, with how much there is to do for them. It is not there until pets are unlocked.
#pragma once

#include "ui/DialogOpener.h"

class CountBadge;
class ListItemAnimator;

class PetSelectionDialogOpener final : public DialogOpener {
    UI_COMPONENT(PetSelectionDialogOpener, DialogOpener)
public:
    // New pets, and one each for a free place and for a pet that could have free mana.
    static int GetNumNotifications(GlobalContext& context);

    void Refresh() override;
    void Hide();  // until the next Refresh, which lets it appear

private:
    void InitDialogOpener() override;
    void OnButtonClicked();

    Ref<CountBadge> notificationDot;
    Ref<ListItemAnimator> listItemAnimator;

    bool unlocked = false;
};
