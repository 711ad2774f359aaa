#include "game/slot/SlotMachineTipsPopup.h"

#include "engine/ui/Widgets.h"

UI_TEMPLATE(SlotMachineTipsPopup, tipsItems)

void SlotMachineTipsPopup::Init() {
    for (size_t i = 0; i < tipsItems.size(); ++i) {
        const std::string number = std::to_string(i + 1);
        tipsItems[i]->SetText(number + ". " + Translate("SlotMachine_Tips_MainTips" + number));
    }
}
