// What cards and chests change in the player's record. The screens only show it.
#pragma once

#include <set>
#include <string>
#include <vector>

#include "schema/currency.h"
#include "schema/forward/chests.h"
#include "schema/forward/config.h"
#include "schema/land_requests.h"
#include "ui/currency/HeldBack.h"

class GlobalContext;

namespace CardActions {

// For CardSetCompleteDialog. The rewards are in the balances before it opens.
struct CompletedSets {
    protobuf::MessageList<CompletedCardSetInfo> sets = {};
    HeldBack rewards = {};
};

// The server has agreed to the trade of a wild card.
CompletedSets ReceiveTradedCard(GlobalContext& context, const CurrencyTemplate& wildCard, const CurrencyTemplate& card,
                                const RespTradeInWildCard& response);

[[nodiscard]] CompletedSets CreditCompletedSets(GlobalContext& context,
                                                const protobuf::MessageList<CompletedCardSetInfo>& completed,
                                                const std::string& channel);

}  // namespace CardActions
