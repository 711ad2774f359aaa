// Ten boxes: one is kept shut, the others are opened one by one. After each the banker offers something for the kept
// one; who takes no offer has what is in it.
#pragma once

#include "model/events/BoxesRules.h"
#include "schema/event_games.h"

class DealOrNoDealRules : public BoxesRulesOf<DealOrNoDealMetaGameTemplate> {
public:
    using BoxesRulesOf::BoxesRulesOf;
    int32_t GetMinCurrencyToJoinLeaderboard() const override { return 0; }

    CurrencyList PrizeOf(int32_t level, const GameConfig& config, const PlayerCoreTO& core) const;
    bool IsLarge(int32_t level) const;
    // All boxes but the kept one and another are open: what follows is the end.
    bool IsLastRound(const MetaGameProgress& progress) const {
        return progress.lastClaimedLevel >= event.pickBoxRoundAmount;
    }

    // The banker's last offer; before the first one the ticket comes back.
    EventPrizes TakeWhatIsLeft(MetaGameProgress& progress, const PlayerCoreTO& core,
                               const GameConfig& config) const override;
};
