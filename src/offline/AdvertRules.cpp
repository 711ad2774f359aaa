// Which merges earn points for the advert pool is rolled in advance.
#include "engine/device/Random.h"
#include "offline/Answers.h"
#include "schema/ads.h"
#include "schema/shop_requests.h"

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
