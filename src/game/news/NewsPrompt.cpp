// Prompts of what has just happened, one after the other.
#include "app/GlobalContext.h"
#include "engine/core/Milliseconds.h"
#include "game/combat/AttackRaidService.h"
#include "game/news/NewsPopup.h"
#include "net/NotificationRepository.h"
#include "schema/model_types.h"
#include "schema/profiles.h"
#include "schema/social.h"
#include "social/base/FriendsService.h"
#include "tutorial/MainTutorialLauncher.h"
#include "ui/DialogQueue.h"
#include "ui/RootUI.h"

// Reels may turn meanwhile: who lets them turn for long hears of news all the same.
static bool IsBusy(const GlobalContext& context) {
    const RootUI* rootUI = context.rootUI.get();
    const DialogQueue& queue = *context.dialogQueue;
    return !rootUI || !rootUI->IsMainDialogTop() || !rootUI->IsPlayerFree() ||
           rootUI->IsDialogOpen("NewsPromptDialog") || context.attackRaidService->IsFightDue() ||
           queue.hasQueuedPopups() || queue.isShowingPopups() || MainTutorialLauncher::IsRunning(context);
}

// The player has seen, answered or claimed it while the prompt waited.
static bool IsSettled(const GlobalContext& context, const EventInfo& event) {
    const FriendsService& friends = *context.friendsService;
    const std::string id = event.notificationId.str();
    if (event.eventType == EventType::SocialGift) {
        return std::ranges::none_of(friends.SocialGiftNotifications(), [&](const auto& gift) { return gift.id == id; });
    }
    if (event.eventType == EventType::OldMessages) return friends.GetUnreadNotifications() == 0;
    if (event.eventType != EventType::FriendMessage) return false;
    if (event.friendMessageType == FriendMessageType::SendMessage) {
        const auto& chats = context.Player().social->socialChatInfo;
        const SocialChatInfo* chat = event.playerInfo ? chats.Find(event.playerInfo->playerId) : nullptr;
        return chat && std::ranges::none_of(chat->socialChats, [](const SocialChatTO& line) { return line.unread; });
    }
    return std::ranges::none_of(friends.friendNotifications,
                                [&](const auto& request) { return request.Id == id && !request.MessageRead; });
}

// The menu counts gifts and messages, too: when several come soon after each other, the first prompt tells enough.
static bool IsCounted(const EventInfo& event) {
    return event.eventType == EventType::SocialGift || event.eventType == EventType::FriendMessage;
}
static bool ComesAfterAnother(const GlobalContext& context, const EventInfo& event) {
    constexpr int64_t kPauseMs = 5 * MinuteMS;
    return IsCounted(event) &&
           std::ranges::any_of(std::as_const(context.Player().social->recentEvents), [&](const EventInfo& other) {
               return IsCounted(other) && other.time < event.time && event.time - other.time < kPauseMs;
           });
}

// Prompts come one after the other, and not while anything else is open or waits. One that has waited for long is left
// out when the news tell the same, and so is one that the player has read there meanwhile.
static Routine Prompt(Ref<GlobalContext> context, Shared<EventInfo> event) {
    constexpr double kPatienceSeconds = 90, kPause = 0.3;  // in the pause a lesson that is due begins
    const double start = Routines::Now();
    bool hasRead = false;
    co_await EndOfFrame{};
    do {
        while (IsBusy(*context)) {
            const auto* news = context->rootUI ? context->rootUI->GetPopup<NewsPopup>() : nullptr;
            hasRead = hasRead || (news && news->ShowsNews());
            co_await NextFrame{};
        }
        co_await Wait{kPause};
    } while (IsBusy(*context));
    const bool isInNews = event->eventType == EventType::Attack || event->eventType == EventType::Raid ||
                          event->eventType == EventType::SocialGift ||
                          event->friendMessageType == FriendMessageType::SendMessage;  // the menu counts those
    const bool isTold = isInNews && (hasRead || Routines::Now() - start > kPatienceSeconds);
    if (isTold || IsSettled(*context, *event)) co_return;
    context->rootUI->Open<NewsPromptDialog>(*event);
}

void NewsPromptDialog::ShowInTurn(GlobalContext& context, const EventInfo& event, bool evenAfterAnother) {
    if (!evenAfterAnother && ComesAfterAnother(context, event)) return;
    context.notificationRepository->StartRoutine(Prompt(&context, event.Clone()));
}
