// What cards and chests change in the player's record. The screens only show it.
#pragma once

#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/core/Callback.h"
#include "schema/currency.h"
#include "schema/forward/chests.h"
#include "schema/forward/config.h"
#include "schema/land_requests.h"
#include "ui/currency/HeldBack.h"

class BackEndServiceCommand;
class GlobalContext;

namespace CardActions {

// For CardSetCompleteDialog. The rewards are in the balances before it opens.
struct CompletedSets {
    protobuf::MessageList<CompletedCardSetInfo> sets = {};
    HeldBack rewards = {};
};

// Asks for that card in return for a wild one. An answer that grants it credits it; after any, the callback runs.
std::shared_ptr<BackEndServiceCommand> TradeWildCard(
    GlobalContext& context, const CurrencyTemplate& wildCard, const CurrencyTemplate& card,
    Callback<const RespTradeInWildCard&, const CompletedSets&> whenAnswered);

[[nodiscard]] CompletedSets CreditCompletedSets(GlobalContext& context,
                                                const protobuf::MessageList<CompletedCardSetInfo>& completed,
                                                const std::string& channel);

}  // namespace CardActions
