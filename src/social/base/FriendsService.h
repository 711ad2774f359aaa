// The player's friends: how many there may be, what can be done with them, and what they have written or sent since the
// game started.
//
//     friendsService->SendPlayerInvite({}, {playerId});             // they stand in the list once they have accepted
//     friendsService->ViewPlayerProfile(playerId);                    // of anybody, friend or not
//     friendsService->onNewFriend.Add<&FriendsTab::SetDirty>(this);
//
// The list itself lies in the player's record; friends in the social network who play are in the player cache. Nearly
// everything here takes both together. Who logs in with another account begins with empty lists.
#pragma once

#include <set>
#include <string>
#include <vector>

#include "engine/core/Callback.h"
#include "engine/core/Routine.h"
#include "model/MetaGameService.h"
#include "schema/friends.h"
#include "schema/notifications.h"
#include "schema/player.h"
#include "ui/currency/HeldBack.h"

class CustomButton;
class FriendsPopup;
class GlobalContext;

struct FriendNotification {  // a request, a hug or a message
    std::string Id;          // of the server's notification
    Shared<::FriendMessageNotificationTO> FriendMessageNotificationTO;
    bool MessageRead = false;
};
struct TribeFriendNotification {  // somebody would like the player in their tribe
    std::string Id;
    Shared<::TribeMessageNotificationTO> TribeFriendMessageNotificationTO;
    bool MessageRead = false;
};
struct SocialGiftNotificationData {  // a gift that waits to be opened
    std::string id;
    Shared<SocialGiftNotificationTO> socialGiftNotification;
};
using FriendMessageMetaGameRewardInfo = MetaGameService::FriendMessageReward;

class FriendsService : public Tracked {
public:
    explicit FriendsService(GlobalContext& context) : globalContext(context) {}

    // ---- How many, and who
    int totalNumFriends() const;
    int GetMaxFriends() const;   // never below their number
    bool CanAddFriends() const;  // unlocked, and there is room
    int GetMaxRewards() const;
    bool IsFriend(const std::string& playerId) const;
    bool IsInGameFriend(const std::string& playerId) const;  // on the player's own list

    // ---- Whole profiles: those that are known at once, the others when the server has answered
    using FoundProfile = Callback<const Shared<PlayerTO>&>;                // empty: there is nobody with that id
    using FoundProfiles = Callback<const std::vector<Shared<PlayerTO>>&>;  // of those who were found
    // Without an answer `whenUnreachable` is called instead, if there is one.
    void SearchForPlayerProfile(const std::string& id, FoundProfile found, Action whenUnreachable = {});
    void SearchForPlayerProfiles(const std::vector<std::string>& ids, FoundProfiles found, Action whenUnreachable = {});
    void GetAllFriendPlayerProfiles(FoundProfiles found, Action whenUnreachable = {});
    void GetFacebookFriendProfiles(FoundProfiles found, Action whenUnreachable = {});
    void GetInGameFriendProfiles(FoundProfiles found, Action whenUnreachable = {});  // who can be given something
    std::vector<std::string> GetAllFriendPlayerIds() const;

    // A player who writes, gives or helps was online at that time: their profile shows it.
    void NoteVisit(const protobuf::Str& playerId, int64_t timeMs);

    // In their own profile players may change name and picture.
    void ViewPlayerProfile(const std::string& playerId, Action onLocalPlayerUpdated = {});
    using OpenProfile = void (*)(GlobalContext& context, const Shared<PlayerTO>& player);
    static void OpenProfilesBy(OpenProfile open);  // src/start/Services.cpp
    void VisitPlayerLand(const Shared<PlayerTO>& player);

    // ---- What the player does. The server hears of it; answers come as notifications.
    void SendPlayerInvite(const std::vector<std::string>& targetFacebookIDs,
                          const std::vector<std::string>& targetPlayerIDs);
    void AcceptFriendInvite(const std::string& inviteId, const std::string& otherPlayerId);
    bool RemoveFriend(const std::string& playerId);  // false: nobody from the player's own list
    void SendPlayerMessage(const std::string& message, const std::string& targetPlayerId);
    void SendMessage(const std::string& targetPlayerId, const std::string& message);  // is not reported to analytics
    void DeleteMessages(const std::vector<std::string>& messageIds);
    void DeleteMessage(const std::string& messageId) { DeleteMessages({messageId}); }
    // Whom the player has asked since the game started: nobody is asked twice.
    bool AddUIDSentFriendRequest(const std::string& uid);  // false: no friend can be added
    bool HaveSentFriendRequestToUID(const std::string& uid) const;
    bool CanSendFriendRequest(const std::string& playerId) const;  // not on the list, nor asked, nor the player
    void ShowAddButton(CustomButton& button, const std::string& playerId);  // a tap that cannot add anybody tells why

    // ---- What has come
    Event<> onNewNotification;                                             // a request or an invitation
    Event<const std::string&, const SocialChatTO&> onNewChatNotification;  // from that friend
    Event<const std::string&> onFirstChatMessage;                          // with that friend
    Event<> onNewFriend;                                                   // somebody has accepted, or the player has
    Event<> onFriendRemoved;
    Event<> onRequestSent;   // the player has asked somebody
    Event<> onMessagesRead;  // by what `GetUnreadNotifications` counts

    std::vector<FriendNotification> friendNotifications;
    std::vector<TribeFriendNotification> tribeFriendNotifications;
    // A notification whose id is known changes nothing: after a new login the server tells all of them again.
    void CacheNewNotification(const FriendNotification& notification);
    void CacheNewNotification(const TribeFriendNotification& notification);
    void CacheNewNotification(const SocialGiftNotificationData& notification);
    void RemoveFriendNotification(const std::string& id);
    void DropRequestsOf(const std::string& playerId);  // friend requests of somebody who is a friend by now
    void RemoveTribeNotification(const std::string& id);
    void RemoveSocialGiftNotification(const std::string& id);
    const std::vector<SocialGiftNotificationData>& SocialGiftNotifications() const { return socialGiftNotifications; }
    int GetSocialGiftNotificationCount() const { return static_cast<int>(socialGiftNotifications.size()); }

    int unreadSocialChatMessages = 0;
    bool HasSeenRequestOf(int64_t timeMs) const;  // also before the game was started
    int GetUnreadNotifications() const;
    void NotifyNewChatNotification(const std::string& friendId, const SocialChatTO& chat);
    void NotifyOnFirstChatMessage(const std::string& friendId) { onFirstChatMessage(friendId); }
    void SubtractUnreadChatMessages(int count);
    void NotifyNewFriend() { onNewFriend(); }
    // At the login: counts them, and the prompt tells of the friend who has written last.
    void CheckForUnreadSocialChatMessages();
    void OnLogin();  // the record has just been set

    Ref<FriendsPopup> friendsPopup;  // while it is open

    // ---- Hugs: src/social/FriendRewards.cpp, as all below
    void SendMetaGameTokenInvites(PlayerTO& player, const std::vector<std::string>& playerIds, bool facebookFriends,
                                  const FriendMessageMetaGameTemplate& metaGame);
    // Credits what the next hug brings, and shows it when the player is free. False: the event is over.
    bool AcceptMetaGameTokenInvite(const std::string& notificationId);

    // ---- Who came by a friend's link gets a gift once they play
    void CheckLinkInviteProgress(PlayerTO& localPlayer);
    bool IsBotInviteAvailable(PlayerTO& player) const;
    std::string GetAvailableBotInviteId(const PlayerTO& player) const;  // empty: none

    // ---- Gifts a day: bring the counters up to date before you read them
    void UpdateSocialGiftDailyInfo();
    bool CanSendCards();

private:
    void TellWhyNotToAdd(const std::string& playerId) const;
    Routine FetchProfiles(std::vector<std::string> ids, std::vector<Shared<PlayerTO>> known, FoundProfiles found,
                          Action whenUnreachable);
    void ShowHugReward(const Action& whenClosed);

    GlobalContext& globalContext;
    std::string ownerId;                                // whose all of this is
    std::set<std::string> playerUidFriendRequestsSent;  // in lower case
    std::vector<SocialGiftNotificationData> socialGiftNotifications;
    FriendMessageMetaGameRewardInfo friendMessageNotificationMetaGameReward;  // the highest since the start
    FriendMessageMetaGameRewardInfo unseenHugs;  // what they have brought until the player is free to see it
    HeldBack heldBackHugs;
};
