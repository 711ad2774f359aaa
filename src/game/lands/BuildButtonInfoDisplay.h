// On the navigation's land button: how many buildings the player could pay now. Not while the land is shown, which
// tells it itself.
#pragma once

#include "ui/DialogOpener.h"

class CountBadge;

class BuildButtonInfoDisplay final : public DialogOpener {
    UI_COMPONENT(BuildButtonInfoDisplay, DialogOpener)
public:
    void Refresh() override;

protected:
    void InitDialogOpener() override { Refresh(); }

private:
    Ref<CountBadge> notificationDot;
};
