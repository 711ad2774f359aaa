#include "schema/profiles.h"
#include "schema/tribe.h"

namespace tallowbay::gamemodel {

bool TribeTO::IsPlayerLeader(std::string_view playerId) const {
    return leaderPlayerInfo && leaderPlayerInfo->playerId == playerId;
}
bool TribeTO::IsPlayerManager(std::string_view playerId) const {
    const TribeMemberTO* member = tribeMembers.Find(playerId);
    return member && member->isManager;
}
bool TribeTO::IsPlayerMember(std::string_view playerId) const {
    return tribeMembers.Contains(playerId);
}
bool TribeTO::HasPlayerAppliedToJoinTribe(std::string_view playerId) const {
    return tribeApplications.Contains(playerId) && !IsPlayerMember(playerId);
}
bool TribeTO::HasAnyPendingApplications(std::string_view playerId) const {
    if (!IsPlayerLeader(playerId) && !IsPlayerManager(playerId)) return false;
    return std::ranges::any_of(tribeApplications,
                               [](const TribeMemberTO& application) { return !application.accepted; });
}

}  // namespace tallowbay::gamemodel
