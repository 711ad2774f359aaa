#include "game/lands/NextLandActions.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GameLogger.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "game/board/items/MergeItemService.h"
#include "model/LandHelper.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "net/AskServer.h"
#include "net/AuditChange.h"
#include "net/Enact.h"
#include "schema/config.h"
#include "schema/event_audits.h"
#include "schema/events.h"
#include "schema/land_progress.h"
#include "schema/land_requests.h"
#include "schema/lands.h"
#include "schema/rewards.h"
#include "schema/shop_requests.h"
#include "social/base/FacebookPopups.h"
#include "social/base/FacebookService.h"
#include "ui/RootUI.h"

// Runs even if the server has refused the move.
static void StartWhatBeginsOnLand(GlobalContext& context, const LandTemplate& nextLand, const RespMoveLand& response) {
    PlayerTO& player = *context.player;
    const int64_t nowMs = context.serverTime->NowMs();
    LandHelper::BeginWhatIsDue(player, nextLand, context.Config(), nowMs);
    if (!response.mergeGeneratesItemIds.empty()) {
        player.gameData->mergeGeneratesItemIds = response.mergeGeneratesItemIds;
    }
    const RootConfig& root = *context.Config().root;
    const int32_t firstEventsLand = root.newPlayerConfig->initialMetaGameEventSchedule->requiredLevelToStart;
    if (player.coreInfo->timeStartMetaGames < 1 && nextLand.order == firstEventsLand) {
        const auto change = std::make_shared<StartInitialMetaGamesAuditChange>();
        change->audit.time = nowMs;
        Enact(context, change);
    }
}

static void MoveToLand(GlobalContext& context, int32_t landBefore, const LandTemplate& nextLand,
                       const RespMoveLand& response) {
    LandHelper::Arrive(*context.player, nextLand, response, context.Config(), context.serverTime->NowMs());
    context.analyticsHelper->LogGainCurrency("MoveLand", response.rewards);
    context.analyticsHelper->LogMoveLand(landBefore, nextLand.order);
    context.mergeItemService->CreateMergeItemCrates(response.rewardCrates);
}

bool NextLandActions::GoToNextLandIfComplete(GlobalContext& context, Callback<const RespMoveLand&> onLandChanged,
                                             Action onLandChangedFailed) {
    const GameConfig& config = context.Config();
    const PlayerCoreTO& core = *context.Player().coreInfo;
    const int32_t landNumber = core.landProgress->landNumber;
    if (!PlayerService::IsLandCompleted(landNumber, core, config)) return false;
    const LandTemplate* next = config.GetNextLandTemplate(landNumber);
    if (!next) return false;

    // The server must know which cells are free: a crate may come with the answer.
    context.mergeItemService->SendMoveOrGenerateMergeItemsAudit();
    const auto command = std::make_shared<MoveLandCommand>();
    command->request.landBefore = config.GetLandById(landNumber)->id;
    command->request.landAfter = next->id;
    // A player who has asked again because the first answer was late may be on the next land when the second one comes.
    const Action failed(&context, [&context, landNumber, onLandChangedFailed] {
        if (context.LandNumber() == landNumber) onLandChangedFailed();
    });
    // The configuration may be another one by the time of the answer.
    const auto answered = [&context, landNumber, nextLand = config.lands.Get(next->order), onLandChanged,
                           failed](const RespMoveLand& response) {
        StartWhatBeginsOnLand(context, *nextLand, response);
        if (response.rewards.empty()) return failed();
        MoveToLand(context, landNumber, *nextLand, response);
        onLandChanged(response);
        context.analyticsHelper->CheckUnlockSurvey();
    };
    AskServer(context, command, {&context, answered}, failed);
    if (FacebookService::IsFacebookLinked(core) && !context.player->stats.Ensure().fbClaimed) {
        ClaimFacebookConnectionReward(context);
    }
    return true;
}

void NextLandActions::SkipToLand(GlobalContext& context, const LandTemplate& land, const RespMoveLand& brought) {
    const int32_t before = context.LandNumber();
    for (const LandTemplate* passed : context.Config().GetSortedLandTemplates()) {
        if (passed->order > before && passed->order <= land.order) StartWhatBeginsOnLand(context, *passed, brought);
    }
    MoveToLand(context, before, land, brought);
}

void NextLandActions::ClaimFacebookConnectionReward(GlobalContext& context) {
    GameLogger::Debug("claimFacebookRewardCommand");
    const auto answered = [&context](const RespClaimFacebookReward& response) {
        GameLogger::Debug(std::string("claimFacebookRewardCommand resp.success: ") +
                          (response.success ? "True" : "False") +
                          " reward size: " + std::to_string(response.rewards.size()));
        if (!response.success) return;
        context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, response.rewards);
        context.player->stats.Ensure().fbClaimed = true;
        context.analyticsHelper->LogGainCurrency("FbLogin", response.rewards);
        if (!context.rootUI || response.rewards.empty()) return;
        context.rootUI->OpenAbove<FacebookLoginRewardPopup>(response.rewards, Action());
    };
    AskServer(context, std::make_shared<ClaimFacebookRewardCommand>(), {&context, answered}, {});
}
