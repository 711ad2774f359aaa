// The player's relations with others, and a leaderboard.
#pragma once

#include "codec/Containers.h"
#include "codec/Descriptor.h"
#include "schema/forward/friends.h"

namespace tallowbay::gamemodel {

class PlayerSocialDataTO : public protobuf::Message {
public:
    // The server may name another player for raids than for attacks.
    Shared<PlayerLandInfoTO> GetRaidTargetPlayer() const {
        return targetPlayerForRaid ? targetPlayerForRaid : targetPlayer;
    }

#include "schema/PlayerSocialDataTO.fields.inc"
};

class LeaderBoardTO : public protobuf::Message {
public:
    Shared<PlayerInfoTO> GetPlayerByPosition(int32_t position) const {  // 1 is the first; empty beyond the board
        const bool isOnBoard = position >= 1 && static_cast<size_t>(position) <= players.size();
        return isOnBoard ? players.At(static_cast<size_t>(position) - 1) : Shared<PlayerInfoTO>();
    }

#include "schema/LeaderBoardTO.fields.inc"
};

}  // namespace tallowbay::gamemodel
