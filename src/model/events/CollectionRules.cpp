// Events in which a currency is collected, and those that only make others' rewards greater.
#include "model/LandHelper.h"
#include "model/MetaGame.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerHelper.h"
#include "model/events/FightRewards.h"
#include "model/events/ReachedLevels.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/progress.h"

namespace {

template <class T>
class CollectionOf : public MetaGameOf<T> {
public:
    using MetaGameOf<T>::MetaGameOf;
    MetaGame::Levels GetAllRewards() const override {
        if constexpr (requires { event.rewardsForCollectingCurrency; }) return event.rewardsForCollectingCurrency;
        if constexpr (requires { event.rewards; }) return event.rewards;
        return {};
    }
    bool IsComplete(const PlayerTO& player) const override {
        const MetaGame::Levels levels = GetAllRewards();
        const MetaGameProgress* progress = player.coreInfo->metaGameProgress.Find(event.id);
        return progress && !levels.empty() && std::ranges::all_of(levels, [&](const MetaGameReward& level) {
                   return level.level <= progress->lastClaimedLevel;
               });
    }
    MetaButtonProgressValues GetButtonProgressValue(const PlayerTO& player,
                                                    const MetaGameProgress& progress) const override {
        return MetaGame::NextLevel(GetAllRewards(), progress,
                                   MetaGame::Balance(player, this->GetAssociatedCurrencyID()));
    }

    EventPrizes TakeWhatIsLeft(MetaGameProgress& progress, const PlayerCoreTO& core,
                               const GameConfig& config) const override {
        const std::string_view currencyId = this->GetAssociatedCurrencyID();
        return TakeReachedLevels(GetAllRewards(), currencyId, AmountOf(core, currencyId), progress, core, config);
    }

protected:
    using MetaGameOf<T>::event;
};

template <class T>
class FightCollectionOf final : public CollectionOf<T> {  // fights bring its currency
public:
    using CollectionOf<T>::CollectionOf;
    CurrencyList GetRewardCurrencies(GameState state, bool isBlocked) const override {
        return FightRewards(this->event, state, isBlocked);
    }
};
using StandardIdleRules = FightCollectionOf<StandardIdleMetaGameTemplate>;
using MergeGridEventRules = FightCollectionOf<MergeGridMetaGameTemplate>;

class MoveLandIdleRules final : public CollectionOf<MoveLandIdleMetaGameTemplate> {
public:
    using CollectionOf::CollectionOf;
    bool HasProgressiveRewards() const override { return !event.rewards.empty(); }
    bool IsOfUse(const PlayerTO& player, const GameConfig& config, int64_t) const override {
        return !LandHelper::IsAllBuilt(*player.coreInfo, config);
    }
};

// It has no levels: its bar is always full.
class CompleteCardSetRules final : public CollectionOf<CompleteCardSetMetaGameTemplate> {
public:
    using CollectionOf::CollectionOf;
    bool IsOfUse(const PlayerTO& player, const GameConfig& config, int64_t) const override {
        return std::ranges::any_of(config.currencies, [&](const CurrencyTemplate& card) {
            return PlayerHelper::IsMissing(card, *player.coreInfo);
        });
    }
};

class ChestRewardsRules final : public CollectionOf<ChestRewardsMetaGameTemplate> {
public:
    using CollectionOf::CollectionOf;
    // Spare cards buy chests: who has filled the open sets saves them for the next one.
    bool IsOfUse(const PlayerTO& player, const GameConfig& config, int64_t) const override {
        return !event.rewards.empty() || std::ranges::any_of(config.currencies, [&](const CurrencyTemplate& card) {
            return card.currencyType == CurrencyType::Cards &&
                   AmountOf(player.coreInfo->lessUsedCurrencies, card.id) == 0;
        });
    }
};

class ChestFlurryRules final : public CollectionOf<ChestFlurryMetaGameTemplate> {
public:
    using CollectionOf::CollectionOf;
    std::string_view GetAssociatedCurrencyID() const override { return {}; }
    MetaButtonProgressValues GetButtonProgressValue(const PlayerTO&, const MetaGameProgress&) const override {
        return {};
    }
};

}  // namespace
META_GAME(StandardIdleRules)
META_GAME(MergeGridEventRules)
META_GAME(MoveLandIdleRules)
META_GAME(ChestRewardsRules)
META_GAME(ChestFlurryRules)
META_GAME(CompleteCardSetRules)
