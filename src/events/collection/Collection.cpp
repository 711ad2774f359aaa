// Events in which a currency is collected, and those that only make others' rewards greater: all open the popup that
// says what they are about.
#include "events/base/BaseMetaGamePopup.h"

namespace {

template <class T>
class CollectionOf final : public MetaGameUIOf<T> {
public:
    using MetaGameUIOf<T>::MetaGameUIOf;
    void ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const override {
        ShowEventPopup(context, this->event, opening);
    }
};
using StandardIdle = CollectionOf<StandardIdleMetaGameTemplate>;
using MergeGridEvent = CollectionOf<MergeGridMetaGameTemplate>;
using MoveLandIdle = CollectionOf<MoveLandIdleMetaGameTemplate>;
using ChestRewards = CollectionOf<ChestRewardsMetaGameTemplate>;
using ChestFlurry = CollectionOf<ChestFlurryMetaGameTemplate>;
using CompleteCardSet = CollectionOf<CompleteCardSetMetaGameTemplate>;

}  // namespace
META_GAME_UI(StandardIdle)
META_GAME_UI(MergeGridEvent)
META_GAME_UI(MoveLandIdle)
META_GAME_UI(ChestRewards)
META_GAME_UI(ChestFlurry)
META_GAME_UI(CompleteCardSet)
