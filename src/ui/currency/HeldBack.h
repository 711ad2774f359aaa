// What the player owns by now but shall see later: a spin's prize while the reels still turn, a reward whose card is
// still closed, coins on their way to the bar. Whoever credits it holds it back in the same frame. Screens show the
// balance less what is held:
//
//     balances.TopUpCurrency(core, won);
//     const HeldBack prize(balances, won);         // copies hold it together, and it ends with the last of them
//     const Action landed(this, [prize] { prize.LetGo(); });
//
// A flight that never lands takes its callback along, and the hold with it: at worst a number comes too early. The main
// screen's rewards hold what they are given by themselves, so only who calls them in a later frame needs one, and lets
// go just before. Holding back what was already shown is an error in the log.
#pragma once

#include "model/PlayerCurrencyService.h"

class HeldBack {
public:
    HeldBack() = default;
    HeldBack(const PlayerCurrencyService& balances, const CurrencyList& credited);
    HeldBack(const PlayerCurrencyService& balances, const CurrencyAmount& credited);
    void LetGo() const;
    // It was held before the last login, which shows all balances in full.
    bool IsForgotten(const PlayerCurrencyService& balances) const;

private:
    std::shared_ptr<CurrencyList> amounts;
};
