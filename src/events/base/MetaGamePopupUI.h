// What the popups of all events have in common: how long the event goes on, and the rewards on the player's way.
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "model/MetaGame.h"
#include "schema/config_types.h"
#include "ui/ContextUser.h"

class EndTimeDisplay;
class MetaGameRewardMarkerProgressBar;

class MetaGamePopupUI final : public Component, public ContextUser {
    UI_COMPONENT(MetaGamePopupUI, Component)
public:
    void InitDependencies(GlobalContext& context) override;
    void Init(const MetaGameTemplate& event, Action whenOver = {});
    // The bar is there once this has been called.
    void ShowProgressBar(const MetaGameTemplate& event, std::string_view currencyId, const MetaGame::Levels& rewards,
                         RewardMarkerProgressBarMode mode = RewardMarkerProgressBarMode::Normal);
    void FollowBalance();

private:
    Ref<EndTimeDisplay> endTimeDisplay;
    Optional<MetaGameRewardMarkerProgressBar> metaGameMarkerProgressBar;
};
