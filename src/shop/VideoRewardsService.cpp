#include "shop/VideoRewardsService.h"

#include "analytics/AnalyticsHelper.h"
#include "app/DateUtils.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "codec/Codec.h"
#include "model/AuditedCurrencies.h"
#include "model/PlayerService.h"
#include "net/AuditChange.h"
#include "net/BackEndServiceCommand.h"
#include "net/GameRpcService.h"
#include "schema/config.h"
#include "schema/land_progress.h"
#include "schema/player_audits.h"
#include "schema/progress.h"
#include "schema/shop_requests.h"
#include "shop/AdService.h"

using protobuf::Make;

namespace {

constexpr int64_t kMsInSecond = 1000;

// A reward may only fill a balance up.
int64_t Payment(const CurrencyAdReward& reward, int64_t amount, int64_t balance) {
    if (reward.maxCurrencyAmount <= 0) return amount;
    return std::min(amount, std::max(reward.maxCurrencyAmount - balance, int64_t{0}));
}

}  // namespace

VideoRewardsService::VideoRewardsService(GlobalContext& context) : globalContext(context) {
    context.StartRoutine(AdPoolReset_Routine());
}

const CurrencyAdRewardMatrix* VideoRewardsService::GetAdRewardMatrix(const PlayerTO& player,
                                                                     std::string_view currencyAdRewardId) const {
    const GameConfig& config = globalContext.Config();
    const CurrencyAdReward* reward = config.GetCurrencyAdRewardById(currencyAdRewardId);
    if (!reward || !reward->rewardDynamicByLandOrder) return config.currencyAdRewardMatrix.Find(currencyAdRewardId);
    for (int32_t land = player.coreInfo->landProgress->landNumber; land >= 1; --land) {
        const std::string key = std::to_string(land) + "-" + std::string(currencyAdRewardId);
        if (const auto* row = config.currencyAdRewardMatrix.Find(key)) return row;
    }
    return nullptr;
}

void VideoRewardsService::OnVideoRewardClicked(const std::string& videoRewardId, Callback<bool> onComplete) {
    auto& claims = globalContext.player->gameData->adRewardsInfo;
    if (!claims.Contains(videoRewardId)) {
        Shared<CurrencyAdRewardInfo> first = Make<CurrencyAdRewardInfo>();
        first->id = videoRewardId;
        claims.Put(videoRewardId, first);
    }
    constexpr const char* kPlace = "PrizePool";
    globalContext.analyticsHelper->LogAdIconClick(videoRewardId, kPlace);
    const auto watched = [this, videoRewardId, onComplete](bool isRewardDue) {
        const AnalyticsHelper& analytics = *globalContext.analyticsHelper;
        analytics.LogWatchedRewardVideo(videoRewardId, isRewardDue);
        if (isRewardDue) {
            analytics.LogAdViewSuccess(videoRewardId);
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
    PlayerGameDataTO& gameData = *player.gameData;
    const CurrencyAdReward* reward = globalContext.Config().GetCurrencyAdRewardById(videoRewardId);
    const CurrencyAdRewardMatrix* row = GetAdRewardMatrix(player, videoRewardId);
    CurrencyAdRewardInfo* claims = gameData.adRewardsInfo.Find(videoRewardId);
    if (!reward || !row || !claims) return;
    ++claims->amount;
    claims->lastClaimed = globalContext.serverTime->NowMs();

    const AuditedCurrencies currencies(core.currencies);
    const PlayerCurrencyService& balances = *globalContext.playerCurrencyService;
    const std::string currencyId = protobuf::NameOf(reward->currencyType);
    const int64_t amount =
        Payment(*reward, row->rewardAmount, balances.GetTotalAvailableCurrencyAmount(core, currencyId));
    const auto change = std::make_shared<ClaimCurrencyRewardAdAuditChange>();
    change->audit.currencyAdRewardId = videoRewardId;
    if (reward->currencyType == CurrencyType::AdChestReward) {
        for (const protobuf::Str& chestId : reward->chestIds) PlayerService::AddChests(gameData, chestId, amount);
        currencies.Tell(change->audit);
        // The server is told of the openings as if they were a balance; the player has none of it.
        const int64_t openings = amount * static_cast<int64_t>(reward->chestIds.size());
        for (CurrencyAmount& told : change->audit.currenciesAfter) {
            if (told.currencyTemplateId == currencyId) told.amount += openings;
        }
    } else {
        balances.TopUpCurrency(core, currencyId, amount);
        currencies.Tell(change->audit);
        CurrencyList gained;
        gained.Add(Make<CurrencyAmount>(currencyId, amount));
        globalContext.analyticsHelper->LogGainCurrency("WatchAd", gained);
    }
    globalContext.gameRpcService->QueueAuditChange(change);
}

bool VideoRewardsService::IsAdRewardAvailable(std::string_view adsWatchingProductId) const {
    const PlayerTO& player = *globalContext.player;
    const GameConfig& config = globalContext.Config();
    const AdsWatchingProduct* product = config.GetAdsWAtchingProductById(adsWatchingProductId);
    if (!product || player.coreInfo->landProgress->landNumber < product->firstAvailableLandNumber) return false;
    const CurrencyAdRewardInfo* claims = player.gameData->adRewardsInfo.Find(product->currencyAdRewardId);
    if (!claims) return true;
    const CurrencyAdReward* reward = config.GetCurrencyAdRewardById(product->currencyAdRewardId);
    return reward &&
           claims->lastClaimed + reward->minSecondsBetweenClaims * kMsInSecond < globalContext.serverTime->NowMs() &&
           claims->amount < reward->maxCurrencyAmount;
}

// ---- The pool

// The row of the highest land that is not above the player's, or else the first.
const std::vector<protobuf::Str>& RewardHelper::GetAdPoolIds(const GameConfig& config,
                                                             const PlayerGameDataTO& gameData) {
    const auto& rows =
        gameData.adsInfo->hasIAPToday ? config.root->iapPlayerAdPoolIdsMatrix : config.root->adPoolIdsMatrix;
    const AdPoolIdsMatrix *best = nullptr, *first = nullptr;
    for (const AdPoolIdsMatrix& row : rows) {
        if (!first) first = &row;
        if (row.landOrder <= gameData.adsInfo->landNumberToday && (!best || row.landOrder > best->landOrder)) {
            best = &row;
        }
    }
    static const std::vector<protobuf::Str> none;
    return best ? best->adPoolIds : first ? first->adPoolIds : none;
}

void VideoRewardsService::UpdateAdPool(PlayerTO& player, int64_t newStandardCurrencyEarnedToday) const {
    const RootConfig& root = *globalContext.Config().root;
    PlayerAdvertPoolInfoTO& pool = player.gameData->adsInfo.Ensure();
    player.gameData->dailyData.Ensure().standardCurrencyEarnedToday = newStandardCurrencyEarnedToday;
    const auto& ids = RewardHelper::GetAdPoolIds(globalContext.Config(), *player.gameData);
    if (ids.empty()) return;
    const int32_t count = static_cast<int32_t>(ids.size());
    int32_t next = std::max(pool.currentAdPoolIndex, 0) % count;  // the list may have become shorter
    while (static_cast<int32_t>(pool.adsInPool.size()) < root.maxAdsInPool) {
        const protobuf::Str& id = ids[static_cast<size_t>(next)];
        const CurrencyAdRewardMatrix* row = GetAdRewardMatrix(player, id);
        const int64_t points = newStandardCurrencyEarnedToday - pool.standardCurrencySpentOnAdsToday;
        if (!row || points < row->requiredAmount) break;
        pool.adsInPool.push_back(id);
        pool.standardCurrencySpentOnAdsToday += row->requiredAmount;
        next = (next + 1) % count;
    }
    pool.currentAdPoolIndex = next;
}

int64_t VideoRewardsService::GetAdPoolEndTimeMS() const {
    const PlayerTO& player = *globalContext.player;
    return player.gameData->dailyData->lastResetTime + DateUtils::DaysToMillis(1);
}
int64_t VideoRewardsService::GetTimeUntilAdPoolEndMS(const ServerTime& serverTime) const {
    return GetAdPoolEndTimeMS() - serverTime.NowMs();
}
void VideoRewardsService::ResetAdPoolAndDailyDataIfRequired(PlayerTO& player, const ServerTime& serverTime) const {
    PlayerDailyDataTO& day = player.gameData->dailyData.Ensure();
    if (serverTime.NowMs() < day.lastResetTime + DateUtils::DaysToMillis(1)) return;
    day.lastResetTime += DateUtils::DaysToMillis(1);
    day.standardCurrencyEarnedToday = 0;
    PlayerAdvertPoolInfoTO& pool = player.gameData->adsInfo.Ensure();
    pool.adsInPool.clear();
    pool.currentAdPoolIndex = 0;
    pool.standardCurrencySpentOnAdsToday = 0;
}

// Looks every now and then: another login brings another record, and the clock may be corrected.
Routine VideoRewardsService::AdPoolReset_Routine() {
    constexpr double kLongestSeconds = 60;
    while (true) {
        double seconds = 1;
        if (globalContext.player) {
            const ServerTime& serverTime = *globalContext.serverTime;
            while (GetTimeUntilAdPoolEndMS(serverTime) <= 0)
                ResetAdPoolAndDailyDataIfRequired(*globalContext.player, serverTime);
            seconds = std::min(static_cast<double>(GetTimeUntilAdPoolEndMS(serverTime)) / kMsInSecond, kLongestSeconds);
        }
        co_await Wait{seconds};
    }
}

void VideoRewardsService::RefreshAdPoolSuccessesCache(Action onResponded) {
    const auto running = refresh.lock();
    if (running && !running->IsOver()) return;
    const auto command = std::make_shared<GetGainAdsCurrencySuccessesCacheCommand>();
    refresh = command;
    command->request.mergeGainAdsCurrencySuccessesBefore =
        globalContext.player->gameData->mergeGainAdsCurrencySuccesses;
    command->onResponse = {&globalContext, [this, onResponded](const auto& response) {
                               auto& known = globalContext.player->gameData->mergeGainAdsCurrencySuccesses;
                               if (response->status == GetCacheRespCode::NoError) {
                                   const auto& more = response->refilledMergeGainAdsCurrencySuccesses;
                                   known.insert(known.end(), more.begin(), more.end());
                               } else {
                                   known = response->mergeGainAdsCurrencySuccesses;
                               }
                               onResponded();
                           }};
    globalContext.gameRpcService->ExecuteCmd(command);
}
