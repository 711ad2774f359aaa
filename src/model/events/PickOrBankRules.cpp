#include "model/events/PickOrBankRules.h"

META_GAME(PickOrBankRules)

int32_t PickOrBankRules::CurrentRound(const MetaGameProgress& progress) {
    return RoundGame::IsPlaying(progress) ? static_cast<int32_t>(progress.roundsProgress.size()) : 0;
}
bool PickOrBankRules::IsLost(const MetaGameProgress& progress) {
    return !RoundGame::IsPlaying(progress) && !progress.roundsProgress.empty();
}
int32_t PickOrBankRules::RoundsToGolden(const MetaGameProgress& progress) const {
    const int32_t factor = std::max(event.goldenRoundsFactor, 1);
    return factor - 1 - CurrentRound(progress) % factor;
}

CurrencyList PickOrBankRules::RewardOf(const PickWeight& pick, bool withSpecialToken, const GameConfig& config,
                                       int32_t landNumber) const {
    CurrencyList rewards;
    if (pick.isLosingPick) return rewards;
    const int32_t times = withSpecialToken ? std::max(event.specialTokenMultiplier, 1) : 1;
    for (const CurrencyAmount& amount : config.GetRewardKeyCurrencyAmounts(pick.rewardKeys, landNumber)) {
        rewards.Add(protobuf::Make<CurrencyAmount>(amount.currencyTemplateId, amount.amount * times));
    }
    return rewards;
}
// A round is the pick's id, from 1 on; with a special token it counts on behind the last id.
static const PickWeight* PickOf(int32_t round, const PickOrBankMetaGameTemplate& event) {
    const int32_t picks = std::max(static_cast<int32_t>(event.pickWeights.size()), 1);
    return event.pickWeights.Find((round - 1) % picks + 1);
}
int32_t PickOrBankRules::RoundsWon(const MetaGameProgress& progress) const {
    return static_cast<int32_t>(std::ranges::count_if(progress.roundsProgress, [this](int32_t round) {
        const PickWeight* pick = PickOf(round, event);
        return pick && !pick->isLosingPick;
    }));
}
CurrencyList PickOrBankRules::GetAccumulatedRewards(const MetaGameProgress& progress, const GameConfig& config,
                                                    int32_t landNumber) const {
    CurrencyList rewards;
    const int32_t picks = static_cast<int32_t>(event.pickWeights.size());
    for (const int32_t round : progress.roundsProgress) {
        const PickWeight* pick = PickOf(round, event);
        if (!pick) continue;
        rewards =
            PlayerCurrencyService::CombineCurrencyLists(rewards, RewardOf(*pick, round > picks, config, landNumber));
    }
    return rewards;
}

EventPrizes PickOrBankRules::TakeWhatIsLeft(MetaGameProgress& progress, const PlayerCoreTO& core,
                                            const GameConfig& config) const {
    if (!RoundGame::IsPlaying(progress) && !IsLost(progress)) return {};
    EventPrizes left{
        progress.roundsProgress.empty()
            ? Ticket()
            : GetAccumulatedRewards(progress, config, MetaGameService::GetRewardLandNumber(event.id, core))};
    RoundGame::End(progress);
    return left;
}
