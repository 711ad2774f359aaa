// What the player does in the game of eggs. Its rules: model/events/PickOrBankRules.h.
#pragma once

#include "events/screens/LoseDialog.h"
#include "events/tournament/RoundGameOf.h"
#include "model/events/PickOrBankRules.h"

class PickOrBank final : public RoundGameOf<PickOrBankRules> {
public:
    using RoundGameOf::RoundGameOf;
    CurrencyList GetAccumulatedRewards(GlobalContext& context) const;  // of the one that runs
    CurrencyList GetShownRewards(GlobalContext& context) const;        // with a 0 for what it may still bring
    LostGame Lost(GlobalContext& context) const;                       // what can be chosen after an empty egg

    // ---- What the player does. False: there is not enough to pay with, and nothing has changed.
    [[nodiscard]] bool StartGame(GlobalContext& context) const;
    [[nodiscard]] bool ContinueGame(GlobalContext& context, bool byWatchingAd) const;
    void TakeRound(GlobalContext& context, const PickWeight& pick, bool withSpecialToken) const;
    CurrencyList Collect(GlobalContext& context) const;  // and the game is over
    void GiveUp(GlobalContext& context) const;

    void ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const override;

private:
    void EndGame(GlobalContext& context, const CurrencyList& rewards) const;
};
