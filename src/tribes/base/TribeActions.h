// Founding, joining and leaving a tribe, and who may do what in it. Who joins is told whether it worked, in every case.
#pragma once

#include <string>

#include "engine/core/Callback.h"
#include "schema/forward/tribe.h"
#include "schema/forward/tribe_requests.h"
#include "schema/forward/tribes.h"

class GlobalContext;

namespace TribeActions {

// False: the player cannot pay, and nothing has changed. `onCreated` runs however late the tribe is founded.
[[nodiscard]] bool CreateTribe(GlobalContext& context, const TribeBasicInfo& chosen, Action onCreated,
                               Callback<const RespCreateTribe&> onResponded, Action onFailed);

using Joined = Callback<bool>;
void JoinTribe(GlobalContext& context, const TribeTO& tribe, Joined onResponded);  // an open one
void JoinTribeAfterSuccessfulApplication(GlobalContext& context, const std::string& notificationId,
                                         const std::string& tribeId, Joined onResponded);
void JoinTribeAfterInvite(GlobalContext& context, const std::string& notificationId, const std::string& tribeId,
                          Joined onResponded);
[[nodiscard]] bool ApplyToJoinTribe(GlobalContext& context, TribeTO& tribe);
[[nodiscard]] bool RemoveMemberFromTribe(GlobalContext& context, const TribeMemberTO& member);
[[nodiscard]] bool LeaveTribe(GlobalContext& context);
bool CanLeaveTribe(const GlobalContext& context, const TribeTO& tribe);  // a leader only when nobody else is in it
// Counts those who were accepted, too, and tells the player when the tribe is full.
bool HasRoom(const GlobalContext& context, const TribeTO& ownTribe);

}  // namespace TribeActions
