// Events in which tickets pay for games of several rounds: model/RoundGame.h. Who has too few of them pays with
// something else, and a lost game can go on.
#pragma once

#include "model/PlayerCurrencyService.h"
#include "model/RoundGame.h"
#include "model/events/GamePrice.h"
#include "model/events/TournamentRules.h"

template <class T>
class RoundGameRulesOf : public TournamentRulesOf<T> {
public:
    using TournamentRulesOf<T>::TournamentRulesOf;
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
    using TournamentRulesOf<T>::event;

    // What a game costs. It comes back when the event ends before a game has brought anything.
    CurrencyList Ticket() const { return ListOf(event.associatedCurrency, event.requiredCurrencyAmountPerPlay); }
};
