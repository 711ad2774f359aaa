// A conversation with one friend. What the player writes stands there at once; what the friend has written counts as
// read once it is shown.
#pragma once

#include "schema/friends.h"
#include "schema/profiles.h"
#include "social/ChatList.h"
#include "ui/UIPopup.h"

class InputFieldController;

class FriendChatPopup final : public UIPopup {
    UI_COMPONENT(FriendChatPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/Friends/FriendChatPopup";

    void Init(const Shared<PlayerInfoTO>& friendInfo);

private:
    void ShowHistory();
    void ShowChatMessage(const ChatLine& line, Object& parent);
    void Post(const std::string& text, const std::string& cardId);
    void SendChatMessage();
    void AskForCard();
    void SendAskForCardRequest(const std::string& cardId);
    void SendCard(const std::string& cardId);
    void CountSpareCards();
    void OnNewChatNotification(const std::string& friendId, const SocialChatTO& chat);
    Routine SendReadMessageAuditLoopRoutine();
    protobuf::Table<int64_t, SocialChatTO> Lines() const;

    Ref<ChatList> chatList;
    Template<ChatElement> friendTextPrefab, ownTextPrefab, friendCardPrefab, ownCardPrefab;
    Ref<InputFieldController> inputFieldController;
    Ref<Object> emptyChat;
    Ref<Text> friendNameText, emptyChatText;

    Shared<PlayerInfoTO> targetPlayer;
};
