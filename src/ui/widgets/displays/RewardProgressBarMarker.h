// A reward on an event's progress bar: what there is, what it takes, and whether it is taken. Markers stand in a row
// and share its width by their parts.
#pragma once

#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"
#include "schema/currency.h"

class CurrencyDisplay;
class GlobalContext;
class GraphicChanger;
class TransformAnimationPlayer;

class RewardProgressBarMarker : public Component {
    UI_COMPONENT(RewardProgressBarMarker, Component)
public:
    void InitDependencies(GlobalContext& context);
    void Init(const CurrencyAmount* rewardAmount, const std::string& text, float widthPercent);  // null: as drawn
    void SetClaimed(bool claimed);
    void Claim();  // the first time with its effect

private:
    std::vector<Ref<CurrencyDisplay>> rewardDisplays;
    Ref<Text> requirementText;
    Ref<GraphicChanger> claimedGraphicChanger;
    Optional<TransformAnimationPlayer> markerReachedAnimation;
    Sound markerReachedAudio;

    bool markerReached = false;
};
