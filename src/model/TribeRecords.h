// A tribe, and the player's own side of belonging to one.
#pragma once

#include <string_view>

#include "codec/Containers.h"
#include "codec/Descriptor.h"
#include "schema/forward/tribe.h"

namespace tallowbay::gamemodel {

class TribeTO : public protobuf::Message {
public:
    bool IsPlayerLeader(std::string_view playerId) const;
    bool IsPlayerManager(std::string_view playerId) const;  // by the member's own entry, the leader's too
    bool IsPlayerMember(std::string_view playerId) const;
    // One who has become a member has not applied any more, even while the application is still there.
    bool HasPlayerAppliedToJoinTribe(std::string_view playerId) const;
    bool HasAnyPendingApplications(std::string_view playerId) const;  // that this player may answer

#include "schema/TribeTO.fields.inc"
};

class PlayerTribeInfo : public protobuf::Message {
public:
    void UpdateTribe(const TribeTO& tribe) { tribeId = tribe.tribeId; }  // the server keeps its name and icon
    void LeaveTribe() { tribeId = tribeName = tribeIcon = {}; }

#include "schema/PlayerTribeInfo.fields.inc"
};

}  // namespace tallowbay::gamemodel
