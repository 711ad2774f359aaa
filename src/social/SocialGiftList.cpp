#include "social/SocialGiftList.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/SmallStores.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "game/cards/ReceivedCardDialog.h"
#include "model/PlayerCache.h"
#include "model/PlayerCurrencyService.h"
#include "schema/social.h"
#include "shop/RewardRoutines.h"
#include "social/FacebookPlayerDisplay.h"
#include "social/GiftRules.h"
#include "ui/RootUI.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/widgets/displays/TextBubble.h"
#include "ui/widgets/lists/ListStates.h"
#include "ui/widgets/lists/LongList.h"

UI_TEMPLATE(SocialGiftView, claimButton, sendButton, sentMark, sentGiftText, giftDisplay, facebookDisplay,
            facebookIndicator)
UI_TEMPLATE(SocialGiftList, giftStates, giftRows, dailyCollectedText, sendAndReceiveAllButton, sendTextBubble)

// ---- A row

void SocialGiftView::Init(const Gift& shown, CurrencyType kind) {
    gift = shown;
    const std::string playerId = gift.player->playerId.str();
    facebookDisplay->InitDependencies(*globalContext);
    facebookDisplay->Init(*globalContext->playerCache->GetPlayerData(gift.player, false)->playerLandInfo);
    if (Object* mark = facebookIndicator.get()) mark->SetActive(globalContext->playerCache->IsFacebookFriend(playerId));
    sentGiftText->SetText(Describe(kind));

    const bool isReceived = bool(gift.notification);
    const bool hasAmount = isReceived && kind != CurrencyType::Cards && !gift.notification->gift.empty();
    giftDisplay->object->SetActive(hasAmount);
    giftDisplay->InitDependencies(*globalContext);
    if (hasAmount)
        giftDisplay->ShowCurrency(gift.notification->gift[0], {.usePlusSign = true, .showSingleAmount = true});
    const bool isSent = !isReceived && !GiftRules::CanSendToUser(*globalContext, playerId, kind);
    claimButton->object->SetActive(isReceived);
    sendButton->object->SetActive(!isReceived && !isSent);
    sentMark->SetActive(isSent);
    claimButton->SetInteractable(!GiftRules::Claimed(*globalContext, kind).IsOver());
    sendButton->SetInteractable(!GiftRules::Sent(*globalContext, kind).IsOver());
    for (const auto& button : {claimButton, sendButton}) {
        button->SetAction<&SocialGiftView::OnPressed>(this);
        button->onDisabledClick.Set({this, [this] { onShowBubble(); }});
    }
}

std::string SocialGiftView::Describe(CurrencyType kind) const {
    const bool isPumpkin = kind == CurrencyType::Pumpkin;
    const char* key = isPumpkin ? "SocialGift_GiftPumpkin" : "SocialGift_GiftEnergy";
    int64_t amount = 0;
    if (gift.notification) {
        for (const CurrencyAmount& given : gift.notification->gift) amount += given.amount;
        key = isPumpkin ? "SocialGift_SentPumpkin" : "SocialGift_SentEnergy";
        if (kind == CurrencyType::Cards) key = "SocialGift_SentYouACard";
    } else {
        amount = GiftRules::Settings(*globalContext, kind).reward->amount;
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

// What there is to take comes first, then to whom something can be sent.
void SocialGiftList::Refresh() {
    rows.clear();
    for (const SocialGiftNotificationData& gift : globalContext->friendsService->SocialGiftNotifications()) {
        if (GiftRules::KindOf(*gift.socialGiftNotification) != kind) continue;
        rows.push_back({gift.socialGiftNotification->senderInfo, gift.id, gift.socialGiftNotification});
    }
    waitingGifts = static_cast<int>(rows.size());
    if (kind != CurrencyType::Cards) {
        for (const bool canSend : {true, false}) {
            for (const Shared<PlayerInfoTO>& player : friends) {
                if (GiftRules::CanSendToUser(*globalContext, player->playerId, kind) == canSend) {
                    rows.push_back({.player = player});
                }
            }
        }
    }
    giftRows->Show(static_cast<int>(rows.size()), Callback<Object&, int>::To<&SocialGiftList::FillRow>(this));
    const bool isWaiting = rows.empty() && !areFriendsKnown && kind != CurrencyType::Cards;
    isWaiting ? giftStates->ShowWaiting() : giftStates->ShowRows(static_cast<int>(rows.size()));
    ShowCounts();
    onGiftsChanged();
}

void SocialGiftList::FillRow(Object& row, int index) {
    auto* view = row.Get<SocialGiftView>();
    view->InitDependencies(*globalContext);
    view->onPressed.Set(Callback<const SocialGiftView::Gift&>::To<&SocialGiftList::OnRowPressed>(this));
    view->onShowBubble.Set(Action::To<&SocialGiftList::ShowBubble>(this));
    view->Init(rows[static_cast<size_t>(index)], kind);
}

void SocialGiftList::ShowCounts() {
    const GiftRules::Day claimed = GiftRules::Claimed(*globalContext, kind);
    const char* format = kind == CurrencyType::Pumpkin ? "SocialGift_DailyPumpkinCollectedFormat"
                                                       : "SocialGift_DailyEnergyCollectedFormat";
    if (Text* text = dailyCollectedText.get()) {
        text->SetText(globalContext->localisation->GetFormattedTranslation(format, claimed.done, claimed.most));
        text->object->SetActive(claimed.most > 0);
    }
    if (CustomButton* all = sendAndReceiveAllButton.get()) all->SetInteractable(CanDoAnything());
}

bool SocialGiftList::CanDoAnything() const {
    if (waitingGifts > 0 && !GiftRules::Claimed(*globalContext, kind).IsOver()) return true;
    return !GiftRules::Sent(*globalContext, kind).IsOver() && std::ranges::any_of(friends, [&](const auto& player) {
        return GiftRules::CanSendToUser(*globalContext, player->playerId, kind);
    });
}

void SocialGiftList::ShowBubble() {
    TextBubble* bubble = sendTextBubble.get();
    if (!bubble) return;
    bubble->RestartFadeOutTimer();
    bubble->SetTextBubbleActive(true);
}

void SocialGiftList::OnRowPressed(const SocialGiftView::Gift& gift) {
    if (!gift.notification) {
        std::ignore = GiftRules::SendGift(*globalContext, gift.player->playerId.str(), kind);
        giftRows->Refresh();
        return ShowCounts();
    }
    if (kind == CurrencyType::Cards) {
        const Action refused(globalContext.get(), [context = globalContext] {
            context->rootUI->ShowTopNotification(context->localisation->GetTranslation("SocialGift_Refused"));
        });
        if (GiftRules::ClaimCards(*globalContext, gift.notificationId, refused)) {
            auto* dialog = globalContext->rootUI->ShowDialogByDefault<ReceivedCardDialog>("UI/Card/ReceivedCardDialog");
            if (dialog) dialog->Init(gift.notification->gift);
        }
    } else {
        const CurrencyList claimed = GiftRules::ClaimGift(*globalContext, gift.notificationId);
        globalContext->coroutineRepository->StartRoutine(
            ShopHelper::ShowRewards_Routine(globalContext->rootUI, {.currencies = claimed}, {}));
    }
    Refresh();
}

// As many as the day allows, and what they bring in one go.
void SocialGiftList::OnSendAndReceiveAllClicked() {
    sendAndReceiveAllButton.get()->SetInteractable(false);
    for (const Shared<PlayerInfoTO>& player : friends) {
        std::ignore = GiftRules::SendGift(*globalContext, player->playerId.str(), kind);
    }
    CurrencyList claimed;
    for (const SocialGiftView::Gift& gift : rows) {
        if (!gift.notification) continue;
        claimed = PlayerCurrencyService::CombineCurrencyLists(
            claimed, GiftRules::ClaimGift(*globalContext, gift.notificationId));
    }
    if (!claimed.empty()) {
        globalContext->coroutineRepository->StartRoutine(
            ShopHelper::ShowRewards_Routine(globalContext->rootUI, {.currencies = claimed}, {}));
    }
    Refresh();
}
