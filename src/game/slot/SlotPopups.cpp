#include "game/slot/SlotPopups.h"

UI_TEMPLATE(BetMultiplierUnlockedPopup)
UI_TEMPLATE(AutoSpinUnlockedPopup)
