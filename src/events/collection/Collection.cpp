// Events in which a currency is collected, and those that only make others' rewards greater.
#include "events/base/BaseMetaGamePopup.h"
#include "events/base/FightRewards.h"
#include "model/MetaGame.h"
#include "schema/progress.h"

namespace {

template <class T>
class CollectionOf : public MetaGameOf<T> {
public:
    using MetaGameOf<T>::MetaGameOf;
    void ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const override {
        ShowEventPopup(context, event, opening);
    }
    MetaGame::Levels GetAllRewards() const override { return event.rewards; }
    MetaButtonProgressValues GetButtonProgressValue(const PlayerTO& player,
                                                    const MetaGameProgress& progress) const override {
        return MetaGame::NextLevel(GetAllRewards(), progress, MetaGame::Balance(player, event.associatedCurrency));
    }

protected:
    using MetaGameOf<T>::event;
};

class StandardIdle final : public CollectionOf<StandardIdleMetaGameTemplate> {
public:
    using CollectionOf::CollectionOf;
    protobuf::MessageList<CurrencyAmount> GetRewardCurrencies(GameState state, bool isBlocked) const override {
        return FightRewards(event, state, isBlocked);
    }
};

class MergeGridEvent final : public MetaGameOf<MergeGridMetaGameTemplate> {
public:
    using MetaGameOf::MetaGameOf;
    void ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const override {
        ShowEventPopup(context, event, opening);
    }
    protobuf::MessageList<CurrencyAmount> GetRewardCurrencies(GameState state, bool isBlocked) const override {
        return FightRewards(event, state, isBlocked);
    }
    Levels GetAllRewards() const override { return event.rewardsForCollectingCurrency; }
    MetaButtonProgressValues GetButtonProgressValue(const PlayerTO& player,
                                                    const MetaGameProgress& progress) const override {
        return NextLevel(event.rewardsForCollectingCurrency, progress, Balance(player, event.associatedCurrency));
    }
};

class MoveLandIdle final : public CollectionOf<MoveLandIdleMetaGameTemplate> {
public:
    using CollectionOf::CollectionOf;
    bool HasProgressiveRewards() const override { return !event.rewards.empty(); }
};

class ChestRewards final : public CollectionOf<ChestRewardsMetaGameTemplate> {
    using CollectionOf::CollectionOf;
};

class ChestFlurry final : public MetaGameOf<ChestFlurryMetaGameTemplate> {
public:
    using MetaGameOf::MetaGameOf;
    void ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const override {
        ShowEventPopup(context, event, opening);
    }
    std::string_view GetAssociatedCurrencyID() const override { return {}; }
};

class CompleteCardSet final : public MetaGameOf<CompleteCardSetMetaGameTemplate> {
public:
    using MetaGameOf::MetaGameOf;
    void ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const override {
        ShowEventPopup(context, event, opening);
    }
    MetaButtonProgressValues GetButtonProgressValue(const PlayerTO&, const MetaGameProgress&) const override {
        return {.progress = 1, .maxProgress = 1};  // it has no levels: always full
    }
};

}  // namespace
META_GAME(StandardIdle)
META_GAME(MergeGridEvent)
META_GAME(MoveLandIdle)
META_GAME(ChestRewards)
META_GAME(ChestFlurry)
META_GAME(CompleteCardSet)
