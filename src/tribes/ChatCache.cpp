#include "tribes/ChatCache.h"

#include "app/GlobalContext.h"
#include "app/LocalPlayerDataStore.h"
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

void ChatCache::KeepWords(const TribeChatTO& chat) {
    LocalPlayerDataStore& store = *globalContext.localPlayerDataStore;
    LocalTribeWords& words = store.localData->tribeWords.Ensure(chat.time, &LocalTribeWords::time);
    words.tribeId = tribeTO()->tribeId;
    words.type = chat.tribeChatType;
    words.text = chat.text;
    store.SaveFile();
}
void ChatCache::ForgetWords(const TribeChatTO& chat) {
    LocalPlayerDataStore& store = *globalContext.localPlayerDataStore;
    if (store.localData->tribeWords.Erase(chat.time)) store.SaveFile();
}

std::vector<Shared<TribeChatTO>> ChatCache::TakeUnheardWords() {
    const TribeTO* tribe = tribeTO();
    if (!tribe || std::exchange(areUnheardWordsTaken, true)) return {};
    std::vector<Shared<TribeChatTO>> unheard;
    const auto kept = std::exchange(globalContext.localPlayerDataStore->localData->tribeWords, {});
    for (const LocalTribeWords& words : kept) {
        const auto isHeard = [&](const TribeChatTO& chat) {  // its answer was lost only
            constexpr int64_t kClocksDiffer = 60'000;
            return chat.fromPlayerId == globalContext.player->playerId && chat.text == words.text &&
                   chat.time > words.time - kClocksDiffer;
        };
        if (words.tribeId != tribe->tribeId || std::ranges::any_of(tribe->tribeChatList, isHeard)) continue;
        Shared<TribeChatTO> chat = protobuf::Make<TribeChatTO>();
        chat->tribeChatType = words.type;
        chat->text = words.text;
        unheard.push_back(chat);
    }
    return unheard;
}
