// Other players: who they are, and how they live.
//
//     friendsService->ViewPlayerProfile(playerId, "NewsPopup");
#pragma once

#include <string>

#include "engine/core/Callback.h"
#include "engine/core/Routine.h"
#include "schema/player.h"

class GlobalContext;

class FriendsService : public Tracked {
public:
    explicit FriendsService(GlobalContext& context) : globalContext(context) {}

    // Above the popup of that id, if there is one. The player's own profile may change name and picture.
    void ViewPlayerProfile(const std::string& playerId, const std::string& parentPopupId = {},
                           Action onLocalPlayerUpdated = {});
    void VisitPlayerLand(const Shared<PlayerTO>& player);

private:
    Routine FetchProfile(std::string playerId, std::string parentPopupId);
    void ShowProfile(const Shared<PlayerTO>& player, const std::string& parentPopupId);

    GlobalContext& globalContext;
};
