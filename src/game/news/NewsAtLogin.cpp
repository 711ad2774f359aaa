// What has happened to the player between the last exit and this login.
#include "analytics/AnalyticsHelper.h"
#include "app/ExitFiles.h"
#include "app/GameLogger.h"
#include "app/GlobalContext.h"
#include "app/LocalPlayerDataStore.h"
#include "app/ServerTime.h"
#include "game/news/NewsPopup.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "schema/currency_types.h"
#include "schema/friends.h"
#include "schema/model_types.h"
#include "schema/profiles.h"
#include "social/base/FriendsService.h"
#include "ui/DialogQueue.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/Greetings.h"

// On a new device nothing counts as new.
static void BeginNews(GlobalContext& context) {
    int64_t& seen = context.localPlayerDataStore->localData->newsSeenMs;
    if (seen != 0) return;
    seen = context.serverTime->NowMs();
    context.localPlayerDataStore->SaveFile();
}
GREETING(40, BeginNews)

static void ShowNewsSinceLastExit(GlobalContext& context) {
    const int64_t exitTime = ExitFiles::ReadExitTime();
    if (exitTime == 0 || !PlayerService::HasCompletedInitialTutorial(*context.player, context.Config())) return;
    const auto show = [&context, exitTime, loginTime = context.serverTime->NowMs()](const Action& whenClosed) {
        const int64_t seen = std::as_const(*context.localPlayerDataStore->localData).newsSeenMs;
        const int newSinceLogin = NewsPopup::CountNewsSince(loginTime, context);  // told when it came
        if (NewsPopup::CountNewsSince(std::max(exitTime, seen), context) <= newSinceLogin) return;
        NewsPopup::ShowWhatIsNew(context);
        if (auto* popup = context.rootUI->GetPopup<NewsPopup>()) popup->AddCloseAction(whenClosed);
    };
    context.dialogQueue->AddPopupToQueueForPage({context.rootUI->GetMainDialog(), show}, MainDialogPageType::Merge);
}
GREETING(41, ShowNewsSinceLastExit)

static void ReportFightsSinceLastExit(GlobalContext& context) {
    const int64_t exitTime = ExitFiles::ReadExitTime();
    for (const EventInfo& event : context.Player().social->recentEvents) {
        const bool isAttack = event.eventType == EventType::Attack;
        if (exitTime == 0 || event.time <= exitTime || (!isAttack && event.eventType != EventType::Raid)) continue;
        GameLogger::Debug("fight at", event.time, "after the exit at", exitTime);
        const CurrencyList lost = ListOf(CurrencyType::Standard, event.amount);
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
