// From a complete land to the next one.
#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "model/Enact.h"
#include "model/GameLogicHandler.h"
#include "model/LandHelper.h"
#include "model/MergeItemService.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "net/AskServer.h"
#include "net/AuditChange.h"
#include "schema/config.h"
#include "schema/event_audits.h"
#include "schema/events.h"
#include "schema/land_progress.h"
#include "schema/land_requests.h"
#include "schema/lands.h"
#include "schema/progress.h"
#include "schema/rewards.h"
#include "schema/shop_requests.h"
#include "social/FacebookPopups.h"
#include "social/FacebookService.h"
#include "ui/RootUI.h"

bool GameLogicHandler::GoToNextLandIfComplete(Callback<const LandTemplate&, const RespMoveLand&> onLandChanged,
                                              Action onLandChangedFailed) {
    const GameConfig& config = globalContext.Config();
    const PlayerCoreTO& core = *std::as_const(*globalContext.player).coreInfo;
    const int32_t landNumber = core.landProgress->landNumber;
    if (!PlayerService::IsLandCompleted(landNumber, core, config)) return false;
    const LandTemplate* next = config.GetNextLandTemplate(landNumber);
    if (!next) return false;

    const auto command = std::make_shared<MoveLandCommand>();
    command->request.landBefore = config.GetLandById(landNumber)->id;
    command->request.landAfter = next->id;
    // The configuration may be another one by the time of the answer.
    const auto answered = [this, landNumber, nextLand = config.lands.Get(next->order), onLandChanged,
                           onLandChangedFailed](const RespMoveLand& response) {
        StartWhatBeginsOnLand(*nextLand, response);
        if (response.rewards.empty()) {
            onLandChangedFailed();
            return;
        }
        MoveToLand(landNumber, *nextLand, response);
        onLandChanged(*nextLand, response);
        globalContext.analyticsHelper->CheckUnlockSurvey();
    };
    AskServer(globalContext, command, {&globalContext, answered}, onLandChangedFailed);
    if (FacebookService::IsFacebookLinked(core) && !globalContext.player->stats.Ensure().fbClaimed) {
        ClaimFacebookConnectionReward();
    }
    return true;
}

// Also when the server has refused the move: it was asked on the way to that land.
void GameLogicHandler::StartWhatBeginsOnLand(const LandTemplate& nextLand, const RespMoveLand& response) {
    PlayerTO& player = *globalContext.player;
    const int64_t nowMs = globalContext.serverTime->NowMs();
    LandHelper::BeginWhatIsDue(player, nextLand, globalContext.Config(), nowMs);
    if (!response.mergeGeneratesItemIds.empty()) {
        player.gameData->mergeGeneratesItemIds = response.mergeGeneratesItemIds;
    }
    const RootConfig& root = *globalContext.Config().root;
    const int32_t firstEventsLand = root.newPlayerConfig->initialMetaGameEventSchedule->requiredLevelToStart;
    if (player.coreInfo->timeStartMetaGames < 1 && nextLand.order == firstEventsLand) {
        const auto change = std::make_shared<StartInitialMetaGamesAuditChange>();
        change->audit.time = nowMs;
        Enact(globalContext, change);
    }
}

void GameLogicHandler::MoveToLand(int32_t landBefore, const LandTemplate& nextLand, const RespMoveLand& response) {
    LandHelper::Arrive(*globalContext.player, nextLand, response, globalContext.Config(),
                       globalContext.serverTime->NowMs());
    globalContext.analyticsHelper->LogGainCurrency("MoveLand", response.rewards);
    globalContext.analyticsHelper->LogMoveLand(landBefore, nextLand.order);
    globalContext.mergeItemService->CreateMergeItemCrates(response.rewardCrates);
}

void GameLogicHandler::ClaimFacebookConnectionReward() {
    const auto answered = [this](const RespClaimFacebookReward& response) {
        if (!response.success) return;
        globalContext.playerCurrencyService->TopUpCurrency(*globalContext.player->coreInfo, response.rewards);
        globalContext.player->stats.Ensure().fbClaimed = true;
        globalContext.analyticsHelper->LogGainCurrency("FbLogin", response.rewards);
        if (globalContext.rootUI) globalContext.rootUI->OpenAbove<FacebookLoginRewardPopup>(response.rewards, Action());
    };
    AskServer(globalContext, std::make_shared<ClaimFacebookRewardCommand>(), {&globalContext, answered}, {});
}
