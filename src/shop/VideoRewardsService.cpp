#include "shop/VideoRewardsService.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "engine/core/Milliseconds.h"
#include "engine/device/Log.h"
#include "game/board/items/MergeItemService.h"
#include "model/AdPool.h"
#include "model/CurrencyHelper.h"
#include "model/Days.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "model/VideoClaims.h"
#include "net/AskServer.h"
#include "net/AuditChange.h"
#include "net/AuditedCurrencies.h"
#include "net/Enact.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"
#include "schema/player_audits.h"
#include "schema/progress.h"
#include "schema/request_types.h"
#include "schema/shop_requests.h"
#include "shop/AdService.h"

namespace {

// Some rewards only fill a balance up to a maximum.
int64_t Payment(const CurrencyAdReward& reward, int64_t amount, int64_t balance) {
    if (reward.maxCurrencyAmount <= 0) return amount;
    return std::min(amount, std::max(reward.maxCurrencyAmount - balance, int64_t{0}));
}

}  // namespace

VideoRewardsService::VideoRewardsService(GlobalContext& context) : globalContext(context) {
    context.StartRoutine(AdPoolReset_Routine());
    context.mergeItemService->onMergeFinished.Add({&context, [this] { OnMerged(); }});
}

const CurrencyAdRewardMatrix* VideoRewardsService::GetAdRewardMatrix(const PlayerTO& player,
                                                                     std::string_view currencyAdRewardId) const {
    return AdPool::RewardOf(player, globalContext.Config(), currencyAdRewardId);
}

void VideoRewardsService::OnVideoRewardClicked(const std::string& videoRewardId, Callback<bool> onComplete) {
    const auto track = [this, videoRewardId] {
        globalContext.player->gameData->adRewardsInfo.Ensure(videoRewardId, &CurrencyAdRewardInfo::id);
    };
    track();
    constexpr const char* kPlace = "PrizePool";
    globalContext.analyticsHelper->LogAdIconClick(videoRewardId, kPlace);
    const auto watched = [this, videoRewardId, onComplete, track](bool isRewardDue) {
        const AnalyticsHelper& analytics = *globalContext.analyticsHelper;
        analytics.LogWatchedRewardVideo(videoRewardId, isRewardDue);
        Log::Write(Log::Info, std::string("WatchAdProduct Video Ended. Success: ") + (isRewardDue ? "true" : "false"));
        if (isRewardDue) {
            analytics.LogAdViewSuccess(videoRewardId);
            track();  // again: a login may have brought another record
            OnRewarded(videoRewardId);
            analytics.LogAdReward(videoRewardId, kPlace);
        }
        onComplete(isRewardDue);
    };
    globalContext.adService->ShowVideoAd({&globalContext, watched});
}

void VideoRewardsService::OnRewarded(std::string_view videoRewardId) {
    PlayerTO& player = *globalContext.player;
    PlayerCoreTO& core = *player.coreInfo;
    const CurrencyAdReward* reward = globalContext.Config().GetCurrencyAdRewardById(videoRewardId);
    const CurrencyAdRewardMatrix* row = GetAdRewardMatrix(player, videoRewardId);
    if (!reward || !row || !player.gameData->adRewardsInfo.Contains(videoRewardId)) return;
    globalContext.mergeItemService->SendMoveOrGenerateMergeItemsAudit();  // the server must know what has earned it

    const AuditedCurrencies currencies(core.currencies);
    const PlayerCurrencyService& balances = *globalContext.playerCurrencyService;
    const std::string currencyId = CurrencyHelper::CurrencyTemplateId(reward->currencyType);
    const int64_t amount =
        Payment(*reward, row->rewardAmount, balances.GetTotalAvailableCurrencyAmount(core, currencyId));
    const auto change = std::make_shared<ClaimCurrencyRewardAdAuditChange>();
    change->audit.currencyAdRewardId = videoRewardId;
    if (reward->currencyType == CurrencyType::AdChestReward) {
        currencies.Tell(change->audit);
        // Openings of chests are told as if they were a balance; the player has none of it.
        const int64_t openings = amount * static_cast<int64_t>(reward->chestIds.size());
        for (CurrencyAmount& told : change->audit.currenciesAfter) {
            if (told.currencyTemplateId == currencyId) told.amount += openings;
        }
    } else {
        balances.TopUpCurrency(core, currencyId, amount);
        currencies.Tell(change->audit);
        globalContext.analyticsHelper->LogGainCurrency("WatchAd", ListOf(currencyId, amount));
    }
    Enact(globalContext, change);
    onAdPoolChanged();
}

bool VideoRewardsService::IsAdRewardAvailable(std::string_view adsWatchingProductId) const {
    const PlayerTO& player = *globalContext.player;
    const GameConfig& config = globalContext.Config();
    const AdsWatchingProduct* product = config.GetAdsWAtchingProductById(adsWatchingProductId);
    if (!product || player.coreInfo->landProgress->landNumber < product->firstAvailableLandNumber) return false;
    const CurrencyAdRewardInfo* claims = player.gameData->adRewardsInfo.Find(product->currencyAdRewardId);
    const CurrencyAdReward* reward = config.GetCurrencyAdRewardById(product->currencyAdRewardId);
    return !claims || (reward && VideoClaims::IsOver(*reward, *claims, globalContext.serverTime->NowMs()));
}

// ---- The pool

void VideoRewardsService::UpdateAdPool(PlayerTO& player, int64_t newStandardCurrencyEarnedToday) const {
    AdPool::SetPoints(player, globalContext.Config(), newStandardCurrencyEarnedToday);
}

void VideoRewardsService::OnMerged() {
    constexpr size_t kFewOutcomes = 10;  // with fewer left the server is asked for more
    PlayerTO& player = *globalContext.player;
    const GameConfig& config = globalContext.Config();
    if (!PlayerHelper::IsAdPoolUnlocked(*player.coreInfo, config) || !PlayerService::ShouldShowAdPool(player, config)) {
        return;
    }
    auto& outcomes = player.gameData->mergeGainAdsCurrencySuccesses;
    if (!outcomes.empty()) {
        const bool earnsPoints = outcomes.front();
        outcomes.erase(outcomes.begin());
        const int64_t earned = std::as_const(*player.gameData).dailyData->standardCurrencyEarnedToday;
        if (earnsPoints) UpdateAdPool(player, earned + config.root->adsPoolConfig->gainAdsCurrencyAmountOnMerge);
    }
    if (outcomes.size() >= kFewOutcomes) return;
    globalContext.mergeItemService->SendMoveOrGenerateMergeItemsAudit();  // the server takes outcomes by the merges
    RefreshAdPoolSuccessesCache({});
}

int64_t VideoRewardsService::GetAdPoolEndTimeMS() const {
    const PlayerTO& player = *globalContext.player;
    return player.gameData->dailyData->lastResetTime + DayMS;
}
int64_t VideoRewardsService::GetTimeUntilAdPoolEndMS(const ServerTime& serverTime) const {
    return GetAdPoolEndTimeMS() - serverTime.NowMs();
}
void VideoRewardsService::ResetAdPoolAndDailyDataIfRequired(PlayerTO& player, const ServerTime& serverTime) {
    BeginDayWhenDue({player, globalContext.Config(), serverTime.NowMs()});
    const int64_t day = player.gameData->dailyData->lastResetTime;
    if (std::exchange(toldDay, day) != day) onAdPoolChanged();  // something else may have begun the new day
}

// Looks each second: another login brings another record, the clock may be corrected, and a locked phone sleeps over
// the day's end.
Routine VideoRewardsService::AdPoolReset_Routine() {
    constexpr double kLongestSeconds = 1;
    while (true) {
        double seconds = 1;
        if (globalContext.player) {
            const ServerTime& serverTime = *globalContext.serverTime;
            ResetAdPoolAndDailyDataIfRequired(*globalContext.player, serverTime);
            seconds = std::min(static_cast<double>(GetTimeUntilAdPoolEndMS(serverTime)) / SecondMS, kLongestSeconds);
        }
        co_await Wait{seconds};
    }
}

void VideoRewardsService::RefreshAdPoolSuccessesCache(Action onResponded) {
    if (FindAsked(globalContext, GameRequestType::GetGainAdsCurrencySuccessesCache)) return;
    const auto command = std::make_shared<GetGainAdsCurrencySuccessesCacheCommand>();
    command->request.mergeGainAdsCurrencySuccessesBefore =
        globalContext.player->gameData->mergeGainAdsCurrencySuccesses;
    const auto keep = [this, onResponded](const RespGetGainAdsCurrencySuccessesCache& response) {
        auto& known = globalContext.player->gameData->mergeGainAdsCurrencySuccesses;
        if (response.status == GetCacheRespCode::NoError) {
            const auto& more = response.refilledMergeGainAdsCurrencySuccesses;
            known.insert(known.end(), more.begin(), more.end());
        } else {
            known = response.mergeGainAdsCurrencySuccesses;
        }
        onResponded();
    };
    AskServer(globalContext, command, {&globalContext, keep}, {});
}
