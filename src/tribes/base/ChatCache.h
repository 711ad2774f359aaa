// What is said in the player's tribe. The conversation lies in the player's record. What the player says lies on the
// device until the server has answered; then the record has it. So it is there at once, and a login or a kill loses
// nothing: what the record of the next login does not have is said again.
//
//     chatCache->onNewChatMessage.Add<&TribeChat::OnNewChatMessage>(this);
//     for (const Shared<TribeChatTO>& chat : chatCache->allChatNotifications()) ...
//     chatCache->Say(chat);
#pragma once

#include <set>
#include <string>
#include <vector>

#include "engine/core/Callback.h"
#include "schema/device_files.h"
#include "schema/notifications.h"
#include "schema/tribe.h"

class GlobalContext;

class ChatCache {
public:
    explicit ChatCache(GlobalContext& context) : globalContext(context) {}

    Event<const TribeChatTO&> onNewChatMessage;  // also when one that is known has changed
    Event<const TribeChatTO&> onRefused;         // the player's own: the conversation has it no longer

    Event<const std::string& /*cardId*/> onCardWanted;  // the page of the player's tribe is open, and asks there

    TribeTO* tribeTO() const;                                       // null: the player is in none
    std::vector<Shared<TribeChatTO>> allChatNotifications() const;  // in no order
    // A key that a line keeps from the moment when it is said: the server's id, or for the player's own lines their
    // time.
    std::string KeyOf(const TribeChatTO& chat) const;
    Shared<TribeChatTO> Find(const std::string& key) const;

    void Say(Shared<TribeChatTO> chat);                                             // words, or a request
    int32_t RequestsToday(TribeChatType kind, const protobuf::Str& eventId) const;  // with those on their way
    void OnLogin();
    void OnNotificationReceived(const TribeMessageNotificationTO& notification);

    // Requests that the player has answered since the login, so that nobody answers one twice. The record knows the
    // earlier ones.
    void LogChatRequestSent(const std::string& tribeChatId) { sendCardRequests.insert(tribeChatId); }
    bool HaveSentChatRequest(const std::string& tribeChatId) const { return sendCardRequests.contains(tribeChatId); }

private:
    void Send(const SaidToTribe& said);
    void OnAnswer(const SaidToTribe& said, const TribeChatTO* stored);
    bool HasHeard(const TribeTO& tribe, const SaidToTribe& said) const;
    int64_t TimeOf(const TribeChatTO& heard, const TribeTO& tribe) const;
    void Take(const TribeChatTO& heard, int64_t saidMs);

    GlobalContext& globalContext;
    std::set<std::string> sendCardRequests;
};
