#include "app/PlayerCache.h"

#include "app/GameLogger.h"
#include "engine/core/Contains.h"
#include "engine/net/Http.h"
#include "model/PlayerService.h"

namespace {

void NoteSocialNetwork(FacebookPlayerLandInfoTO& entry, const PlayerInfoTO& news) {
    const bool isThere = !news.facebookPicUrl.empty() || !news.linkedFacebookId.empty();
    if (!entry.facebookPlayer && isThere) entry.facebookPlayer = std::make_shared<FacebookPlayerTO>();
    if (!entry.facebookPlayer) return;
    entry.facebookPlayer->facebookId = news.linkedFacebookId;
    entry.facebookPlayer->name = news.playerName;
    entry.facebookPlayer->pictureURL = news.facebookPicUrl;
}

}  // namespace

// ---- Records

PlayerCache::Entry PlayerCache::AddToCache(const std::string& playerId) {
    while (players.size() > facebookFriendPlayerIDs.size() + MaxCacheOverFriends &&
           !nonFacebookFriendsPlayerIds.empty()) {
        players.erase(nonFacebookFriendsPlayerIds.front());
        nonFacebookFriendsPlayerIds.pop_front();
    }
    if (!IsFacebookFriend(playerId)) nonFacebookFriendsPlayerIds.push_back(playerId);
    return players[playerId] = std::make_shared<FacebookPlayerLandInfoTO>();
}

PlayerCache::Entry PlayerCache::GetPlayerDataByPlayerId(const std::string& playerId) {
    const auto known = players.find(playerId);
    if (known != players.end()) return known->second;
    const Entry entry = AddToCache(playerId);
    entry->playerLandInfo = protobuf::Make<PlayerLandInfoTO>();
    return entry;
}

// Lists tell only the balances that they are about: the others stay.
PlayerCache::Entry PlayerCache::GetPlayerData(Shared<PlayerInfoTO> playerInfo, bool replaceIfAlreadyPresent) {
    const Entry entry = GetPlayerDataByPlayerId(playerInfo->playerId.str());
    Shared<PlayerInfoTO>& known = entry->playerLandInfo->playerInfo;
    if (known && replaceIfAlreadyPresent && known != playerInfo) {
        playerInfo = playerInfo->Clone();  // the caller keeps its own: a board's row, say
        for (const CurrencyAmount& balance : known->currencies) {
            if (playerInfo->currencies.Contains(balance.currencyTemplateId)) continue;
            playerInfo->currencies.Put(balance.currencyTemplateId, balance.Clone());
        }
    }
    if (!known || replaceIfAlreadyPresent) known = playerInfo;
    NoteSocialNetwork(*entry, *playerInfo);
    return entry;
}

PlayerCache::Entry PlayerCache::GetPlayerData(const Shared<PlayerLandInfoTO>& playerLandInfo,
                                              bool replaceIfAlreadyPresent) {
    const PlayerInfoTO& playerInfo = *playerLandInfo->playerInfo;
    const Entry entry = GetPlayerDataByPlayerId(playerInfo.playerId.str());
    const bool isTaken = !entry->playerLandInfo->playerInfo || replaceIfAlreadyPresent;
    if (isTaken) entry->playerLandInfo = playerLandInfo->Clone();  // the player's record may hold it
    NoteSocialNetwork(*entry, playerInfo);
    return entry;
}

PlayerCache::Entry PlayerCache::GetOwnData(const PlayerTO& player) {
    const Entry entry = GetPlayerDataByPlayerId(player.playerId.str());
    entry->playerLandInfo->playerInfo = PlayerService::CreatePlayerInfo(player);
    NoteSocialNetwork(*entry, *entry->playerLandInfo->playerInfo);
    return entry;
}

void PlayerCache::CachePlayerData(const protobuf::MessageList<PlayerInfoTO>& list) {
    for (size_t i = 0; i < list.size(); ++i) GetPlayerData(list.At(i), true);
}

void PlayerCache::CachePlayerData(const Shared<PlayerTO>& profile) {
    if (GetPlayerTO(profile->playerId)) return;
    std::erase_if(profiles, [](const Profile& known) { return known.endTime < Routines::Now(); });
    profiles.push_back({profile, Routines::Now() + ProfileSeconds});
    if (profiles.size() > MaxProfiles) profiles.pop_front();
}
Shared<PlayerTO> PlayerCache::GetPlayerTO(std::string_view playerId) const {
    const auto known = std::ranges::find_if(profiles, [&](const Profile& profile) {
        return profile.player->playerId == playerId && profile.endTime >= Routines::Now();
    });
    return known == profiles.end() ? Shared<PlayerTO>() : known->player;
}

bool PlayerCache::IsFacebookFriend(std::string_view playerId) const {
    return Contains(facebookFriendPlayerIDs, playerId);
}

void PlayerCache::AddFacebookFriend(const Shared<PlayerInfoTO>& playerInfo) {
    const std::string id = playerInfo->playerId.str();
    if (!IsFacebookFriend(id)) facebookFriendPlayerIDs.push_back(id);
    std::erase(nonFacebookFriendsPlayerIds, id);
    GetPlayerData(playerInfo, true);
}

// ---- Pictures

void PlayerCache::UpdateProfileImages() {
    if (!isUpdatingProfileImages()) updating = StartRoutine(UpdateProfileImages_Routine());
}

Routine PlayerCache::UpdateProfileImages_Routine() {
    const std::map<std::string, Entry> all = players;
    for (const auto& [id, entry] : all) {
        const auto& player = entry->facebookPlayer;
        if (!player || player->pictureURL.empty() || player->profilePicture) continue;
        StartRoutine(FetchProfilePic(player));
        co_await NextFrame{};
    }
}

Routine PlayerCache::FetchProfilePic(std::shared_ptr<FacebookPlayerTO> player) {
    if (player->pictureURL.empty() || player->profilePicture || player->isFetching) co_return;
    constexpr int kNotFound = 404;
    player->isFetching = true;
    ++fetching;
    HttpRequest request(player->pictureURL);
    if (acceptsOnlyHttps) request.AcceptOnlyHttps();  // else whoever names an address could make every device ask it
    request.SendForPicture();
    const HttpResult result = co_await request;
    player->isFetching = false;
    --fetching;
    if (result == HttpResult::Success) {
        player->profilePicture = request.Picture();
    } else if (request.Status() == kNotFound) {
        player->pictureURL.clear();
    } else {
        GameLogger::Error(GameLogger::GeneralError, request.Error() + ": " + player->pictureURL);
    }
}
