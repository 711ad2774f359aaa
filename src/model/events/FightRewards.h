// What an event gives for the fights that the slot machine brings.
#pragma once

#include "codec/Codec.h"
#include "config/CurrencyList.h"
#include "schema/events.h"
#include "schema/forward/model_types.h"

inline CurrencyList FightRewards(const MetaGameTemplate& event, GameState state, bool attackBlockedByShield) {
    if (attackBlockedByShield) return {};
    const GameStateRewardsInfo* info = event.additionalRewardsForNewGameState.Find(protobuf::NameOf(state));
    return info ? info->rewards : CurrencyList();
}
