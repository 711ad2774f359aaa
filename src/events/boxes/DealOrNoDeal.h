// Ten boxes: one is kept shut, the others are opened one by one. After each the banker offers something for the kept
// one; who takes no offer has what is in it.
#pragma once

#include "events/base/EventRun.h"
#include "events/boxes/BoxesOf.h"
#include "model/DealProgress.h"
#include "schema/event_games.h"

class DealOrNoDeal final : public BoxesOf<DealOrNoDealMetaGameTemplate> {
public:
    using BoxesOf::BoxesOf;
    int32_t GetMinCurrencyToJoinLeaderboard() const override { return 0; }

    CurrencyList PrizeOf(int32_t level, const GameConfig& config, const PlayerCoreTO& core) const;
    bool IsLarge(int32_t level) const;
    // All boxes but the kept one and another are open: what follows is the end.
    bool IsLastRound(const MetaGameProgress& progress) const {
        return progress.lastClaimedLevel >= event.pickBoxRoundAmount;
    }

    int32_t RoundsPlayed(GlobalContext& context) const { return ProgressOf(context, event).lastClaimedLevel; }

    [[nodiscard]] bool StartGame(GlobalContext& context) const;  // false: there is not enough to pay with
    void TakeBox(GlobalContext& context, int32_t box, int32_t level, const CurrencyList& offer = {}) const;
    void NoteLook(GlobalContext& context, const DealProgress::Look& look, bool byVideo) const;
    void EndGame(GlobalContext& context, const CurrencyList& winnings) const;  // which are credited

    // The banker's last offer; before the first one the ticket comes back.
    EventPrizes TakeWhatIsLeft(MetaGameProgress& progress, const PlayerCoreTO& core,
                               const GameConfig& config) const override;

    void ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const override;
};
