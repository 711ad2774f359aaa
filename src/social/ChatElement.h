// Rows of a conversation: who speaks, and what they say or ask for. What a row says is its content display; new kinds
// derive from that.
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "schema/friends.h"
#include "schema/model_types.h"
#include "schema/tribe.h"
#include "ui/ContextUser.h"

class CardElement;
class FacebookPlayerDisplay;
class GlobalContext;

class ChatElementContentDisplay : public Component {
    UI_COMPONENT(ChatElementContentDisplay, Component)
public:
    virtual void InitDependencies(GlobalContext& context) { globalContext = &context; }
    virtual void Refresh(const TribeChatTO&) {}
    virtual void Refresh(const SocialChatTO&) {}

protected:
    Ref<GlobalContext> globalContext;
};

class TextChatElementContentDisplay final : public ChatElementContentDisplay {
    UI_COMPONENT(TextChatElementContentDisplay, ChatElementContentDisplay)
public:
    void Refresh(const TribeChatTO& chat) override;
    void Refresh(const SocialChatTO& chat) override;

private:
    Ref<Text> text;
};

// Somebody would like a card. Whoever has one to spare can send it.
class CardRequestChatElementContentDisplay final : public ChatElementContentDisplay {
    UI_COMPONENT(CardRequestChatElementContentDisplay, ChatElementContentDisplay)
public:
    Event<const std::string&> onSendCardPressedSocialChat;  // the card's id

    void Refresh(const SocialChatTO& chat) override;
    void CountSpareCards();  // some may have been given away

private:
    void ShowCard(std::string_view cardId);
    void TrySendCard();

    Ref<Text> requestTitle, userCardAmountText;
    Ref<CardElement> card;
    Ref<CustomButton> sendCardButton;

    std::string cardId;
};

class ChatElement final : public Component, public ContextUser {
    UI_COMPONENT(ChatElement, Component)
public:
    void InitDependencies(GlobalContext& context) override;
    void Init(const SocialChatTO& message, const Shared<PlayerInfoTO>& from);
    template <class T>
    T* ContentDisplay() const {
        return dynamic_cast<T*>(m_contentDisplay.get());
    }

private:
    Ref<FacebookPlayerDisplay> playerDisplay;
    Ref<ChatElementContentDisplay> m_contentDisplay;
};

// When the messages below it were written.
class TribeChatTimeSeperator final : public Component {
    UI_COMPONENT(TribeChatTimeSeperator, Component)
public:
    void SetTime(const GlobalContext& context, int64_t timeMs);

private:
    Ref<Text> timeText;
};
