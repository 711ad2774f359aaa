#include "tribes/base/ChatCache.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/LocalPlayerDataStore.h"
#include "app/ServerTime.h"
#include "model/Days.h"
#include "model/Effects.h"
#include "net/AskServer.h"
#include "schema/request_types.h"
#include "schema/tribe_requests.h"
#include "tribes/base/TribeChatActions.h"

TribeTO* ChatCache::tribeTO() const {
    if (!globalContext.player) return nullptr;
    const auto& membership = globalContext.Player().coreInfo->playerTribeInfo;
    return membership ? globalContext.player->tribeInfos.Find(membership->tribeId) : nullptr;
}

std::vector<Shared<TribeChatTO>> ChatCache::allChatNotifications() const {
    std::vector<Shared<TribeChatTO>> all;
    const TribeTO* tribe = tribeTO();
    if (!tribe) return all;
    for (const TribeChatTO& chat : tribe->tribeChatList) all.push_back(tribe->tribeChatList.Get(chat.tribeChatId));
    for (const SaidToTribe& said : globalContext.localPlayerDataStore->localData->saidToTribe) {
        if (said.tribeId == tribe->tribeId && !HasHeard(*tribe, said)) all.push_back(said.line);
    }
    return all;
}
std::string ChatCache::KeyOf(const TribeChatTO& chat) const {
    const bool isOwn = chat.fromPlayerId == globalContext.player->playerId;
    return isOwn ? std::to_string(chat.time) : chat.tribeChatId.str();
}
Shared<TribeChatTO> ChatCache::Find(const std::string& key) const {
    for (const Shared<TribeChatTO>& chat : allChatNotifications()) {
        if (KeyOf(*chat) == key) return chat;
    }
    return {};
}

void ChatCache::OnNotificationReceived(const TribeMessageNotificationTO& notification) {
    const TribeTO* tribe = tribeTO();
    if (!notification.tribeChatTO || !tribe) return;
    // It may come from a tribe that the player has left.
    if (!notification.tribeId.empty() && notification.tribeId != tribe->tribeId) return;
    Take(*notification.tribeChatTO, TimeOf(*notification.tribeChatTO, *tribe));
}

// ---- A line is known by the time at which it was said, though a server may store when it has heard it

static auto WordsOf(const TribeChatTO& line) {
    const auto& asked = line.requestedCurrency;
    return std::tuple(line.fromPlayerId.view(), line.tribeChatType, line.text.view(), line.helpMetaId.view(),
                      asked ? asked->currencyTemplateId.view() : std::string_view());
}
static bool IsIt(const SaidToTribe& said, const TribeChatTO& heard) {
    return heard.time >= said.time && WordsOf(heard) == WordsOf(*said.line);
}
bool ChatCache::HasHeard(const TribeTO& tribe, const SaidToTribe& said) const {
    return std::ranges::any_of(tribe.tribeChatList, [&](const TribeChatTO& heard) { return IsIt(said, heard); });
}

int64_t ChatCache::TimeOf(const TribeChatTO& heard, const TribeTO& tribe) const {
    if (const TribeChatTO* known = tribe.tribeChatList.Find(heard.tribeChatId)) return known->time;
    for (const SaidToTribe& said : globalContext.localPlayerDataStore->localData->saidToTribe) {
        if (IsIt(said, heard)) return said.time;
    }
    return heard.time;
}
void ChatCache::Take(const TribeChatTO& heard, int64_t saidMs) {
    KeepTalk(heard, *globalContext.player);
    // The record may have a newer line, as some members help fast.
    Shared<TribeChatTO> line = tribeTO()->tribeChatList.Get(heard.tribeChatId);
    line->time = saidMs;
    onNewChatMessage(*line);
}

// ---- What the player says

void ChatCache::Say(Shared<TribeChatTO> chat) {
    const TribeTO* tribe = tribeTO();
    if (!tribe) return;      // the tribe has removed the player meanwhile
    chat->tribeChatId = "";  // sent like that: the server gives it one
    chat->fromPlayerId = globalContext.player->playerId;
    chat->time = globalContext.serverTime->NowMs();
    while (Find(KeyOf(*chat))) ++chat->time;
    LocalPlayerDataStore& store = *globalContext.localPlayerDataStore;
    SaidToTribe& said = store.localData->saidToTribe.Ensure(chat->time, &SaidToTribe::time);
    said.tribeId = tribe->tribeId;
    said.line = chat;
    store.SaveFile();
    onNewChatMessage(*chat);
    Send(said);
}

void ChatCache::Send(const SaidToTribe& said) {
    const auto command = std::make_shared<TribeSendChatMessageCommand>();
    command->request.tribeId = said.tribeId;
    command->request.tribeChatInfo = said.line->Clone();
    const auto refused = [this, said = said.Clone()] { OnAnswer(*said, nullptr); };
    const auto answered = [this, said = said.Clone()](const RespTribeSendChatMessage& answer) {
        const bool isStored = answer.status == TribeSendChatMessageStatus::NoError;
        OnAnswer(*said, isStored ? answer.tribeChatInfo.get() : nullptr);
    };
    command->onFailure = {&globalContext, refused};
    AskServer(globalContext, command, {&globalContext, answered}, {});
}

void ChatCache::OnAnswer(const SaidToTribe& said, const TribeChatTO* stored) {
    LocalPlayerDataStore& store = *globalContext.localPlayerDataStore;
    store.localData->saidToTribe.Erase(said.time);
    store.SaveFile();
    if (stored) TribeChatActions::NoteAsked(globalContext, *stored, said.tribeId);
    const TribeTO* tribe = tribeTO();
    if (!tribe || tribe->tribeId != said.tribeId) return;  // the player has left the tribe to which it was said
    if (!stored) return onRefused(*said.line);
    Take(*stored, said.time);
}

// No answer comes to what was asked before a login.
void ChatCache::OnLogin() {
    sendCardRequests.clear();  // somebody else may play now, in the same tribe
    LocalPlayerDataStore& store = *globalContext.localPlayerDataStore;
    const TribeTO* tribe = tribeTO();
    for (const SaidToTribe& said : store.localData->saidToTribe) {
        if (tribe && said.tribeId == tribe->tribeId && !HasHeard(*tribe, said)) {
            Send(said);
        } else {
            store.localData->saidToTribe.Erase(said.time);
        }
    }
    store.SaveFile();
}

int32_t ChatCache::RequestsToday(TribeChatType kind, const protobuf::Str& eventId) const {
    const auto isIt = [&](const SaidToTribe& said) {
        return said.line->tribeChatType == kind && said.line->helpMetaId == eventId.view();
    };
    const auto& underWay = globalContext.localPlayerDataStore->localData->saidToTribe;
    return RequestedFromTribe(*globalContext.player, kind, eventId, globalContext.serverTime->NowMs()) +
           static_cast<int32_t>(std::ranges::count_if(underWay, isIt));
}
