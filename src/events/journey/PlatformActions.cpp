#include "events/journey/PlatformActions.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "engine/core/Contains.h"
#include "events/base/EventRun.h"
#include "model/MetaGameService.h"
#include "net/AskServer.h"
#include "schema/config.h"
#include "schema/event_games.h"
#include "schema/event_requests.h"
#include "schema/land_progress.h"
#include "schema/progress.h"
#include "schema/request_types.h"

using PlatformActions::Refusal;
using PlatformActions::Turn;

int32_t PlatformActions::Position(GlobalContext& context, const Game& event) {
    return ProgressOf(context, event).lastClaimedLevel;
}
bool PlatformActions::CanStartGame(const GlobalContext& context, const Game& event) {
    return MetaGameService::IsInProgress(*context.player, context.Config(), event, context.serverTime->NowMs()) &&
           context.LandNumber() >= event.requiredLand;
}
CurrencyList PlatformActions::RewardsOf(const GlobalContext& context, const Game& event, const MetaGameReward& reward) {
    return PlatformGame::RewardsOf(context.Config(), *context.player->coreInfo, event, reward);
}
int64_t PlatformActions::Spins(const GlobalContext& context, const Game& event) {
    return AmountOf(context.player->coreInfo->currencies, event.associatedCurrency);
}

bool Turn::IsPaidAt(int32_t platform) const {
    return Contains(rewardPlatforms, platform);
}

static Turn Credit(GlobalContext& context, const PlatformActions::Game& event,
                   const RespPlayPlatformMetaGame& response) {
    PlayerCoreTO& core = *context.player->coreInfo;
    const int32_t from = PlatformActions::Position(context, event);
    const CurrencyList won = PlatformGame::Winnings(context.Config(), core, event, from, response);
    core.metaGameProgress.Put(event.id, response.metaGameProgress->Clone());
    context.playerCurrencyService->TopUpCurrency(core, won);

    Turn turn{.from = from, .to = response.metaGameProgress->lastClaimedLevel};
    if (response.pick) turn.amount = response.pick->amount;
    turn.rewardPlatforms.assign(response.rewardPlatforms.begin(), response.rewardPlatforms.end());
    const auto holdBack = [&](int32_t platform, const MetaGameReward& reward) {
        const CurrencyList prizes = PlatformActions::RewardsOf(context, event, reward);
        const HeldBack held(*context.playerCurrencyService, prizes);
        turn.heldBack[platform] = held;
        turn.unseen[platform] = ShowUnlessSeen(context, {.currencies = prizes, .heldBack = held});
    };
    const auto report = [&](int32_t number, const MetaGameReward& reward) {
        context.analyticsHelper->LogClaimMetaGameReward(event.id, number, 0,
                                                        PlatformActions::RewardsOf(context, event, reward));
    };
    for (const int32_t platform : turn.rewardPlatforms) {
        const MetaGameReward* reward = event.passPlatformRewards.Find(platform);
        if (reward) holdBack(platform, *reward);
        if (reward && reward->rewardkeys.size() > 1) report(platform, *reward);
    }
    if (turn.to < 0 && event.finalBossReward) {
        holdBack(Turn::kBoss, *event.finalBossReward);
        report(event.totalPlatformAmount + event.finalBossHealth, *event.finalBossReward);
    }
    return turn;
}

bool PlatformActions::IsSpinning(GlobalContext& context, const Game& event, Action whenOver) {
    return IsAwaited(context, event.id, {GameRequestType::PlayPlatformMetaGame}, std::move(whenOver));
}
bool PlatformActions::Spin(GlobalContext& context, const Game& event, Callback<const Turn&> whenAnswered,
                           Callback<Refusal> whenRefused) {
    if (Position(context, event) < 0) return false;
    const auto command = std::make_shared<PlayPlatformMetaGameCommand>();
    command->request.metaGameId = event.id;
    if (!PayFor(context, *command, event.associatedCurrency, 1)) return false;
    const Shared<Game> game = event.Clone();  // the configuration may be another one when the answer comes
    const auto apply = [&context, game, whenAnswered, whenRefused](const RespPlayPlatformMetaGame& response) {
        if (response.status == PlayPlatformMetaGameStatus::NoError && response.metaGameProgress)
            return whenAnswered(Credit(context, *game, response));
        if (response.status != PlayPlatformMetaGameStatus::NotEnoughCurrency) return whenRefused(Refusal::EventIsOver);
        CurrencyAmount* owned = context.player->coreInfo->currencies.Find(game->associatedCurrency);
        if (owned) owned->amount = 0;  // the server knows of none at all
        whenRefused(Refusal::NoSpins);
    };
    AskServer(context, command, {&context, apply}, {&context, [whenRefused] { whenRefused(Refusal::NoAnswer); }});
    return true;
}
