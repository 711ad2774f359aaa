// What others have done and sent, for the player's news. The game adds it when it hears of it, and so does the server's
// record: the next login would bring news without it.
#pragma once

#include "model/Effects.h"
#include "model/MetaGameService.h"
#include "schema/friends.h"
#include "schema/notifications.h"

Shared<EventInfo> MakeNews(EventType type, std::string_view notificationId, const Shared<PlayerInfoTO>& from,
                           int64_t time);
// Null: it makes none, or only once it has taken effect, as fights (Fights.h) and hugs do.
Shared<EventInfo> NewsOf(const NotificationTO& told, const RecordNow& record);
Shared<EventInfo> NewsOf(std::string_view notificationId, const FriendMessageNotificationTO& message);
Shared<EventInfo> NewsOf(std::string_view notificationId, const TribeMessageNotificationTO& help,
                         const RecordNow& record);

// False: they tell of that notification already. After a new login the server repeats what was not answered.
bool AddNews(PlayerTO& player, const Shared<EventInfo>& event);

// Somebody has hugged back. The news tell what that has brought.
MetaGameService::FriendMessageReward ReceiveHug(std::string_view notificationId, const FriendMessageNotificationTO& hug,
                                                const RecordNow& record);

// Keeps more than any list shows, but not the thousands that gather when somebody plays for years.
constexpr ptrdiff_t kMostNews = 200;
template <class Entries>
void KeepLatest(Entries& entries) {
    if (std::ssize(entries) > kMostNews) entries.erase(entries.begin(), entries.end() - kMostNews);
}
// The same for news. Game and server may hear of them in another order, but must keep the same ones.
void KeepLatestNews(PlayerTO& player);
