// What members of a tribe give and get who answer what others have asked for in its chat.
#pragma once

#include "schema/forward.h"

struct TribeHelp {
    const CurrencyAmount* reward = nullptr;  // the helper's; null: none
    int32_t xp = 0;                          // for the tribe
    int32_t atOnce = 0, wanted = 0;          // of what was asked for
    const char* channel = "";                // in reports
};
TribeHelp TribeHelpFor(const TribeChatTO& request, const GameConfig& config);  // nothing for an event that is gone
