// What the server says to free energy, free spins and the first gift of energy.
#include "model/Days.h"
#include "offline/Answers.h"
#include "schema/currency_types.h"
#include "schema/login_requests.h"
#include "schema/shop_requests.h"

static Shared<RespFreeEnergiesSync> AnswerFreeEnergiesSync(const ReqFreeEnergiesSync&, OfflineGame& game) {
    game.FollowClient([&] {
        for (const CurrencyType kind : {CurrencyType::Energy, CurrencyType::Spins}) TakeFreeIfDue(kind, game.Record());
    });
    Shared<RespFreeEnergiesSync> response = protobuf::Make<RespFreeEnergiesSync>();
    const PlayerTO& player = game.player;
    response->updatedEnergyCurrency = player.coreInfo->currencies.Get("Energy");
    response->updatedSpinCurrency = player.coreInfo->currencies.Get("Spins");
    response->lastClaimedFreeEnergies = player.gameData->lastClaimedFreeEnergies;
    response->lastClaimedSpinEnergies = player.gameData->lastClaimedFreeSlotSpins;
    return response;
}
OFFLINE_ANSWER(FreeEnergiesSync, AnswerFreeEnergiesSync)

static Shared<RespClaimFirstTimeEmptyEnergyReward> AnswerFirstTimeEmptyEnergy(const ReqClaimFirstTimeEmptyEnergyReward&,
                                                                              OfflineGame& game) {
    Shared<RespClaimFirstTimeEmptyEnergyReward> response = protobuf::Make<RespClaimFirstTimeEmptyEnergyReward>();
    PlayerAdditionalStatsTO& stats = game.player.stats.Ensure();
    response->success = !stats.firstTimeEmptyEnergyRewardClaimed && !stats.fbClaimed;
    if (!response->success) return response;
    stats.firstTimeEmptyEnergyRewardClaimed = true;
    response->rewards = game.config.root->firstTimeEmptyEnergyReward;
    game.Owe(response->rewards);
    return response;
}
OFFLINE_ANSWER(ClaimFirstTimeEmptyEnergyReward, AnswerFirstTimeEmptyEnergy)
