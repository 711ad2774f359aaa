// A chest's price and what its content changes in the player's record.
#pragma once

#include <set>
#include <string>
#include <vector>

#include "game/cards/CardActions.h"
#include "schema/chests.h"
#include "schema/land_requests.h"

class GlobalContext;

namespace ChestActions {

// Empty: it is not sold there.
CurrencyList PriceOf(const GlobalContext& context, const ChestTemplate& chest, ChestLocation location);

int CardsIn(const ChestTemplate& chest);  // without what an event adds

struct Content {
    CurrencyList dealt, bonus;                    // an entry for each card; bonus: those that an event has added
    std::set<std::string, std::less<>> newCards;  // which the player did not have
    CurrencyList currencies;                      // all but the cards, with the stars that these have brought
    HeldBack heldBack;                            // the currencies, until the cards and completed sets have been seen
    CardActions::CompletedSets completed;
    protobuf::MessageList<MergeItemTO> crates;
};
// Credits everything that the answer holds and uses up the chest: call it once for each answer.
Content Receive(GlobalContext& context, const ReqOpenChest& request, const RespOpenChest& response);

}  // namespace ChestActions
