// Friends have written, asked for something or answered. Each message changes the player's record at once, and the
// server hears that it was received, or hears it later when the player has to decide. Who has accepted something is
// shown in a dialog, several of them together.
#pragma once

#include <string>
#include <vector>

#include "app/GlobalContext.h"
#include "model/MetaGameService.h"
#include "net/NotificationRepository.h"
#include "schema/currency.h"
#include "schema/friends.h"
#include "schema/profiles.h"
#include "ui/currency/HeldBack.h"

class FriendMessageNotificationListener final : public NotificationListener, public Tracked {
public:
    explicit FriendMessageNotificationListener(GlobalContext& context);
    void OnNotificationReceived(const ReceivedNotification& notification) override;

private:
    using Message = FriendMessageNotificationTO;
    // Friends and hugs that wait for their dialogs. The queue of popups has one dialog for each friend: the first shows
    // them all.
    struct Friends {
        std::vector<Shared<PlayerInfoTO>> players;
        std::vector<std::string> unheard;  // ids that the server has yet to hear of
    };
    struct Hugs {
        std::vector<Shared<PlayerInfoTO>> players;
        CurrencyList rewards;
        HeldBack heldBack;         // these, until they are shown
        int32_t rewardIndex = -1;  // the highest prize among them
    };

    void ProcessInvite(const std::string& id, const Message& message);
    void HandleMessageOrRequest(const std::string& id, const Message& message);
    void HandleFriendMessage(const std::string& id, const Message& message);
    void AcceptFriendRequest(const std::string& id, const Message& message);
    void AcceptMetaGameTokenRequest(const std::string& id, const Message& message);
    void AcceptLinkFriendRequest(const std::string& id, const Message& message);
    void WelcomeInvitedFriend(const std::string& id, const Message& message);
    void ClaimFriendRequestReward(const std::string& id, bool isBotInvite);
    void ShowInviteReward(const CurrencyList& rewards);

    void TellServer(const std::vector<std::string>& ids, const CurrencyList& rewards);
    void OnLogin();
    void ShowFriendsDialog(const Action& whenClosed);
    void ShowHugsDialog(const Action& whenClosed);

    GlobalContext& globalContext;
    Friends friends;
    Hugs hugs;
    std::string ownerId;                 // the player for whom both wait
    bool oldMessagesEventShown = false;  // one prompt for all that came while the game was closed
};
