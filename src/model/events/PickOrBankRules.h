// The game of eggs: each round an egg is picked, and its prize is added to those before. An empty egg takes them all,
// unless the player banks them in time or pays to go on. Every so many rounds the eggs are golden, and none is empty.
//
// A game lives in the event's progress: the level is -1 without one, then the number of rounds won.
#pragma once

#include "model/events/RoundGameRules.h"
#include "schema/event_games.h"
#include "schema/progress.h"

class PickOrBankRules : public RoundGameRulesOf<PickOrBankMetaGameTemplate> {
public:
    using RoundGameRulesOf::RoundGameRulesOf;

    static int32_t CurrentRound(const MetaGameProgress& progress);   // rounds that are over
    static bool IsLost(const MetaGameProgress& progress);            // by an empty egg, but it can still go on
    int32_t RoundsToGolden(const MetaGameProgress& progress) const;  // 0: this one is
    int32_t RoundsWon(const MetaGameProgress& progress) const;
    // What the rounds of this game have brought so far, each currency once.
    CurrencyList GetAccumulatedRewards(const MetaGameProgress& progress, const GameConfig& config,
                                       int32_t landNumber) const;
    CurrencyList RewardOf(const PickWeight& pick, bool withSpecialToken, const GameConfig& config,
                          int32_t landNumber) const;

    // Also pays for a lost game that has not been given up: it cannot be continued after the end.
    EventPrizes TakeWhatIsLeft(MetaGameProgress& progress, const PlayerCoreTO& core,
                               const GameConfig& config) const override;
};
