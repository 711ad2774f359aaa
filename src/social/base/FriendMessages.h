// What the player's friends have written or asked for, and whether it was read: friend requests, hugs, invitations to a
// tribe, and a conversation with each friend.
#pragma once

#include <string>
#include <vector>

#include "schema/player.h"
#include "schema/profiles.h"

class GlobalContext;

struct FriendMessage {
    enum Kind : uint8_t { FriendRequest, Hug, TribeInvitation, Chat };
    Kind kind = Chat;
    std::string id;  // of the server's notification; of a conversation: the friend's
    std::string tribeId;
    Shared<PlayerInfoTO> from;
    int64_t timeMs = 0;
    bool isUnread = false;
    bool isAnswered = false;  // the player has written last

    bool IsRequest() const { return kind != Chat; }  // can be deleted
    bool operator==(const FriendMessage& other) const { return kind == other.kind && id == other.id; }
};

namespace FriendMessages {

std::vector<FriendMessage> Requests(const GlobalContext& context, FriendMessage::Kind kind);
std::vector<FriendMessage> Chats(const GlobalContext& context);  // those with something in them
std::vector<FriendMessage> All(const GlobalContext& context);    // the latest first

void MarkRequestsAsSeen(GlobalContext& context);
void MarkHugsAsSeen(GlobalContext& context);
void MarkChatAsRead(GlobalContext& context, const std::string& friendId);
// True while the hugs event runs and has prizes left. Otherwise hugs wait for its next run.
bool CanAcceptHugs(const GlobalContext& context);
int NumHugsToAccept(const GlobalContext& context);
// False: it waits on, and nothing has changed.
[[nodiscard]] bool AcceptHug(GlobalContext& context, const std::string& notificationId);

}  // namespace FriendMessages
