#include "social/SocialGiftList.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/PlayerCache.h"
#include "app/ServerTime.h"
#include "app/TextFormatSettings.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "game/cards/ReceivedCardDialog.h"
#include "model/PlayerCurrencyService.h"
#include "schema/currency_types.h"
#include "schema/social.h"
#include "social/GiftActions.h"
#include "ui/RootUI.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/rewards/ShowRewards.h"
#include "ui/widgets/displays/FacebookPlayerDisplay.h"
#include "ui/widgets/displays/TextBubble.h"
#include "ui/widgets/lists/ListStates.h"
#include "ui/widgets/lists/LongList.h"

UI_TEMPLATE(SocialGiftView, claimButton, sendButton, sentMark, sentGiftText, giftDisplay, facebookDisplay,
            facebookIndicator)
UI_CALLS(SocialGiftView, ShowWhyNot)
UI_TEMPLATE(SocialGiftList, giftStates, giftRows, dailyCollectedText, sendAndReceiveAllButton, sendTextBubble)

// ---- A row

void SocialGiftView::Init(const Gift& shown, CurrencyType kind) {
    gift = shown;
    const std::string playerId = gift.player->playerId.str();
    facebookDisplay->InitDependencies(*globalContext);
    facebookDisplay->Init(*globalContext->playerCache->GetPlayerData(gift.player, false)->playerLandInfo);
    if (Object* mark = facebookIndicator.get()) mark->SetActive(globalContext->playerCache->IsFacebookFriend(playerId));
    sentGiftText->SetText(Describe(kind));
    // Its letters with an outline are for larger texts.
    if (kind != CurrencyType::Cards) sentGiftText->SetColor(TextFormatSettings::GetColorForCurrency(kind));

    const bool isReceived = !gift.notificationId.empty();
    const bool hasAmount = isReceived && kind != CurrencyType::Cards && !gift.received.empty();
    giftDisplay->object->SetActive(hasAmount);
    giftDisplay->InitDependencies(*globalContext);
    if (hasAmount) giftDisplay->ShowCurrency(gift.received[0], {.usePlusSign = true, .showSingleAmount = true});
    const bool isSent = !isReceived && !GiftActions::CanSendToUser(*globalContext, playerId, kind);
    claimButton->object->SetActive(isReceived);
    sendButton->object->SetActive(!isReceived && !isSent);
    sentMark->SetActive(isSent);
    claimButton->SetInteractable(GiftActions::LeftToClaim(*globalContext, kind) > 0);
    sendButton->SetInteractable(!GiftActions::Sent(*globalContext, kind).IsOver());
    for (const auto& button : {claimButton, sendButton}) {
        button->SetAction<&SocialGiftView::OnPressed>(this);
        button->onDisabledClick.Set(Action::To<&SocialGiftView::ShowWhyNot>(this));
    }
}

std::string SocialGiftView::Describe(CurrencyType kind) const {
    const bool isPumpkin = kind == CurrencyType::Pumpkin;
    const char* key = isPumpkin ? "SocialGift_GiftPumpkin" : "SocialGift_GiftEnergy";
    int64_t amount = 0;
    if (!gift.notificationId.empty()) {
        for (const CurrencyAmount& given : gift.received) amount += given.amount;
        key = isPumpkin ? "SocialGift_SentPumpkin" : "SocialGift_SentEnergy";
        if (kind == CurrencyType::Cards) key = "SocialGift_SentYouACard";
    } else {
        amount = GiftActions::Settings(*globalContext, kind).reward->amount;
    }
    return FormatText(globalContext->localisation->GetQuantityDependentTranslation(key, amount), {amount});
}

void SocialGiftView::OnPressed() {
    const Gift pressed = gift;  // the row may show somebody else soon
    onPressed(pressed);
}

// ---- The list

void SocialGiftList::Init(GlobalContext& context, CurrencyType giftKind) {
    globalContext = &context;
    kind = giftKind;
    if (CustomButton* all = sendAndReceiveAllButton.get()) {
        all->SetAction<&SocialGiftList::OnSendAndReceiveAllClicked>(this);
        all->onDisabledClick.Set({this, [this] {
                                      if (!friends.empty()) ShowBubble();
                                  }});
    }
    Refresh();
}

void SocialGiftList::ShowFriends(const Friends& newFriends) {
    friends = newFriends;
    areFriendsKnown = true;
    Refresh();
}
void SocialGiftList::ShowFailed(Action tryAgain) {
    if (rows.empty()) giftStates->ShowFailed(std::move(tryAgain));
}

// Gifts to take come first, then friends to whom something can be sent, then those who have got theirs. Once enough was
// sent for today, those who got something are first: the others' grey buttons would look as if nothing had been sent.
void SocialGiftList::Refresh() {
    const bool canSendMore = !GiftActions::Sent(*globalContext, kind).IsOver();
    rows.clear();
    AddGifts();
    AddFriends(canSendMore);
    AddFriends(!canSendMore);
    giftRows->Show(static_cast<int>(rows.size()), Callback<Object&, int>::To<&SocialGiftList::FillRow>(this));
    const bool isWaiting = rows.empty() && !areFriendsKnown && kind != CurrencyType::Cards;
    if (isWaiting) {
        giftStates->ShowWaiting();
    } else {
        giftStates->ShowRows(static_cast<int>(rows.size()));
    }
    ShowCounts();
    onGiftsChanged();
}

// Gifts beyond the day's limit are hidden. Cards are shown all the same, as their tab has nothing else.
void SocialGiftList::AddGifts() {
    waitingGifts = giftsOfLater = 0;
    const int32_t left = GiftActions::LeftToClaim(*globalContext, kind);
    for (const SocialGiftNotificationData& gift : globalContext->friendsService->SocialGiftNotifications()) {
        const SocialGiftNotificationTO& sent = *gift.socialGiftNotification;
        if (GiftActions::KindOf(sent) != kind) continue;
        const bool isForToday = waitingGifts < left;
        ++(isForToday ? waitingGifts : giftsOfLater);
        if (!isForToday && kind != CurrencyType::Cards) continue;
        rows.push_back({.player = sent.senderInfo, .notificationId = gift.id, .received = sent.gift});
    }
}

void SocialGiftList::AddFriends(bool canSend) {
    for (const Shared<PlayerInfoTO>& player : friends) {
        if (GiftActions::CanSendToUser(*globalContext, player->playerId, kind) != canSend) continue;
        rows.push_back({.player = player});
    }
}

void SocialGiftList::FillRow(Object& row, int index) {
    auto* view = row.Get<SocialGiftView>();
    view->InitDependencies(*globalContext);
    view->onPressed.Set(Callback<const SocialGiftView::Gift&>::To<&SocialGiftList::OnRowPressed>(this));
    view->onShowBubble.Set(Action::To<&SocialGiftList::ShowBubble>(this));
    view->Init(rows[index], kind);
}

void SocialGiftList::ShowCounts() {
    const GiftActions::Day claimed = GiftActions::Claimed(*globalContext, kind);
    const char* format = kind == CurrencyType::Pumpkin ? "SocialGift_DailyPumpkinCollectedFormat"
                                                       : "SocialGift_DailyEnergyCollectedFormat";
    if (Text* text = dailyCollectedText.get()) {
        const LocalisationRepository& texts = *globalContext->localisation;
        const std::string today = texts.GetFormattedTranslation(format, claimed.done, claimed.most);
        const bool isAllWon = kind == CurrencyType::Pumpkin && !GiftActions::ArePumpkinsNeeded(*globalContext);
        text->SetText(
            isAllWon ? texts.GetTranslation("Gifts_RestWaits")
            : giftsOfLater > 0 && waitingGifts == 0
                ? texts.GetFormattedTranslation("SocialGift_MoreLaterFormat", today,
                                                ServerTimeExtensions::HoursLeftOfToday(*globalContext->serverTime))
                : today);
        text->object->SetActive(claimed.most > 0);
    }
    if (CustomButton* all = sendAndReceiveAllButton.get()) all->SetInteractable(CanDoAnything());
}

bool SocialGiftList::CanDoAnything() const {
    if (waitingGifts > 0) return true;
    return !GiftActions::Sent(*globalContext, kind).IsOver() && std::ranges::any_of(friends, [&](const auto& player) {
        return GiftActions::CanSendToUser(*globalContext, player->playerId, kind);
    });
}

void SocialGiftList::ShowBubble() {
    TextBubble* bubble = sendTextBubble.get();
    if (!bubble) return;
    const char* key = kind == CurrencyType::Cards     ? "SocialGift_AllCardsClaimedInfo"
                      : kind == CurrencyType::Pumpkin ? "SocialGift_SendPumpkinInfo"
                                                      : "SocialGift_SendEnergyInfo";
    bubble->SetText(globalContext->localisation->GetFormattedTranslation(
        key, ServerTimeExtensions::HoursLeftOfToday(*globalContext->serverTime)));
    bubble->RestartFadeOutTimer();
    bubble->SetTextBubbleActive(true);
}

void SocialGiftList::OnRowPressed(const SocialGiftView::Gift& gift) {
    if (gift.notificationId.empty()) {
        std::ignore = GiftActions::SendGift(*globalContext, gift.player->playerId.str(), kind);
        giftRows->Refresh();
        return ShowCounts();
    }
    if (kind == CurrencyType::Cards) {
        ClaimCards(gift);
    } else {
        Claim({gift});
    }
    Refresh();
}

void SocialGiftList::ClaimCards(const SocialGiftView::Gift& gift) {
    const Action refused(globalContext.get(), [context = globalContext, id = gift.notificationId] {
        const auto waitsAgain = [&](const SocialGiftNotificationData& known) { return known.id == id; };
        const bool canBeTriedAgain =
            std::ranges::any_of(context->friendsService->SocialGiftNotifications(), waitsAgain);
        context->rootUI->CloseDialog("ReceivedCardDialog");
        context->rootUI->ShowTopNotification(
            context->localisation->GetTranslation(canBeTriedAgain ? "Disconnected_Message" : "SocialGift_Refused"));
    });
    const CurrencyList claimed = GiftActions::ClaimCards(*globalContext, gift.notificationId, refused);
    if (claimed.empty()) return;
    globalContext->rootUI->Open<ReceivedCardDialog>(claimed);
}

// Claims as many gifts as the day allows, and shows them together.
void SocialGiftList::Claim(const std::vector<SocialGiftView::Gift>& gifts) {
    CurrencyList claimed;
    for (const SocialGiftView::Gift& gift : gifts) {
        claimed = PlayerCurrencyService::CombineCurrencyLists(
            claimed, GiftActions::ClaimGift(*globalContext, gift.notificationId));
    }
    if (claimed.empty()) return;
    ShowRewards(*globalContext, {.currencies = claimed});
}

void SocialGiftList::OnSendAndReceiveAllClicked() {
    for (const Shared<PlayerInfoTO>& player : friends) {
        std::ignore = GiftActions::SendGift(*globalContext, player->playerId.str(), kind);
    }
    Claim(rows);
    Refresh();
}
