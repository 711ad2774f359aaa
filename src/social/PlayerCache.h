// Other players whom the client has heard of.
#pragma once

#include <algorithm>
#include <string>
#include <vector>

class FacebookService;

class PlayerCache {
public:
    explicit PlayerCache(FacebookService&) {}

    std::vector<std::string> facebookFriendPlayerIDs;  // friends in the social network who play
    bool IsFacebookFriend(const std::string& playerId) const {
        const auto& friends = facebookFriendPlayerIDs;
        return std::find(friends.begin(), friends.end(), playerId) != friends.end();
    }
};
