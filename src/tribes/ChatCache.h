// What is said in the player's tribe. The conversation itself lies in the player's record; this finds it there and
// tells whoever listens of each new or changed message.
//
//     chatCache->onNewChatMessage.Add<&TribeChat::OnNewChatMessage>(this);
//     for (const TribeChatTO& chat : chatCache->allChatNotifications()) ...
#pragma once

#include <set>
#include <string>
#include <vector>

#include "engine/core/Callback.h"
#include "schema/notifications.h"
#include "schema/tribe.h"

class GlobalContext;

class ChatCache {
public:
    explicit ChatCache(GlobalContext& context) : globalContext(context) {}

    Event<const TribeChatTO&> onNewChatMessage;  // also when one that is known has changed

    TribeTO* tribeTO() const;                                       // null: the player is in none
    std::vector<Shared<TribeChatTO>> allChatNotifications() const;  // in no order
    void InsertNewMessageNotification(const TribeChatTO& chat);     // the player's own: nobody needs to be told
    void OnNotificationReceived(const TribeMessageNotificationTO& notification);

    // Requests for a card that the player has answered since the game started: once is enough.
    void LogChatRequestSent(const std::string& tribeChatId) { sendCardRequests.insert(tribeChatId); }
    bool HaveSentChatRequest(const std::string& tribeChatId) const { return sendCardRequests.contains(tribeChatId); }

    // The device keeps what the player says until the server has answered: who closes the game before that says it
    // again the next time.
    void KeepWords(const TribeChatTO& chat);
    void ForgetWords(const TribeChatTO& chat);
    std::vector<Shared<TribeChatTO>> TakeUnheardWords();  // of the last time; once

private:
    GlobalContext& globalContext;
    bool areUnheardWordsTaken = false;
    std::set<std::string> sendCardRequests;
};
