// What members of a tribe may ask for in its chat, and what those give and get who answer.
#pragma once

#include "schema/forward/config.h"
#include "schema/forward/currency.h"
#include "schema/forward/tribe.h"

struct TribeHelp {
    const CurrencyAmount* reward = nullptr;            // the helper's; null: none
    int32_t xp = 0;                                    // for the tribe
    int32_t atOnce = 0, wanted = 0;                    // what one helper gives, what a request asks for
    const char* channel = "";                          // in reports
    int32_t perDay = 0;                                // how often a member may ask
    int64_t lifetimeHours = 0;                         // of a request
    const std::vector<CurrencyType>* kinds = nullptr;  // of an event's items; cards go by their sets
    CurrencyRarity rarest = {};
};
TribeHelp TribeHelpFor(const TribeChatTO& request, const GameConfig& config);  // nothing for an event that is gone
std::vector<const CurrencyTemplate*> ItemsToAskFor(const TribeHelp& help, const GameConfig& config);
// Its time or its event is over, or it asks for nothing.
bool IsRequestOver(const TribeChatTO& request, const GameConfig& config, int64_t nowMs);
