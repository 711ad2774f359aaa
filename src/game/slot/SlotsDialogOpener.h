// The slot machine's badge on the main screen's navigation: how many spins are left, and a lock before its land. Free
// spins come here, whatever page is open.
#pragma once

#include "ui/DialogOpener.h"

class EndTimeDisplay;

class SlotsDialogOpener final : public DialogOpener {
    UI_COMPONENT(SlotsDialogOpener, DialogOpener)
public:
    static bool HasVideo(const GlobalContext& context);  // that pays spins, unless there has just been none
    void Refresh() override;

protected:
    void InitDialogOpener() override;

private:
    void GiveFreeSpins();
    void OnLockedClicked();
    void Unlock();

    Ref<Object> notificationObj, lockObject, freeSlotSpinTimer;
    Ref<Text> spinsText;
    Ref<EndTimeDisplay> freeSlotSpinTimeDisplay;

    bool unlocked = false;
};
