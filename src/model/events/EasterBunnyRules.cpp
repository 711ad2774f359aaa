#include "model/events/EasterBunnyRules.h"

#include "schema/land_progress.h"

META_GAME(EasterBunnyRules)

EventPrizes EasterBunnyRules::PrizeOf(int round, const MetaGameProgress& progress, const PlayerCoreTO& core,
                                      const GameConfig& config) const {
    const auto& drawn = NoteOf(progress, EventNote::InitialData).numbers;
    if (round < 0 || round >= static_cast<int>(std::min(drawn.size(), event.rewards.size()))) return {};
    const auto& prizes = *std::next(event.rewards.begin(), round);
    const PickWeight* prize = prizes.pickWeights.Find(drawn[round]);
    if (!prize) return {};
    return {config.GetRewardKeyCurrencyAmounts(prize->rewardKeys, core.landProgress->landNumber), prize->chestIds};
}
EventPrizes EasterBunnyRules::Winnings(const MetaGameProgress& progress, const PlayerCoreTO& core,
                                       const GameConfig& config) const {
    EventPrizes all;
    for (int round = 0; round < static_cast<int>(progress.roundsProgress.size()); ++round) {
        all.Add(PrizeOf(round, progress, core, config));
    }
    return all;
}
EventPrizes EasterBunnyRules::TakeWhatIsLeft(MetaGameProgress& progress, const PlayerCoreTO& core,
                                             const GameConfig& config) const {
    if (!RoundGame::IsPlaying(progress)) return {};
    const EventPrizes left = progress.lastClaimedLevel == 0 ? EventPrizes{Ticket()} : Winnings(progress, core, config);
    RoundGame::End(progress);
    return left;
}
