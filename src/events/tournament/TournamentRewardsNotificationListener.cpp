#include "events/tournament/TournamentRewardsNotificationListener.h"

#include "app/GameLogger.h"
#include "app/GlobalContext.h"
#include "events/base/MetaGameUI.h"
#include "events/tournament/TournamentRewardDialog.h"
#include "model/MetaGame.h"
#include "model/News.h"
#include "model/PlayerService.h"
#include "net/Enact.h"
#include "schema/config.h"
#include "schema/event_games.h"
#include "schema/friends.h"
#include "schema/model_types.h"
#include "schema/request_types.h"
#include "schema/tournaments.h"
#include "schema/tribes.h"
#include "ui/DialogQueue.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/MainMenu.h"

namespace {

constexpr const char* kOrdinaryDialog = "UI/MetaGame/TournamentRewardsDialog";

struct Screen {
    std::string path = kOrdinaryDialog;
    int32_t minPositionForRewards = 0;
};

// Events are taken out of the configuration soon after their end. What somebody has won there is still theirs.
Screen ScreenFor(const GameConfig& config, std::string_view eventId) {
    const TribeTournamentConfig& ofTribes = *config.root->tribeConfig->tribeTournamentConfig;
    if (!eventId.empty() && ofTribes.tournamentId == eventId) {
        Screen screen;
        for (const TournamentRewards& row : ofTribes.tournamentRewards) {
            screen.minPositionForRewards = std::max(screen.minPositionForRewards, row.minPosition);
        }
        return screen;
    }
    const MetaGameTemplate* event = config.GetMetaGameById(eventId);
    const auto behaviour = event ? MetaGame::Of(*event) : nullptr;
    const ITournamentMetaGame* tournament = behaviour ? behaviour->AsTournament() : nullptr;
    if (!tournament) return {};
    return {MetaGameUI::Of(*event)->GetRewardPopupPath(), tournament->GetMinPositionForRewards()};
}

Routine ShowResult(Ref<GlobalContext> context, TournamentRewardDialog::Result result, int64_t endTime) {
    while (!context->player || !context->rootUI || !context->rootUI->GetMainDialog()) co_await Wait{.2};
    // A result without rewards that came while the player was away is only in the news, so that there is no screen to
    // close.
    if (result.rewards.empty() && endTime < context->playerService->GetPlayerLoginTime()) {
        TournamentRewardDialog::Credit(*context, result);
        context->rootUI->GetMainDialog()->mainMenu().RefreshNotifications();
        co_return;
    }
    const Screen screen = ScreenFor(context->Config(), result.metaGameId);
    result.minPositionForRewards = screen.minPositionForRewards;
    const auto open = [context, result, path = screen.path](const Action& whenClosed) {
        GameLogger::Log("Attempted to load TournamentRewardDialog for '" + result.metaGameId + "' [" + path + "].");
        context->rootUI->OpenFrom<TournamentRewardDialog>(path, result, whenClosed);
    };
    context->dialogQueue->AddPopupToQueue({context.get(), open});
}

}  // namespace

void TournamentRewardsNotificationListener::OnNotificationReceived(const ReceivedNotification& notification) {
    const TournamentRewardsNotificationTO& told = *notification.tournamentRewardsNotificationTO;
    TournamentRewardDialog::Result result{.metaGameId = told.metaGameId.str(),
                                          .notificationId = notification.notificationId.str(),
                                          .position = told.position};
    for (const CurrencyAmount& reward : told.rewards) result.rewards.Add(reward.Clone());
    if (globalContext.player) {  // the board that this run had is over
        TournamentInfo* info = globalContext.player->social->tournamentInfo.Find(told.metaGameId);
        const MetaGameTemplate* event = globalContext.Config().GetMetaGameById(told.metaGameId);
        if (info && event && &event->GetClass() == &BingoTournamentMetaGameTemplate::Info) info->leaderboard = "";
        const Shared<EventInfo> news = NewsOf(notification, PlayersRecord(globalContext));
        if (news) AddNews(*globalContext.player, news);
    }
    globalContext.notificationRepository->StartRoutine(  // another player's next login tells it again
        ShowResult(&globalContext, std::move(result), told.metaGameInitialEndTime));
}
