// Which card sets are complete with the cards that a response brings, and what that is worth.
#pragma once

#include "model/PlayerCurrencyService.h"
#include "offline/Answers.h"
#include "schema/land_requests.h"

protobuf::MessageList<CompletedCardSetInfo> CompleteCardSets(const Balances& cardsBefore, const CurrencyList& gained,
                                                             OfflineGame& game);
