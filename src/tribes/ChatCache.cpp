#include "tribes/ChatCache.h"

#include "app/GlobalContext.h"

TribeTO* ChatCache::tribeTO() const {
    if (!globalContext.player) return nullptr;
    const auto& membership = std::as_const(*globalContext.player).coreInfo->playerTribeInfo;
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
    if (TribeTO* tribe = tribeTO()) tribe->tribeChatList.Put(chat.tribeChatId, chat.Clone());
}

void ChatCache::OnNotificationReceived(const TribeMessageNotificationTO& notification) {
    if (!notification.tribeChatTO || !tribeTO()) return;
    InsertNewMessageNotification(*notification.tribeChatTO);
    onNewChatMessage(*notification.tribeChatTO);
}
