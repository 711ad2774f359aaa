// What the server says to free energy, free spins and the first gift of energy.
#include "model/Days.h"
#include "offline/Answers.h"
#include "schema/currency_types.h"
#include "schema/login_requests.h"
#include "schema/shop_requests.h"

// The client takes it when it is due, and the server hears of that later, after a lost connection by minutes. Its
// periods begin with those of the client all the same: the next one would not be due here, and the player lose it.
static void CountAlong(OfflineGame& game) {
    constexpr int64_t kClocksDifferMs = 10'000, kLongestWayMs = 180'000;
    RecordNow record = game.Record();
    record.nowMs += kClocksDifferMs;
    PlayerGameDataTO& gameData = *game.player.gameData;
    for (const auto& [kind, taken] : {std::pair(CurrencyType::Energy, &gameData.lastClaimedFreeEnergies),
                                      std::pair(CurrencyType::Spins, &gameData.lastClaimedFreeSlotSpins)}) {
        if (!IsFreeDue(kind, record)) continue;
        TakeFreeOfAbsence(kind, record);
        if (*taken > game.nowMs || *taken < game.nowMs - kLongestWayMs) *taken = game.nowMs;
    }
}

// The client counts by itself. A server with a record of its own counts along when it hears that something is due.
static Shared<RespFreeEnergiesSync> AnswerFreeEnergiesSync(const ReqFreeEnergiesSync&, OfflineGame& game) {
    if (!game.isClientsRecord) CountAlong(game);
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
