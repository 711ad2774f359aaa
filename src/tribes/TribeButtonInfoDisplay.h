// The tribes' button on the bar of pages: a mark while something waits there that the player has not looked at today.
#pragma once

#include "ui/DialogOpener.h"

class TribeButtonInfoDisplay final : public DialogOpener {
    UI_COMPONENT(TribeButtonInfoDisplay, DialogOpener)
public:
    void Refresh() override;

protected:
    void InitDialogOpener() override { Refresh(); }

private:
    bool HasNews() const;

    Ref<Object> tribeNotificationObj, lockObject;

    bool openedThisSession = false;
};
