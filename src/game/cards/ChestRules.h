// A chest's price and what its content changes in the player's record.
#pragma once

#include <set>
#include <string>
#include <vector>

#include "schema/chests.h"
#include "schema/currency.h"
#include "schema/land_requests.h"

class GlobalContext;

namespace ChestRules {

// Empty: it is not sold there.
protobuf::MessageList<CurrencyAmount> PriceOf(const GlobalContext& context, const ChestTemplate& chest,
                                              ChestLocation location);
[[nodiscard]] bool Pay(GlobalContext& context, const protobuf::MessageList<CurrencyAmount>& price);
void GiveBack(GlobalContext& context, const protobuf::MessageList<CurrencyAmount>& price);

int CardsIn(const ChestTemplate& chest);  // without what an event adds

struct Content {
    protobuf::MessageList<CurrencyAmount> dealt, bonus;  // an entry for each card; bonus: those that an event has added
    std::set<std::string, std::less<>> newCards;         // which the player did not have
    std::set<CurrencyType> changedTypes;                 // but cards
    protobuf::MessageList<CompletedCardSetInfo> completedCardSets;
    protobuf::MessageList<MergeItemTO> crates;
};
// Credits everything, at once and once.
Content Receive(GlobalContext& context, const RespOpenChest& response, bool recordCameAlong);

}  // namespace ChestRules
