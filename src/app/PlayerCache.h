// What the client knows of other players, so that each looks the same on every screen. Lists, news and fights put in
// whom they hear of; the records they get are shared, and later news changes them in place.
//
//     playerCache->CachePlayerData(response->players);
//     display->Init(*playerCache->GetPlayerDataByPlayerId(playerId)->playerLandInfo);
//
// Facebook friends stay; of all other players only the latest 250 do.
#pragma once

#include <deque>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Routine.h"
#include "engine/draw/Sprite.h"
#include "schema/currency.h"
#include "schema/player.h"
#include "schema/profiles.h"

struct FacebookPlayerTO {  // a player in the social network
    std::string facebookId, name;
    std::string pictureURL;  // empty: there is none
    Sprite profilePicture;   // empty until it has come
    bool isFetching = false;
};

struct FacebookPlayerLandInfoTO {
    std::shared_ptr<FacebookPlayerTO> facebookPlayer;  // empty: not known there
    Shared<PlayerLandInfoTO> playerLandInfo;           // without a `playerInfo` for who is known by the id only
};

class PlayerCache final : public RoutineOwner {
public:
    using Entry = std::shared_ptr<FacebookPlayerLandInfoTO>;

    Entry GetPlayerDataByPlayerId(const std::string& playerId);  // always one
    // Returns the player's entry with this record. What the entry already has stays, unless it is to be replaced.
    Entry GetPlayerData(Shared<PlayerInfoTO> playerInfo, bool replaceIfAlreadyPresent);
    Entry GetPlayerData(const Shared<PlayerLandInfoTO>& playerLandInfo, bool replaceIfAlreadyPresent);
    Entry GetOwnData(const PlayerTO& player);  // the player's own, with the record's balances, which no news change
    void CachePlayerData(const protobuf::MessageList<PlayerInfoTO>& players);
    void CachePlayerData(const Shared<PlayerLandInfoTO>& player) { GetPlayerData(player, true); }

    // Keeps the latest whole profiles from the server for some minutes. A player's profile is not replaced in that
    // time.
    void CachePlayerData(const Shared<PlayerTO>& profile);
    Shared<PlayerTO> GetPlayerTO(std::string_view playerId) const;  // empty: none, or not for some time
    void ClearPlayerProfileCache() { profiles.clear(); }

    std::vector<std::string> facebookFriendPlayerIDs;  // friends in the social network who play
    bool IsFacebookFriend(std::string_view playerId) const;
    void AddFacebookFriend(const Shared<PlayerInfoTO>& playerInfo);

    // Pictures come one a frame, in the background; a player without one has the face of their choice.
    void UpdateProfileImages();
    Routine FetchProfilePic(std::shared_ptr<FacebookPlayerTO> player);
    bool isUpdatingProfileImages() const { return updating.Running() || fetching > 0; }
    bool acceptsOnlyHttps = true;  // a test's server has no certificate

    static constexpr size_t MaxCacheOverFriends = 250, MaxProfiles = 120;  // all friends, and some more
    static constexpr double ProfileSeconds = 600;

private:
    Entry AddToCache(const std::string& playerId);
    Routine UpdateProfileImages_Routine();

    std::map<std::string, Entry> players;
    std::deque<std::string> nonFacebookFriendsPlayerIds;  // the oldest first: they go first
    struct Profile {
        Shared<PlayerTO> player;
        double endTime;  // of the routines' clock
    };
    std::deque<Profile> profiles;
    RoutineHandle updating;
    int fetching = 0;
};
