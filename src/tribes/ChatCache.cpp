#include "tribes/ChatCache.h"

#include "app/GlobalContext.h"
#include "model/Effects.h"

TribeTO* ChatCache::tribeTO() const {
    if (!globalContext.player) return nullptr;
    const auto& membership = globalContext.Player().coreInfo->playerTribeInfo;
    return membership ? globalContext.player->tribeInfos.Find(membership->tribeId) : nullptr;
}

std::vector<Shared<TribeChatTO>> ChatCache::allChatNotifications() const {
    std::vector<Shared<TribeChatTO>> all;
    if (const TribeTO* tribe = tribeTO()) {
        for (const TribeChatTO& chat : tribe->tribeChatList) all.push_back(tribe->tribeChatList.Get(chat.tribeChatId));
    }
    return all;
}

void ChatCache::InsertNewMessageNotification(const TribeChatTO& chat) {
    if (globalContext.player) KeepTalk(chat, *globalContext.player);
}

void ChatCache::OnNotificationReceived(const TribeMessageNotificationTO& notification) {
    const TribeTO* tribe = tribeTO();
    if (!notification.tribeChatTO || !tribe) return;
    if (!notification.tribeId.empty() && notification.tribeId != tribe->tribeId) return;  // of one that was left
    InsertNewMessageNotification(*notification.tribeChatTO);
    onNewChatMessage(*notification.tribeChatTO);
}
