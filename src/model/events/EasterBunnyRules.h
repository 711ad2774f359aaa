// The bunnies' burrows: round by round the prizes add up, until the player banks them or wakes the fox.
#pragma once

#include "model/events/BoxesRules.h"
#include "schema/event_games.h"

class EasterBunnyRules : public BoxesRulesOf<EasterBunnyMetaGameTemplate> {
public:
    using BoxesRulesOf::BoxesRulesOf;

    // `round` counts from 0 on, and may be one to come.
    EventPrizes PrizeOf(int round, const MetaGameProgress& progress, const PlayerCoreTO& core,
                        const GameConfig& config) const;
    EventPrizes Winnings(const MetaGameProgress& progress, const PlayerCoreTO& core, const GameConfig& config) const;

    // Also pays for a lost game that has not been given up: it cannot be continued after the end.
    EventPrizes TakeWhatIsLeft(MetaGameProgress& progress, const PlayerCoreTO& core,
                               const GameConfig& config) const override;
};
