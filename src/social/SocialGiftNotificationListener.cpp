#include "social/SocialGiftNotificationListener.h"

#include "app/GameLogger.h"
#include "model/News.h"
#include "model/PlayerService.h"
#include "net/Enact.h"
#include "schema/profiles.h"
#include "social/base/FriendsService.h"
#include "social/base/PromptNews.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/MainMenu.h"

void SocialGiftNotificationListener::OnNotificationReceived(const ReceivedNotification& notification) {
    const Shared<const SocialGiftNotificationTO> gift = notification.socialGiftNotificationTO;
    if (!gift || !gift->senderInfo) {
        return GameLogger::Error(GameLogger::GeneralError, "a gift has no sender: " + notification.notificationId);
    }
    if (globalContext.player) return TellOf(notification);
    const Action tell(this, [this, notification = notification.Clone()] { TellOf(*notification); });
    globalContext.coroutineRepository->StartRoutine(globalContext.WaitForLocalPlayerToBeSet(tell));
}

// Gifts that came while the game was closed do not pass by on the main screen: the menu has them.
void SocialGiftNotificationListener::TellOf(const ReceivedNotification& notification) {
    const SocialGiftNotificationTO& gift = *notification.socialGiftNotificationTO;
    globalContext.friendsService->NoteVisit(gift.senderInfo->playerId, gift.time);
    globalContext.friendsService->CacheNewNotification(
        SocialGiftNotificationData{notification.notificationId.str(), gift.Clone()});
    const Shared<EventInfo> news = NewsOf(notification, PlayersRecord(globalContext));
    const bool isNew = AddNews(*globalContext.player, news);
    if (isNew && gift.time > globalContext.playerService->GetPlayerLoginTime()) PromptNews(globalContext, *news);
    MainDialog* main = globalContext.rootUI ? globalContext.rootUI->GetMainDialog() : nullptr;
    if (main) main->mainMenu().RefreshNotifications();
}
