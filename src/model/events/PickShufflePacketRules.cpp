#include "model/events/PickShufflePacketRules.h"

#include "model/PlayerCurrencyService.h"
#include "model/events/PacketProgress.h"
#include "schema/land_progress.h"

META_GAME(PickShufflePacketRules)

const PickWeight* PickShufflePacketRules::PrizeOf(const MetaGameProgress& progress, size_t round) const {
    const protobuf::List<int32_t>& draws = PacketProgress::Draws(progress);
    const PickWeight* outcome = round < draws.size() ? event.pickWeights.Find(draws[round]) : nullptr;
    return outcome && !outcome->isLosingPick ? outcome : nullptr;
}
CurrencyList PickShufflePacketRules::Winnings(const MetaGameProgress& progress, const PlayerCoreTO& core,
                                              const GameConfig& config) const {
    CurrencyList all;
    for (size_t round = 0; round < progress.roundsProgress.size(); ++round) {
        const PickWeight* prize = PrizeOf(progress, round);
        if (!prize) continue;
        all = PlayerCurrencyService::CombineCurrencyLists(
            all, config.GetRewardKeyCurrencyAmounts(prize->rewardKeys, core.landProgress->landNumber));
    }
    return all;
}

EventPrizes PickShufflePacketRules::TakeWhatIsLeft(MetaGameProgress& progress, const PlayerCoreTO& core,
                                                   const GameConfig& config) const {
    if (!PacketProgress::IsRunning(progress)) return {};
    EventPrizes left{progress.roundsProgress.empty() ? ListOf(event.associatedCurrency, 1)
                                                     : Winnings(progress, core, config)};
    RoundGame::End(progress);
    return left;
}
