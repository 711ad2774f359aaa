// What members may ask their tribe for while an event runs: some of its items, so often a day.
#pragma once

#include <string>
#include <vector>

#include "game/cards/CardRequests.h"
#include "schema/model_types.h"

namespace EventRequests {

struct Offer {
    TribeChatType type = TribeChatType::MetaRequest;
    std::string eventId;  // of events that bring rules of their own; empty for the other types
    std::string titleKey, subtitleKey;
    int32_t amount = 0;  // that one request asks for
    CardRequests::Day today;
    std::vector<const CurrencyTemplate*> items;  // one of which is asked for
};

std::vector<Offer> OnOffer(GlobalContext& context);          // begins a new day when it has come
bool IsOnOffer(GlobalContext& context, const Offer& offer);  // its event may end while its popup is open
// Something can be asked for today, and the player has not looked since the game started.
bool IsNew(const GlobalContext& context, const Offer& offer);
bool HasNew(GlobalContext& context);
void MarkSeen(GlobalContext& context, const Offer& offer);

}  // namespace EventRequests
