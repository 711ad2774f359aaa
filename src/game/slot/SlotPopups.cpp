#include "game/slot/SlotPopups.h"

#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "game/slot/SlotsDialogOpener.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

UI_TEMPLATE(BetMultiplierUnlockedPopup)
UI_TEMPLATE(AutoSpinUnlockedPopup)
UI_TEMPLATE(SlotMachineUnlockedDialog)

void BetMultiplierUnlockedPopup::Init() {
    titleText.get()->SetText(Translate("Standard_UnlockedFeat"));
    descriptionText.get()->SetText(Translate("SlotMachine_BetMultiplierDesc"));
    bottomText.get()->SetText(Translate("SlotMachine_BetMultiplierDesc2"));
}
void AutoSpinUnlockedPopup::Init() {
    titleText.get()->SetText(Translate("Standard_UnlockedFeat"));
    descriptionText.get()->SetText(Translate("SlotMachine_AutoSpinDesc"));
}

Object* SlotMachineUnlockedDialog::FeatureButton() const {
    const MainDialog* main = globalContext->rootUI->GetMainDialog();
    const SlotsDialogOpener* opener = main ? main->GetDialogOpenerByType<SlotsDialogOpener>() : nullptr;
    return opener ? opener->GetButton()->object : nullptr;
}
void SlotMachineUnlockedDialog::OnIconArrived() {
    globalContext->rootUI->GetMainDialog()->RefreshNotifications();
}
