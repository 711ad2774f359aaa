// The tribes' button on the bar of pages: a mark while something waits there that was not there at the last visit.
#pragma once

#include <set>
#include <string>

#include "ui/DialogOpener.h"

class TribeButtonInfoDisplay final : public DialogOpener {
    UI_COMPONENT(TribeButtonInfoDisplay, DialogOpener)
public:
    void Refresh() override;

protected:
    void InitDialogOpener() override;

private:
    void OnLockedClicked();
    std::set<std::string> News() const;  // what waits there

    Ref<Object> tribeNotificationObj, lockObject;

    std::set<std::string> seen;
};
