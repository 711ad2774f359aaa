// What is said in the player's tribe, and what its members ask each other for.
#pragma once

#include <map>

#include "schema/tribe.h"
#include "social/ChatElement.h"
#include "social/ChatList.h"

class CountBadge;
namespace EventRequests {
struct Offer;
}
class GlobalContext;
class MergeItemDisplay;
class SliderController;
class TextInput;

// An entry of the chat: who speaks, and what they say or ask for.
class TribeChatElement final : public Component {
    UI_COMPONENT(TribeChatElement, Component)
public:
    void Init(GlobalContext& context, const TribeTO& tribe, const TribeChatTO& chat,
              Callback<const std::string&> onAnswer, Callback<const std::string&> onRefused);
    void Refresh(const TribeTO& tribe, const TribeChatTO& chat);  // it has changed

private:
    void ShowRequest(const TribeChatTO& chat);

    Ref<FacebookPlayerDisplay> playerDisplay;
    Ref<Text> roleText;
    Optional<Text> nameText, messageText, requestTitle, spareText;
    Optional<CardElement> card;
    Optional<MergeItemDisplay> item;
    Optional<SliderController> progress;
    Optional<CustomButton> answerButton;
    Optional<Object> fulfilledMark;

    Ref<GlobalContext> globalContext;
};

class TribeChat final : public Component {
    UI_COMPONENT(TribeChat, Component)
public:
    void Init(GlobalContext& context);
    void Refresh();  // the tribe may be another one
    void SendAskForCardRequest(const std::string& cardId);

protected:
    void OnFrame(float seconds) override;

private:
    static bool IsShown(const TribeTO& tribe, const TribeChatTO& chat);
    bool IsPast(const TribeChatTO& chat) const;  // own requests whose time is over
    void AddRow(const ChatLine& line, Object& parent);
    void RefreshRows();
    void OnNewChatMessage(const TribeChatTO& chat);
    void OnRefused(const TribeChatTO& chat);
    void Remove(const TribeChatTO& chat);
    void SendChatMessage();
    void CheckIn();
    void ShowAskNotification();
    void AskForCard();
    void SendAskForItemRequest(const EventRequests::Offer& offer, const std::string& itemId);
    void AnswerRequest(const std::string& id);
    void GiveAnswer(const std::string& id);
    void TellWhyNot(const std::string& id);

    Ref<ChatList> chatList;
    Template<TribeChatElement> theirWords, ownWords, theirCardRequest, ownCardRequest, theirItemRequest, ownItemRequest;
    Ref<CustomButton> checkInButton;
    Ref<TextInput> chatInput;
    Ref<CountBadge> askNotificationObject;
    Ref<Object> emptyChat;

    Ref<GlobalContext> globalContext;
    std::string tribeId;
    int64_t joinTime = 0;
    std::map<std::string, Ref<TribeChatElement>> chatElements;  // by ChatCache::KeyOf; empty: it has yet to be made
    float sinceCheck = 0;
    bool wasCovered = false;
};
