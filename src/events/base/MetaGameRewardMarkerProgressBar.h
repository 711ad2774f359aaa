// An event's next rewards on a bar: those around where the player is, each as wide as what it takes. `eventBar` of the
// theme.
#pragma once

#include "engine/template/Fields.h"
#include "model/MetaGame.h"
#include "schema/config_types.h"
#include "ui/ContextUser.h"
#include "ui/widgets/lists/ScrollItemManager.h"

class RewardProgressBarMarker;
class SliderController;

class MetaGameRewardMarkerProgressBar final : public Component, public ContextUser {
    UI_COMPONENT(MetaGameRewardMarkerProgressBar, Component)
public:
    void InitDependencies(GlobalContext& context) override;
    // Another event is shown at once; the same one counts up to where the player has come.
    void Init(const MetaGameTemplate& event, std::string_view currencyId, const MetaGame::Levels& rewards,
              RewardMarkerProgressBarMode mode);
    void FollowBalance();  // the same event, with the latest balance

private:
    void ShowMarkers(const std::vector<const MetaGameReward*>& shown, int32_t lastClaimed,
                     RewardMarkerProgressBarMode mode, int64_t sum);

    Ref<Image> metaGameIconImage;
    std::vector<Ref<RewardProgressBarMarker>> rewardProgressBarMarkers;
    Ref<Text> playerCurrencyText;
    Ref<SliderController> progressSlider;

    ScrollItemManager<RewardProgressBarMarker> markerManager;
    std::string shownEvent, shownCurrency;  // their ids
    RewardMarkerProgressBarMode shownMode = {};
};
