#include "game/slot/SlotPopups.h"

#include "engine/ui/Button.h"
#include "game/slot/SlotsDialogOpener.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

UI_TEMPLATE(BetMultiplierUnlockedPopup)
UI_TEMPLATE(AutoSpinUnlockedPopup)
UI_TEMPLATE(SlotMachineUnlockedDialog)

Object* SlotMachineUnlockedDialog::FeatureButton() const {
    const MainDialog* main = globalContext->rootUI->GetMainDialog();
    const SlotsDialogOpener* opener = main ? main->GetDialogOpenerByType<SlotsDialogOpener>() : nullptr;
    return opener ? opener->GetButton()->object : nullptr;
}
void SlotMachineUnlockedDialog::OnIconArrived() {
    globalContext->rootUI->GetMainDialog()->RefreshNotifications();
}
