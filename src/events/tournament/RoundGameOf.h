// Pays for the games of an event that has RoundGameRulesOf (model/events/RoundGameRules.h).
#pragma once

#include "analytics/AnalyticsHelper.h"
#include "events/base/EventRun.h"
#include "events/tournament/TournamentOf.h"
#include "model/events/GamePrice.h"
#include "net/AuditedCurrencies.h"
#include "net/Enact.h"
#include "schema/progress.h"

template <class Rules>
class RoundGameOf : public TournamentOf<typename Rules::Template> {
public:
    using TournamentOf<typename Rules::Template>::TournamentOf;

protected:
    using TournamentOf<typename Rules::Template>::event;
    const Rules rules{event};

    // Pays, and tells the server by that audit. False: there is not enough to pay with, and nothing has changed.
    template <class StartAuditChange>
    [[nodiscard]] bool PayForGame(GlobalContext& context) const {
        PlayerCoreTO& core = *context.player->coreInfo;
        const auto change = std::make_shared<StartAuditChange>();
        change->audit.metaGameId = event.id;
        const GamePrice price = rules.PriceOfGame(core);
        change->audit.useAlternativeCurrency = !price.isTicket;
        const AuditedCurrencies currencies(core.currencies);
        const ConsumeCurrencyResult paid = context.playerCurrencyService->ConsumeCurrency(core, *price.amount);
        if (paid.status != ConsumeCurrencyStatus::Success) return false;
        currencies.Tell(change->audit);
        Enact(context, change);
        return true;
    }
    // The same for a lost game that goes on. Once the event is over none does: the end pays what it has brought.
    template <class ContinueAuditChange>
    [[nodiscard]] bool PayToContinue(GlobalContext& context, bool byVideo) const {
        if (IsOver(context, event)) return false;
        PlayerCoreTO& core = *context.player->coreInfo;
        const MetaGameProgress& progress = ProgressOf(context, event);
        const auto change = std::make_shared<ContinueAuditChange>();
        change->audit.metaGameId = event.id;
        change->audit.watchAd = byVideo;
        if constexpr (requires { change->audit.gameRound; }) {
            change->audit.gameRound = static_cast<int32_t>(progress.roundsProgress.size());
        }
        const AuditedCurrencies currencies(core.currencies);
        if (!byVideo) {
            const CurrencyList price = ListOf(*rules.PriceToContinue(progress));
            if (!context.playerCurrencyService->HasEnoughCurrency(core, price)) return false;
            context.playerCurrencyService->ConsumeCurrencies(core, price);
            context.analyticsHelper->LogSpendCurrency("MetaGame", price, event.id + " Continue");
        }
        currencies.Tell(change->audit);
        Enact(context, change);
        return true;
    }
};
