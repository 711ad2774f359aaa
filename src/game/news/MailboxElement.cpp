#include "game/news/MailboxElement.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "app/TimeFormatHelper.h"
#include "engine/device/Time.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "game/news/MailActions.h"
#include "schema/friends.h"
#include "schema/player.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/rewards/ShowRewards.h"
#include "ui/widgets/lists/AutoScroller.h"
#include "ui/widgets/lists/ListItemAnimator.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(MailboxElement, claimButton, mailTitleText, mailReceivedTimeText, mailContentText, mailExpireTimeText,
            graphicChanger, expandArrow, rewardAndClaimButtonParent, contentPanel, rewardDisplays)
UI_CALLS(MailboxElement, ToggleExpand)

void MailboxElement::Init(GlobalContext& context, const MailboxMailInfo& mail, Action refreshNotifications) {
    globalContext = &context;
    whenChanged = std::move(refreshNotifications);
    mailId = mail.notificationId;
    const LocalisationRepository& texts = *context.localisation;
    const auto text = [&](const protobuf::Str& key, const protobuf::Str& written) {
        std::string translated;
        return texts.TryGetTranslation(key, translated) ? translated : written;
    };
    mailTitleText->SetText(text(mail.titleKey, mail.title));
    mailContentText->SetText(text(mail.contentKey, mail.content));
    mailReceivedTimeText->SetText(TimeFormatHelper::TimeAgo(mail.receivedTime, *context.serverTime, texts, 2));
    // To the minute, as letters may expire in the middle of the player's day.
    mailExpireTimeText->SetText(texts.GetFormattedTranslation(
        "NewsPopup_Mailbox_ExpireDate",
        TimeFormatHelper::FormatDate(mail.expiredTime - 1, "Tribe_Chat_MessageDateTimeFormat", texts)));

    const CurrencyList gifts = MailActions::RewardsOf(mail, context);
    hasGift = !gifts.empty();
    rewardAndClaimButtonParent->SetActive(hasGift);
    ShowCurrencies(context, rewardDisplays, gifts, {.showSingleAmount = true});
    claimButton->SetAction<&MailboxElement::ClaimReward>(this);
    contentPanel->DisappearImmediate();
    RefreshMailIcon();
}

void MailboxElement::RefreshMailIcon() {
    const MailboxMailInfo* mail = globalContext->Player().social->mailboxMails.Find(mailId);
    if (!mail) return;
    graphicChanger->SetActive(mail->unread || (mail->unclaimed && hasGift));
    claimButton->SetInteractable(mail->unclaimed && globalContext->serverTime->NowMs() < mail->expiredTime);
    claimButton->SetLabelText(globalContext->localisation->GetTranslation(
        mail->unclaimed ? "Standard_Claim" : "FriendsDialog_ClaimedRewards"));
    whenChanged();
}

void MailboxElement::ToggleExpand() {
    if (Time::Seconds() < moveEnd) return;  // a hasty second tap would undo the first
    moveEnd = Time::Seconds() + contentPanel->resizeTime;
    expanded = !expanded;
    expandArrow->SetRotation(expanded ? 90 : -90);
    if (!expanded) return contentPanel->Disappear(0, false, {});
    Object& content = *contentPanel->graphicsRoot.get();
    contentPanel->SetSize(content.Measure(object->Size().x).y);
    StartRoutine(StayInView());
    MailActions::Read(*globalContext, mailId);
    RefreshMailIcon();
}
Routine MailboxElement::StayInView() {
    const Ref<AutoScroller> list = object->GetInParents<AutoScroller>();
    while (list && Time::Seconds() < moveEnd + 0.05) {
        co_await NextFrame{};
        list->SnapToElement(*object, true);
    }
}

void MailboxElement::ClaimReward() {
    const CurrencyList claimed = MailActions::Claim(*globalContext, mailId);
    RefreshMailIcon();
    if (claimed.empty()) return;
    ShowRewards(*globalContext, {.currencies = claimed});
}
