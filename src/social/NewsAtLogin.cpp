// What has happened to the player between the last exit and this login.
#include "analytics/AnalyticsHelper.h"
#include "app/ExitFiles.h"
#include "app/ServerTime.h"
#include "model/PlayerCache.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "schema/currency_types.h"
#include "schema/friends.h"
#include "schema/social.h"
#include "social/FriendsService.h"
#include "social/NewsPopup.h"
#include "ui/DialogQueue.h"
#include "ui/RootUI.h"
#include "ui/main/Greetings.h"

// Fights, gifts, letters of others, or a friend of the social network who plays by
// now. What comes later has been told by then.
static bool HasNewsOf(const GlobalContext& context, int64_t exitTime, int64_t loginTime) {
    const auto isNew = [=](int64_t time) { return time > exitTime && time <= loginTime; };
    if (exitTime == 0 || !PlayerService::HasCompletedInitialTutorial(*context.player, context.Config())) return false;
    const auto& news = std::as_const(*context.player->social).recentEvents;
    const auto& friends = context.playerCache->facebookFriendPlayerIDs;
    return std::any_of(news.begin(), news.end(), [&](const EventInfo& event) { return isNew(event.time); }) ||
           std::any_of(friends.begin(), friends.end(), [&](const std::string& id) {
               const auto& info = context.playerCache->GetPlayerDataByPlayerId(id)->playerLandInfo->playerInfo;
               return info && isNew(info->timeLinkedFacebook);
           });
}
static void ShowNews(GlobalContext& context) {
    const auto show = [&context, exitTime = ExitFiles::ReadExitTime(),
                       now = context.serverTime->NowMs()](const Action& whenClosed) {
        if (!HasNewsOf(context, exitTime, now)) return whenClosed();
        if (auto* popup = context.rootUI->Open<NewsPopup>(NewsPopup::Options())) popup->AddCloseAction(whenClosed);
    };
    context.dialogQueue->AddPopupToQueueForPage({&context, show}, MainDialogPageType::Merge);
}
GREETING(40, ShowNews)

static void ReportFightsSinceLastExit(GlobalContext& context) {
    const int64_t exitTime = ExitFiles::ReadExitTime();
    for (const EventInfo& event : std::as_const(*context.player->social).recentEvents) {
        const bool isAttack = event.eventType == EventType::Attack;
        if (exitTime == 0 || event.time <= exitTime || (!isAttack && event.eventType != EventType::Raid)) continue;
        CurrencyList lost;
        lost.Add(protobuf::Make<CurrencyAmount>(std::string_view(CurrencyId(CurrencyType::Standard)), event.amount));
        AnalyticsHelper::LogAttackedOrRaidedStatic(context, {.attackerId = event.playerInfo->playerId.str(),
                                                             .timeMs = event.time,
                                                             .isAttack = isAttack,
                                                             .lost = isAttack ? nullptr : &lost});
    }
}
GREETING(20, ReportFightsSinceLastExit)

static void CheckFriends(GlobalContext& context) {
    context.friendsService->CheckForUnreadSocialChatMessages();
    context.friendsService->CheckLinkInviteProgress(*context.player);
}
GREETING(30, CheckFriends)
