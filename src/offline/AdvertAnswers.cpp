#include "offline/Logins.h"

#include "engine/device/Random.h"
#include "model/Days.h"
#include "offline/Answers.h"
#include "schema/ads.h"
#include "schema/land_progress.h"
#include "schema/shop_requests.h"

void ChooseTodaysVideos(OfflineGame& game) {
    BeginDayWhenDue(game.Record());
    PlayerTO& player = game.player;
    const PlayerDailyDataTO& day = *std::as_const(player.gameData.Ensure().dailyData);
    if (day.standardCurrencyEarnedToday > 0) return;
    PlayerAdvertPoolInfoTO& pool = player.gameData->adsInfo.Ensure();
    pool.landNumberToday = std::as_const(player).coreInfo->landProgress->landNumber;
    pool.hasIAPToday = player.stats && player.stats->lastPaidTime >= day.lastResetTime;
}

// Which merges earn points is rolled in advance.
static Shared<RespGetGainAdsCurrencySuccessesCache> AnswerMergeOutcomes(
    const ReqGetGainAdsCurrencySuccessesCache& request, OfflineGame& game) {
    const AdsPoolConfig& pool = *game.config.root->adsPoolConfig;
    Shared<RespGetGainAdsCurrencySuccessesCache> response = protobuf::Make<RespGetGainAdsCurrencySuccessesCache>();
    std::vector<uint8_t> rolled(static_cast<size_t>(std::max(pool.numberOfGainAdsCurrencyResultsToStore, 0)));
    for (uint8_t& succeeds : rolled) succeeds = Random::Below(100) < pool.percentageChanceOfGainAdsCurrencyOnMerge;
    response->mergeGainAdsCurrencySuccesses = response->refilledMergeGainAdsCurrencySuccesses = rolled;
    game.player.gameData->mergeGainAdsCurrencySuccesses = request.mergeGainAdsCurrencySuccessesBefore;
    game.Owe([rolled](PlayerTO& record) {
        auto& known = record.gameData->mergeGainAdsCurrencySuccesses;
        known.insert(known.end(), rolled.begin(), rolled.end());
    });
    return response;
}
OFFLINE_ANSWER(GetGainAdsCurrencySuccessesCache, AnswerMergeOutcomes)
