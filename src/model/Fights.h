// Attacks and raids on the player's own land. They come as notifications, which name what the attacker has done; what
// becomes of it depends on the record: pets and shields defend the land, or else a building breaks.
#pragma once

#include <string>
#include <vector>

#include "model/Effects.h"
#include "schema/friends.h"
#include "schema/notifications.h"

namespace Fights {

struct Suffered {
    Shared<EventInfo> news;            // null: the attack does not count, strangers may only attack so often
    std::vector<std::string> helpers;  // pets that have tried: each may have learnt enough for the next level
    std::string destroyedFeatureId;    // empty: nothing has broken
    bool isShielded = false;
};
Suffered SufferAttack(const NotificationTO& notification, const RecordNow& record);
Suffered SufferRaid(const NotificationTO& notification, const RecordNow& record);

}  // namespace Fights
