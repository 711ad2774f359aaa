// Gifts of one kind, a row for each that has come and one for each friend who can be given one.
#pragma once

#include "config/CurrencyList.h"
#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "schema/config_types.h"
#include "schema/currency.h"
#include "schema/profiles.h"
#include "ui/ContextUser.h"

class CurrencyDisplay;
class FacebookPlayerDisplay;
class GlobalContext;
class ListStates;
class LongList;
class TextBubble;

// Somebody, what they sent or can be sent, and the button for it.
class SocialGiftView final : public Component, public ContextUser {
    UI_COMPONENT(SocialGiftView, Component)
public:
    struct Gift {
        Shared<PlayerInfoTO> player;
        std::string notificationId = {};  // of what they have sent; empty: they can be sent something
        CurrencyList received = {};
    };
    Event<const Gift&> onPressed;
    Event<> onShowBubble;  // why it cannot be pressed

    void Init(const Gift& shown, CurrencyType kind);

private:
    std::string Describe(CurrencyType kind) const;
    void OnPressed();
    void ShowWhyNot() { onShowBubble(); }

    Ref<CustomButton> claimButton, sendButton;
    Ref<Object> sentMark;
    Ref<Text> sentGiftText;
    Ref<CurrencyDisplay> giftDisplay;
    Ref<FacebookPlayerDisplay> facebookDisplay;
    Optional<Object> facebookIndicator;

    Gift gift;
};

class SocialGiftList final : public Component {
    UI_COMPONENT(SocialGiftList, Component)
public:
    using Friends = std::vector<Shared<PlayerInfoTO>>;

    void Init(GlobalContext& context, CurrencyType giftKind);
    void ShowFriends(const Friends& newFriends);       // once it is known who they are
    void ShowFailed(Action tryAgain);                  // the server did not say who they are
    void Refresh();                                    // gifts have come or gone
    int WaitingGifts() const { return waitingGifts; }  // that can be claimed today
    bool IsEmpty() const { return rows.empty(); }

    Event<> onGiftsChanged;

private:
    void FillRow(Object& row, int index);
    void ShowCounts();
    void OnRowPressed(const SocialGiftView::Gift& gift);
    void ClaimCards(const SocialGiftView::Gift& gift);
    void Claim(const std::vector<SocialGiftView::Gift>& gifts);
    void OnSendAndReceiveAllClicked();
    void AddGifts();
    void AddFriends(bool canSend);
    void ShowBubble();
    bool CanDoAnything() const;

    Ref<ListStates> giftStates;
    Ref<LongList> giftRows;
    Optional<Text> dailyCollectedText;
    Optional<CustomButton> sendAndReceiveAllButton;
    Optional<TextBubble> sendTextBubble;

    Ref<GlobalContext> globalContext;
    CurrencyType kind = {};
    std::vector<SocialGiftView::Gift> rows;
    Friends friends;
    bool areFriendsKnown = false;
    int waitingGifts = 0, giftsOfLater = 0;
};
