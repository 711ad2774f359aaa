#include "game/slot/Wheel.h"

#include "devtools/LookSamples.h"

LOOK_SAMPLE(Wheel, "UI/Wheel/WheelDialog",
            [](GlobalContext& context, const std::string&) { context.rootUI->Open<Wheel>(); })
