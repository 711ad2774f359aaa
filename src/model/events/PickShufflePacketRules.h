// Red packets: the server has decided what the first one holds that is opened, the second, and so on; which one it is
// decides nothing. What was found is credited when the game ends.
#pragma once

#include "model/events/TournamentRules.h"
#include "schema/event_games.h"

class PickShufflePacketRules : public TournamentRulesOf<PickShufflePacketMetaGameTemplate> {
public:
    using TournamentRulesOf::TournamentRulesOf;

    // Null: the empty packet, which ends the game, or nothing is known of that round.
    const PickWeight* PrizeOf(const MetaGameProgress& progress, size_t round) const;
    CurrencyList Winnings(const MetaGameProgress& progress, const PlayerCoreTO& core, const GameConfig& config) const;

    EventPrizes TakeWhatIsLeft(MetaGameProgress& progress, const PlayerCoreTO& core,
                               const GameConfig& config) const override;
};
