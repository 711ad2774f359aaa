// The game's side of an action, once it has been checked and paid: it takes effect here, and the server is told.
//
//     const auto change = std::make_shared<SaveLanguageAuditChange>();
//     change->audit.language = language;  // all that the effect needs
//     Enact(context, change);
#pragma once

#include <memory>

#include "app/GameRpcService.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "model/Effects.h"
#include "net/AuditedCurrencies.h"

inline RecordNow PlayersRecord(GlobalContext& context) {
    return {*context.player, context.Config(), context.serverTime->NowMs()};
}

template <class Change>
void Enact(GlobalContext& context, const std::shared_ptr<Change>& change) {
    TakeEffect(change->audit, PlayersRecord(context));
    context.gameRpcService->QueueAuditChange(change);
}
// For an audit that also tells the balances: call this once the last of them has changed.
template <class Change>
void Enact(GlobalContext& context, const std::shared_ptr<Change>& change, const AuditedCurrencies& currencies) {
    currencies.Tell(change->audit);
    Enact(context, change);
}
