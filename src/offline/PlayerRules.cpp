// What the server says to free energy, free spins and the first gift of energy.
#include "config/GameConfigConstants.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "offline/Answers.h"
#include "schema/ads.h"
#include "schema/currency.h"
#include "schema/login_requests.h"
#include "schema/shop_requests.h"

// The client counts by itself. A server with a record of its own counts along when it hears that something is due.
static void CountFree(OfflineGame& game, CurrencyType type, int64_t& lastClaimed, int32_t minutes, int32_t amount,
                      int32_t most) {
    const int64_t elapsed = game.nowMs - lastClaimed;
    if (minutes < 1 || elapsed < minutes * GameConfigConstants::MinuteMS) return;
    PlayerCoreTO& core = *game.player.coreInfo;
    const PlayerCurrencyService balances;
    const int64_t missing = most - balances.GetTotalAvailableCurrencyAmount(core, type);
    balances.TopUpCurrency(core, type, PlayerService::FreeAward(elapsed, minutes, amount, missing));
    lastClaimed = game.nowMs;
}

static Shared<RespFreeEnergiesSync> AnswerFreeEnergiesSync(const ReqFreeEnergiesSync&, OfflineGame& game) {
    if (!game.isClientsRecord) {
        PlayerGameDataTO& gameData = *game.player.gameData;
        const Shared<FreeEnergiesConfig>& energy = game.config.root->freeEnergiesConfig;
        const Shared<FreeSlotSpinConfig>& spins = game.config.root->freeSlotSpinConfig;
        CountFree(game, CurrencyType::Energy, gameData.lastClaimedFreeEnergies,
                  energy->minutesBetweenFreeEnergiesRewarded, energy->freeEnergiesRewardedPerPeriod,
                  energy->maxFreeEnergies);
        CountFree(game, CurrencyType::Spins, gameData.lastClaimedFreeSlotSpins, spins->minutesBetweenFreeSpinsRewarded,
                  spins->freeSpinsRewardedPerPeriod, spins->maxFreeSlotSpins);
    }
    Shared<RespFreeEnergiesSync> response = protobuf::Make<RespFreeEnergiesSync>();
    const PlayerTO& player = game.player;
    response->updatedEnergyCurrency = player.coreInfo->currencies.Get("Energy");
    response->updatedSpinCurrency = player.coreInfo->currencies.Get("Spins");
    response->lastClaimedFreeEnergies = player.gameData->lastClaimedFreeEnergies;
    response->lastClaimedSpinEnergies = player.gameData->lastClaimedFreeSlotSpins;
    return response;
}
OFFLINE_ANSWER(FreeEnergiesSync, AnswerFreeEnergiesSync)

namespace {
struct FirstGift {
    bool given = false;  // the record tells it only once the answer has arrived
};
}  // namespace

static Shared<RespClaimFirstTimeEmptyEnergyReward> AnswerFirstTimeEmptyEnergy(const ReqClaimFirstTimeEmptyEnergyReward&,
                                                                              OfflineGame& game) {
    Shared<RespClaimFirstTimeEmptyEnergyReward> response = protobuf::Make<RespClaimFirstTimeEmptyEnergyReward>();
    const Shared<PlayerAdditionalStatsTO>& stats = game.player.stats;
    bool& given = game.memory.Of<FirstGift>().given;
    response->success = !given && !stats->firstTimeEmptyEnergyRewardClaimed && !stats->fbClaimed;
    if (!response->success) return response;
    given = true;
    response->rewards = game.config.root->firstTimeEmptyEnergyReward;
    game.Owe(response->rewards);
    game.Owe([](PlayerTO& player) { player.stats.Ensure().firstTimeEmptyEnergyRewardClaimed = true; });
    return response;
}
OFFLINE_ANSWER(ClaimFirstTimeEmptyEnergyReward, AnswerFirstTimeEmptyEnergy)
