// A tier of the season pass: its number on the way, the free reward on one side, that of the pass on the other.
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "schema/events.h"
#include "schema/forward/progress.h"

class GlobalContext;
class GraphicChanger;
class PrizeRow;
class SpriteOverrider;

// One of the two rewards.
class TravelPassReward final : public Component {
    UI_COMPONENT(TravelPassReward, Component)
public:
    enum class Status { Locked, Claimable, Claimed };  // locked: still ahead, or without the pass

    void Init(GlobalContext& context, const TravelPassMetaGameTemplate& event, int32_t rewardKey);
    void SetStatus(Status status);
    void ShowUnlocking() const;  // the pass has just been bought

    Event<> onClaim, onLocked;

private:
    void OnClicked();

    Ref<CustomButton> claimButton;
    Ref<PrizeRow> prizes;
    Ref<Object> lockedObject, lockObject, claimedObject;  // the looks of these states
    Ref<SimpleAnimation> moves;

    Status shown = Status::Locked;
};

class TravelPassRewardElement final : public Component {
    UI_COMPONENT(TravelPassRewardElement, Component)
public:
    void Init(GlobalContext& context, const TravelPassMetaGameTemplate& event, int32_t tier);
    void InitEmpty(int32_t tier) const;  // below the last one
    void SetUpStatus(const MetaGameProgress& progress, bool unlocked, bool activated);
    void HideForAppearance() const;
    void AnimateAppearance() const;
    TravelPassReward& FreeReward() const { return *freeReward; }
    TravelPassReward& PassReward() const { return *passReward; }

private:
    Ref<TravelPassReward> freeReward, passReward;
    Ref<Text> tierText;
    Ref<SpriteOverrider> backgroundSpriteOverrider;  // differs on every second tier
    Ref<GraphicChanger> graphicOffOnEmptyElement;
    std::vector<Ref<SpriteOverrider>> reachedLooks;  // the way and the stop on it
    Ref<SimpleAnimation> appearanceAnimation;

    int32_t freeRewardKey = 0, tpRewardKey = 0;
};
