// Events in which tickets pay for games of several rounds: model/RoundGame.h. Who has too few of them pays with
// something else, and a lost game can go on.
#pragma once

#include "analytics/AnalyticsHelper.h"
#include "events/base/EventRun.h"
#include "events/base/PlayButton.h"
#include "events/base/TournamentOf.h"
#include "model/AuditedCurrencies.h"
#include "model/Enact.h"
#include "model/RoundGame.h"

template <class T>
class RoundGameOf : public TournamentOf<T> {
public:
    using TournamentOf<T>::TournamentOf;
    void BeginRun(MetaGameProgress& run, const MetaGameProgress*) const override { RoundGame::End(run); }

    bool HaveEnoughTicketsToPlay(const PlayerCoreTO& core) const {
        return PlayerCurrencyService().HasEnoughCurrency(core, event.associatedCurrency,
                                                         event.requiredCurrencyAmountPerPlay);
    }
    GamePrice PriceOfGame(const PlayerCoreTO& core) const {
        const bool isTicket =
            HaveEnoughTicketsToPlay(core) || event.alternativeCurrencyToPlay->currencyTemplateId.empty();
        return {isTicket ? Ticket().At(0) : event.alternativeCurrencyToPlay->Clone(), isTicket};
    }
    Shared<CurrencyAmount> PriceToContinue(const MetaGameProgress& progress) const {
        Shared<CurrencyAmount> price = event.costToContinueAfterLose->currencyTemplateId.empty()
                                           ? protobuf::Make<CurrencyAmount>("Premium", int64_t{10})
                                           : event.costToContinueAfterLose->Clone();
        price->amount += price->amount * (RoundGame::TimesContinued(progress) - 1) *
                         event.numberOfThousandsOfReviveCostPerRevive / 1000;
        return price;
    }

protected:
    using TournamentOf<T>::event;

    // Pays, and tells the server by that audit. False: there is not enough to pay with, and nothing has changed.
    template <class StartAuditChange>
    [[nodiscard]] bool PayForGame(GlobalContext& context) const {
        PlayerCoreTO& core = *context.player->coreInfo;
        const auto change = std::make_shared<StartAuditChange>();
        change->audit.metaGameId = event.id;
        const GamePrice price = PriceOfGame(core);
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
            const CurrencyList price = ListOf(*PriceToContinue(progress));
            if (!context.playerCurrencyService->HasEnoughCurrency(core, price)) return false;
            context.playerCurrencyService->ConsumeCurrencies(core, price);
            context.analyticsHelper->LogSpendCurrency("MetaGame", price, event.id + " Continue");
        }
        currencies.Tell(change->audit);
        Enact(context, change);
        return true;
    }
    // What a game costs. It comes back when the event ends before a game has brought anything.
    CurrencyList Ticket() const { return ListOf(event.associatedCurrency, event.requiredCurrencyAmountPerPlay); }
};
