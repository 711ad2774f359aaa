#include "social/base/FriendsService.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GameRpcService.h"
#include "app/GlobalContext.h"
#include "app/LocalPlayerDataStore.h"
#include "app/LocalisationRepository.h"
#include "app/PlayerCache.h"
#include "engine/core/Contains.h"
#include "engine/core/Join.h"
#include "engine/core/LowerCase.h"
#include "engine/ui/Button.h"
#include "model/Effects.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "net/AuditChange.h"
#include "net/AuditedCurrencies.h"
#include "net/Enact.h"
#include "net/Fetch.h"
#include "net/NotificationRepository.h"
#include "schema/config.h"
#include "schema/social.h"
#include "schema/social_audits.h"
#include "schema/social_requests.h"
#include "social/base/FriendMessages.h"
#include "social/base/PromptNews.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/settings/LocalPlayerProfilePopup.h"

namespace {

constexpr double kPatienceSeconds = 20;

std::vector<protobuf::Str> Texts(const std::vector<std::string>& texts) {
    return {texts.begin(), texts.end()};
}

}  // namespace

void FriendsService::OnLogin() {
    globalContext.notificationRepository->OnLogin();
    const std::string playerId = globalContext.player->playerId.str();
    if (playerId == ownerId) {
        heldBackHugs = HeldBack(*globalContext.playerCurrencyService, unseenHugs.currencyAmounts);
        return;
    }
    // Forgets what was told, so that a player who comes back to this account hears again what waits there.
    if (!ownerId.empty()) globalContext.notificationRepository->ClearAllNotifications();
    ownerId = playerId;
    friendNotifications.clear();
    tribeFriendNotifications.clear();
    socialGiftNotifications.clear();
    playerUidFriendRequestsSent.clear();
    unreadSocialChatMessages = 0;
    friendMessageNotificationMetaGameReward = {};
    unseenHugs = {};
    heldBackHugs = {};
    globalContext.playerCache->facebookFriendPlayerIDs.clear();
}

// ---- How many, and who

std::vector<std::string> FriendsService::GetAllFriendPlayerIds() const {
    std::vector<std::string> ids;
    const auto add = [&](const auto& list) {
        for (const auto& id : list) {
            if (!Contains(ids, std::string(id))) ids.emplace_back(id);
        }
    };
    if (globalContext.player) add(globalContext.Player().social->friends);
    add(globalContext.playerCache->facebookFriendPlayerIDs);
    return ids;
}
int FriendsService::totalNumFriends() const {
    return static_cast<int>(GetAllFriendPlayerIds().size());
}
int FriendsService::GetMaxFriends() const {
    return std::max<int>(globalContext.Config().root->friendsConfig->maxInGameFriends, totalNumFriends());
}
bool FriendsService::CanAddFriends() const {
    return totalNumFriends() < GetMaxFriends() &&
           PlayerHelper::IsFriendsUnlocked(*globalContext.player->coreInfo, globalContext.Config());
}
int FriendsService::GetMaxRewards() const {
    return globalContext.Config().root->friendsConfig->maxInviteRewards;
}
bool FriendsService::IsInGameFriend(const std::string& playerId) const {
    return Contains(globalContext.Player().social->friends, playerId);
}
bool FriendsService::IsFriend(const std::string& playerId) const {
    return IsInGameFriend(playerId) || globalContext.playerCache->IsFacebookFriend(playerId);
}

// ---- Profiles

void FriendsService::SearchForPlayerProfile(const std::string& id, FoundProfile found, Action whenUnreachable) {
    globalContext.analyticsHelper->LogFriendAction(id, "FriendSearch");
    const auto first = [found](const std::vector<Shared<PlayerTO>>& players) {
        found(players.empty() ? Shared<PlayerTO>() : players.front());
    };
    SearchForPlayerProfiles({id}, FoundProfiles::Unowned(first), std::move(whenUnreachable));
}

void FriendsService::SearchForPlayerProfiles(const std::vector<std::string>& ids, FoundProfiles found,
                                             Action whenUnreachable) {
    std::vector<Shared<PlayerTO>> known;
    for (const std::string& id : ids) {
        if (const Shared<PlayerTO> player = globalContext.playerCache->GetPlayerTO(id)) known.push_back(player);
    }
    if (known.size() == ids.size()) return found(known);
    globalContext.rootUI->StartRoutine(
        FetchProfiles(ids, std::move(known), std::move(found), std::move(whenUnreachable)));
}

// Gives them in the order in which they were asked for.
Routine FriendsService::FetchProfiles(std::vector<std::string> ids, std::vector<Shared<PlayerTO>> known,
                                      FoundProfiles found, Action whenUnreachable) {
    const auto command = std::make_shared<GetProfilesCommand>();
    std::map<std::string, Shared<PlayerTO>> byId;
    for (const Shared<PlayerTO>& player : known) byId[player->playerId.str()] = player;
    for (const std::string& id : ids) {
        if (!byId.contains(id)) command->request.playerIds.emplace_back(id);
    }
    const Shared<RespGetProfiles> response = co_await Fetch(globalContext, command, kPatienceSeconds);
    if (!response && whenUnreachable) {
        whenUnreachable();
        co_return;
    }
    for (size_t i = 0; response && i < response->players.size(); ++i) {
        const Shared<PlayerTO> player = response->players.At(i);
        globalContext.playerCache->CachePlayerData(player);
        byId[player->playerId.str()] = player;
    }
    std::vector<Shared<PlayerTO>> all;
    for (const std::string& id : ids) {
        const auto player = byId.find(id);
        if (player != byId.end()) all.push_back(player->second);
    }
    found(all);
}

void FriendsService::GetAllFriendPlayerProfiles(FoundProfiles found, Action whenUnreachable) {
    SearchForPlayerProfiles(GetAllFriendPlayerIds(), std::move(found), std::move(whenUnreachable));
}
void FriendsService::GetFacebookFriendProfiles(FoundProfiles found, Action whenUnreachable) {
    SearchForPlayerProfiles(globalContext.playerCache->facebookFriendPlayerIDs, std::move(found),
                            std::move(whenUnreachable));
}

void FriendsService::GetInGameFriendProfiles(FoundProfiles found, Action whenUnreachable) {
    const auto& friends = globalContext.Player().social->friends;
    SearchForPlayerProfiles({friends.begin(), friends.end()}, std::move(found), std::move(whenUnreachable));
}

void FriendsService::NoteVisit(const protobuf::Str& playerId, int64_t timeMs) {
    ::NoteVisit(playerId, timeMs, *globalContext.player);
    Shared<PlayerTO> known = globalContext.playerCache->GetPlayerTO(playerId);
    if (!known) return;
    int64_t& lastSeen = known->coreInfo->lastActiveTime;
    lastSeen = std::max(lastSeen, timeMs);
}
static FriendsService::OpenProfile openProfile = nullptr;
void FriendsService::OpenProfilesBy(OpenProfile open) {
    openProfile = open;
}
void FriendsService::ViewPlayerProfile(const std::string& playerId, Action onLocalPlayerUpdated) {
    const Ref<RootUI> rootUI = globalContext.rootUI;
    if (playerId == globalContext.player->playerId) {
        rootUI->OpenAbove<LocalPlayerProfilePopup>(std::move(onLocalPlayerUpdated));
        return;
    }
    const auto show = [this, rootUI,
                       loading = rootUI->ShowLoadingScreen()](const std::vector<Shared<PlayerTO>>& found) {
        loading->Close();
        if (!found.empty()) {
            openProfile(globalContext, found.front());
        } else {
            rootUI->ShowTopNotification(globalContext.localisation->GetTranslation("Disconnected_Message"));
        }
    };
    SearchForPlayerProfiles({playerId}, {this, show});
}

// ---- What the player does

void FriendsService::SendPlayerInvite(const std::vector<std::string>& targetFacebookIDs,
                                      const std::vector<std::string>& targetPlayerIDs) {
    const auto change = std::make_shared<SendInvitesAuditChange>();
    change->audit.facebookIds = Texts(targetFacebookIDs);
    change->audit.playerIds = Texts(targetPlayerIDs);
    globalContext.gameRpcService->QueueAuditChange(change);
    for (const std::string& id : targetPlayerIDs) playerUidFriendRequestsSent.insert(LowerCase(id));
    onRequestSent();
    const AnalyticsHelper& analytics = *globalContext.analyticsHelper;
    if (!targetPlayerIDs.empty()) analytics.LogFriendAction(Join(targetPlayerIDs, ","), "FriendAdd", "InGameFriend");
    if (!targetFacebookIDs.empty())
        analytics.LogFriendAction(Join(targetFacebookIDs, ","), "FriendAdd", "FacebookFriend");
}

void FriendsService::AcceptFriendInvite(const std::string& inviteId, const std::string& otherPlayerId) {
    const auto change = std::make_shared<AcceptInviteAuditChange>();
    AuditedCurrencies(globalContext.player->coreInfo->currencies).Tell(change->audit);
    change->audit.notificationId = inviteId;
    change->audit.acceptInvite = true;
    AddFriend(*globalContext.player, otherPlayerId);
    globalContext.gameRpcService->QueueAuditChange(change);
    globalContext.analyticsHelper->LogFriendAction(inviteId, "FriendAccept");
    NotifyNewFriend();
}

bool FriendsService::RemoveFriend(const std::string& playerId) {
    if (!Contains(globalContext.player->social->friends, playerId)) return false;
    playerUidFriendRequestsSent.erase(LowerCase(playerId));  // who regrets it may ask again
    const auto change = std::make_shared<RemoveFriendAuditChange>();
    change->audit.playerId = playerId;
    Enact(globalContext, change);
    globalContext.analyticsHelper->LogFriendAction(playerId, "FriendRemove");
    onFriendRemoved();
    return true;
}

void FriendsService::SendPlayerMessage(const std::string& message, const std::string& targetPlayerId) {
    SendMessage(targetPlayerId, message);
    globalContext.analyticsHelper->LogFriendAction(targetPlayerId, "FriendMsg");
}
void FriendsService::SendMessage(const std::string& targetPlayerId, const std::string& message) {
    const auto change = std::make_shared<SendMessageAuditChange>();
    change->audit.playerId = targetPlayerId;
    change->audit.message = message;
    change->audit.cardId = "";  // asks for none
    Enact(globalContext, change);
}
void FriendsService::DeleteMessages(const std::vector<std::string>& messageIds) {
    const auto change = std::make_shared<ProcessFriendMessageAuditChange>();
    change->audit.notificationIds = Texts(messageIds);
    globalContext.gameRpcService->QueueAuditChange(change);
}

bool FriendsService::AddUIDSentFriendRequest(const std::string& uid) {
    if (!CanAddFriends()) return false;
    playerUidFriendRequestsSent.insert(LowerCase(uid));
    return true;
}
bool FriendsService::HaveSentFriendRequestToUID(const std::string& uid) const {
    return playerUidFriendRequestsSent.contains(LowerCase(uid));
}
bool FriendsService::CanSendFriendRequest(const std::string& playerId) const {
    return CanAddFriends() && !IsInGameFriend(playerId) && !HaveSentFriendRequestToUID(playerId) &&
           globalContext.player->playerId != playerId;
}
void FriendsService::ShowAddButton(CustomButton& button, const std::string& playerId) {
    button.SetInteractable(CanSendFriendRequest(playerId));
    button.SetLabelText(globalContext.localisation->GetTranslation(
        HaveSentFriendRequestToUID(playerId) ? "Standard_Sent" : "FriendsDialog_FriendListView_Add"));
    button.onDisabledClick.Set({this, [this, playerId] { TellWhyNotToAdd(playerId); }});
}
void FriendsService::TellWhyNotToAdd(const std::string& playerId) const {
    if (CanAddFriends() || HaveSentFriendRequestToUID(playerId)) return;
    const int land = globalContext.Config().root->newPlayerConfig->levelThatFriendsUnlocks;
    const bool isLocked = globalContext.LandNumber() < land;
    globalContext.rootUI->ShowTopNotification(globalContext.localisation->GetFormattedTranslation(
        isLocked ? "MainMenu_FriendsLocked" : "FriendsDialog_Full", isLocked ? land : GetMaxFriends()));
}

// ---- What has come

namespace {
template <class List, class Entry>
bool AddNew(List& list, const Entry& entry, std::string Entry::*id) {
    const bool isKnown = !(entry.*id).empty() && std::ranges::find(list, entry.*id, id) != list.end();
    if (!isKnown) list.push_back(entry);
    return !isKnown;
}
}  // namespace

void FriendsService::CacheNewNotification(const FriendNotification& notification) {
    if (AddNew(friendNotifications, notification, &FriendNotification::Id)) onNewNotification();
}
void FriendsService::CacheNewNotification(const TribeFriendNotification& notification) {
    if (AddNew(tribeFriendNotifications, notification, &TribeFriendNotification::Id)) onNewNotification();
}
void FriendsService::CacheNewNotification(const SocialGiftNotificationData& notification) {
    AddNew(socialGiftNotifications, notification, &SocialGiftNotificationData::id);
}
void FriendsService::RemoveFriendNotification(const std::string& id) {
    const auto found = std::ranges::find(friendNotifications, id, &FriendNotification::Id);
    if (found != friendNotifications.end()) friendNotifications.erase(found);
}
void FriendsService::DropRequestsOf(const std::string& playerId) {
    std::vector<std::string> ids;
    for (const FriendNotification& known : friendNotifications) {
        const FriendMessageNotificationTO& message = *known.FriendMessageNotificationTO;
        const bool isRequest = message.messageType == FriendMessageType::FriendRequest;
        if (isRequest && message.fromInfo->playerId == playerId) ids.push_back(known.Id);
    }
    for (const std::string& id : ids) RemoveFriendNotification(id);
    if (ids.empty()) return;
    DeleteMessages(ids);
    onMessagesRead();
}
void FriendsService::RemoveTribeNotification(const std::string& id) {
    std::erase_if(tribeFriendNotifications, [&](const TribeFriendNotification& known) { return known.Id == id; });
}
void FriendsService::RemoveSocialGiftNotification(const std::string& id) {
    const auto found = std::ranges::find(socialGiftNotifications, id, &SocialGiftNotificationData::id);
    if (found != socialGiftNotifications.end()) socialGiftNotifications.erase(found);
}

bool FriendsService::HasSeenRequestOf(int64_t timeMs) const {
    return timeMs < std::as_const(*globalContext.localPlayerDataStore->localData).requestsSeenMs;
}
// Hugs do not count while they would bring nothing.
int FriendsService::GetUnreadNotifications() const {
    const bool canAcceptHugs = FriendMessages::CanAcceptHugs(globalContext);
    const auto friends = std::ranges::count_if(friendNotifications, [&](const FriendNotification& known) {
        const bool isHug = known.FriendMessageNotificationTO->messageType == FriendMessageType::MetaGameTokenRequest;
        return !known.MessageRead && (!isHug || canAcceptHugs);
    });
    const auto tribes = std::ranges::count(tribeFriendNotifications, false, &TribeFriendNotification::MessageRead);
    return unreadSocialChatMessages + static_cast<int>(friends + tribes);
}
void FriendsService::NotifyNewChatNotification(const std::string& friendId, const SocialChatTO& chat) {
    ++unreadSocialChatMessages;
    onNewChatNotification(friendId, chat);
}
void FriendsService::SubtractUnreadChatMessages(int count) {
    unreadSocialChatMessages = std::max(0, unreadSocialChatMessages - count);
}

void FriendsService::CheckForUnreadSocialChatMessages() {
    std::map<std::string, int64_t> latest;  // by friend
    unreadSocialChatMessages = 0;
    for (const SocialChatInfo& chat : globalContext.Player().social->socialChatInfo) {
        for (const SocialChatTO& message : chat.socialChats) {
            if (!message.unread) continue;
            ++unreadSocialChatMessages;
            int64_t& time = latest[chat.friendId.str()];
            time = std::max<int64_t>(time, message.time);
        }
    }
    if (latest.empty()) return;
    // The menu counts all of them. One prompt for each would come at every start, until the last is read.
    const auto [friendId, time] = *std::ranges::max_element(latest, {}, [](const auto& chat) { return chat.second; });
    const auto tell = [this, time](const std::vector<Shared<PlayerTO>>& players) {
        for (const Shared<PlayerTO>& player : players) {
            auto event = protobuf::Make<EventInfo>();
            event->eventType = EventType::FriendMessage;
            event->friendMessageType = FriendMessageType::SendMessage;
            event->time = time;
            event->playerInfo = PlayerService::CreatePlayerInfo(*player);
            PromptNews(globalContext, *event, true);
        }
    };
    SearchForPlayerProfiles({friendId}, {this, tell});
}
