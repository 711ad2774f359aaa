#include "social/SocialGiftsPopup.h"

#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "config/GameConfigConstants.h"
#include "engine/core/After.h"
#include "engine/ui/Button.h"
#include "game/cards/SendCardsPopup.h"
#include "model/Days.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/social.h"
#include "social/FriendsPopup.h"
#include "social/GiftActions.h"
#include "social/SocialGiftList.h"
#include "tutorial/TutorialTipsPopup.h"
#include "ui/RootUI.h"
#include "ui/main/MenuEntry.h"
#include "ui/widgets/controls/ToggleButton.h"
#include "ui/widgets/displays/CountBadge.h"

UI_TEMPLATE(SocialGiftsPopup, tabButtonGroup, energyGifts, cardGifts, pumpkinGifts, energyGiftNotificationObject,
            cardGiftNotificationObject, pumpkinGiftNotificationObject, sendCardsShorcutButton, noFriendsGraphic)
UI_CALLS(SocialGiftsPopup, OnAddFriendsClicked, ShowTips)

int SocialGiftsPopup::GetNumNotifications(GlobalContext& context) {
    const auto& friends = context.Player().social->friends;
    const bool canSend = !GiftActions::Sent(context, CurrencyType::Energy).IsOver() &&
                         std::any_of(friends.begin(), friends.end(), [&](const protobuf::Str& friendId) {
                             return GiftActions::CanSendToUser(context, friendId, CurrencyType::Energy);
                         });
    int count = canSend ? 1 : 0;
    for (const CurrencyType kind : {CurrencyType::Energy, CurrencyType::Cards, CurrencyType::Pumpkin}) {
        const auto gifts =
            std::ranges::count(context.friendsService->SocialGiftNotifications(), kind,
                               [](const auto& gift) { return GiftActions::KindOf(*gift.socialGiftNotification); });
        if (gifts > 0) count += std::min(static_cast<int>(gifts), GiftActions::LeftToClaim(context, kind));
    }
    return count;
}

void SocialGiftsPopup::Init() {
    const auto toggles = tabButtonGroup->ActiveToggles();
    pumpkinGiftsToggle = toggles.at(0);
    energyGiftsToggle = toggles.at(1);
    cardGiftsToggle = toggles.at(2);
    struct Tab {
        SocialGiftList& list;
        CurrencyType kind;
    };
    for (const Tab& tab : {Tab{*energyGifts, CurrencyType::Energy}, Tab{*cardGifts, CurrencyType::Cards},
                           Tab{*pumpkinGifts, CurrencyType::Pumpkin}}) {
        tab.list.Init(*globalContext, tab.kind);
        tab.list.onGiftsChanged.Add<&SocialGiftsPopup::RefreshNotificationNumbers>(this);
    }
    shownGifts = globalContext->friendsService->GetSocialGiftNotificationCount();
    shownDay = EndOfDay(globalContext->serverTime->NowMs());
    RefreshNotificationNumbers();
    sendCardsShorcutButton->SetAction<&SocialGiftsPopup::OnSendCardsClicked>(this);
    sendCardsShorcutButton->onDisabledClick.Set(
        {this, [this] {
             globalContext->rootUI->ShowTopNotification(
                 Translate("SocialGift_SendCardCooldownInfo",
                           ServerTimeExtensions::HoursLeftOfToday(*globalContext->serverTime)));
         }});
    tabButtonGroup->onMemberChanged.Add<&SocialGiftsPopup::ShowNoFriends>(this);
    globalContext->friendsService->onNewFriend.Add<&SocialGiftsPopup::LoadFriends>(this);
    globalContext->friendsService->onFriendRemoved.Add<&SocialGiftsPopup::LoadFriends>(this);

    const bool hasPumpkins = GiftActions::ArePumpkinsGiven(*globalContext);
    const bool hasCards =
        PlayerHelper::IsCollectionsUnlocked(*globalContext->player->coreInfo, globalContext->Config());
    pumpkinGiftsToggle->object->SetActive(hasPumpkins);
    cardGiftsToggle->SetInteractable(hasCards);
    if (hasPumpkins) {
        SetTabToPumpkin();
    } else {
        SetTabToGifts();
    }
    if (hasPumpkins && !AreOthersUnlocked()) {  // the pumpkin land opens this popup before the side menu has it
        energyGiftsToggle->object->SetActive(false);
        cardGiftsToggle->object->SetActive(false);
    }
    ShowNoFriends();
    LoadFriends();
}

bool SocialGiftsPopup::AreOthersUnlocked() const {
    return PlayerHelper::IsSocialGiftsUnlocked(*globalContext->player->coreInfo, globalContext->Config());
}

void SocialGiftsPopup::ShowTips() {
    globalContext->rootUI->OpenAboveFrom<TutorialTipsPopup>(
        GameConfigConstants::GiftingTutorialPopupPath, Translate("Tutorial_GiftingTip_Desc"), "Tutorial_GiftingTip_");
}

void SocialGiftsPopup::SetTabToGifts() {
    energyGiftsToggle->Set(true);
}
void SocialGiftsPopup::SetTabToPumpkin() {
    if (pumpkinGiftsToggle->object->IsActive()) pumpkinGiftsToggle->Set(true);
}

// Gifts may come while the player looks, and at midnight more can be given and taken.
void SocialGiftsPopup::OnFrame(float) {
    const int count = globalContext->friendsService->GetSocialGiftNotificationCount();
    const int64_t today = EndOfDay(globalContext->serverTime->NowMs());
    const bool isNewDay = std::exchange(shownDay, today) != today;
    if (std::exchange(shownGifts, count) >= count && !isNewDay) return;
    if (pumpkinGiftsToggle->object->IsActive() &&
        !GiftActions::ArePumpkinsGiven(*globalContext)) {  // the event is over
        if (!AreOthersUnlocked()) return Close();
        SetTabToGifts();
        pumpkinGiftsToggle->object->SetActive(false);
    }
    for (SocialGiftList* list : {energyGifts.get(), cardGifts.get(), pumpkinGifts.get()}) list->Refresh();
}

void SocialGiftsPopup::LoadFriends() {
    globalContext->friendsService->GetInGameFriendProfiles(
        FriendsService::FoundProfiles::To<&SocialGiftsPopup::OnFriendsFound>(this),
        Action::To<&SocialGiftsPopup::OnFriendsUnreachable>(this));
}
void SocialGiftsPopup::OnFriendsFound(const std::vector<Shared<PlayerTO>>& found) {
    SocialGiftList::Friends friends;
    for (const Shared<PlayerTO>& player : found) friends.push_back(PlayerService::CreatePlayerInfo(*player));
    energyGifts->ShowFriends(friends);
    pumpkinGifts->ShowFriends(friends);
}
void SocialGiftsPopup::OnFriendsUnreachable() {
    for (SocialGiftList* list : {energyGifts.get(), pumpkinGifts.get()}) {
        list->ShowFailed(Action::To<&SocialGiftsPopup::LoadFriends>(this));
    }
    if (loadingAgain.Running()) return;
    constexpr double kSecondsBetweenTries = 5;
    // A list that shows gifts does not tell that friends are missing below: nobody would ask for them again.
    loadingAgain =
        StartLastingRoutine(After(Wait{kSecondsBetweenTries}, Action::To<&SocialGiftsPopup::LoadFriends>(this)));
}

void SocialGiftsPopup::RefreshNotificationNumbers() {
    energyGiftNotificationObject->SetCount(energyGifts->WaitingGifts());
    cardGiftNotificationObject->SetCount(cardGifts->WaitingGifts());
    pumpkinGiftNotificationObject->SetCount(pumpkinGifts->WaitingGifts());
    sendCardsShorcutButton->SetInteractable(globalContext->friendsService->CanSendCards());
    ShowNoFriends();
}

void SocialGiftsPopup::ShowNoFriends() {
    const SocialGiftList& shown = pumpkinGiftsToggle->IsOn() ? *pumpkinGifts : *energyGifts;
    noFriendsGraphic->SetActive(!cardGiftsToggle->IsOn() && shown.IsEmpty() &&  // others may have sent some
                                globalContext->friendsService->totalNumFriends() < 1);
}
void SocialGiftsPopup::OnAddFriendsClicked() {
    globalContext->rootUI->OpenAbove<FriendsPopup>();
}
void SocialGiftsPopup::OnSendCardsClicked() {
    auto* popup = globalContext->rootUI->OpenAbove<SendCardsPopup>();
    if (popup) popup->AddCloseAction(Action::To<&SocialGiftsPopup::RefreshNotificationNumbers>(this));
}

MENU_ENTRY(socialGiftsButton,
           {.label = "MainMenu_SocialGift",
            .unlockLand = [](const RootConfig& root) -> int32_t { return root.socialGiftConfig->requiredLandLevel; },
            .lockedMessage = "MainMenu_SocialGiftLocked",
            .count = [](GlobalContext& context) { return SocialGiftsPopup::GetNumNotifications(context); },
            .open = [](GlobalContext& context) { context.rootUI->Open<SocialGiftsPopup>(); }})
