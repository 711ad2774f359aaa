#include "devtools/LookSamples.h"
#include "game/slot/SlotMachineTipsPopup.h"

LOOK_SAMPLE(SlotTips, "UI/MetaGame/SlotMachine/SlotMachineTips",
            [](GlobalContext& context, const std::string&) { context.rootUI->Open<SlotMachineTipsPopup>(); })
