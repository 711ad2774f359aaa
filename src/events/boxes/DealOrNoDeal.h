// What the player does in the game of ten boxes. Its rules: model/events/DealOrNoDealRules.h.
#pragma once

#include "events/base/EventRun.h"
#include "events/boxes/BoxesOf.h"
#include "model/events/DealOrNoDealRules.h"
#include "model/events/DealProgress.h"

class DealOrNoDeal final : public BoxesOf<DealOrNoDealRules> {
public:
    using BoxesOf::BoxesOf;

    int32_t RoundsPlayed(GlobalContext& context) const { return ProgressOf(context, event).lastClaimedLevel; }

    [[nodiscard]] bool StartGame(GlobalContext& context) const;  // false: there is not enough to pay with
    void TakeBox(GlobalContext& context, int32_t box, int32_t level, const CurrencyList& offer = {}) const;
    void NoteLook(GlobalContext& context, const DealProgress::Look& look, bool byVideo) const;
    void EndGame(GlobalContext& context, const CurrencyList& winnings) const;  // which are credited

    void ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const override;
};
