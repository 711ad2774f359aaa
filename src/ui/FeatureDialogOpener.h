// The button of a feature that comes later, with how much there is to do: it appears once the player has got there.
#pragma once

#include "ui/DialogOpener.h"

class CountBadge;
class ListItemAnimator;

class FeatureDialogOpener : public DialogOpener {
    UI_COMPONENT(FeatureDialogOpener, DialogOpener)
public:
    void Refresh() override;
    void Hide();  // until the next Refresh, which lets it appear

protected:
    void InitDialogOpener() override;
    virtual bool IsUnlocked() const = 0;
    virtual int CountNotifications() const = 0;
    virtual void OnButtonClicked() = 0;

private:
    Ref<CountBadge> notificationDot;
    Ref<ListItemAnimator> listItemAnimator;

    bool unlocked = false;
};
