// The balances around an action, for the audits that tell them:
//
//     const AuditedCurrencies currencies(core.currencies);  // before the first balance changes
//     ...                                                   // pay, earn
//     Enact(context, change, currencies);                   // after the last one has
#pragma once

#include "model/PlayerCurrencyService.h"

class AuditedCurrencies {
public:
    explicit AuditedCurrencies(const Balances& balances) : balances(balances), before(Copy(balances)) {}

    template <class Audit>
    void Tell(Audit& audit) const {
        audit.currenciesBefore = before;
        if constexpr (requires { audit.currenciesAfter; }) audit.currenciesAfter = Copy(balances);
    }

    // An audit is written when it is sent: what it holds must not change with the player's balances.
    static CurrencyList Copy(const Balances& balances) {
        CurrencyList copy;
        for (const CurrencyAmount& balance : balances) copy.Add(balance.Clone());
        return copy;
    }

private:
    const Balances balances;  // a handle on the live table
    const CurrencyList before;
};
