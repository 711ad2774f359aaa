// A bar with a gift at the end of each of its equal parts. A gift that is reached opens; a tap on one tells what is in
// it.
//
//     gifts: giftBar                                    # of the theme
//
//     gifts->Init({3, 7, 14}, 1, .5f, true);            // the first is reached, and half of the way to the second
//     gifts->onRewardSpriteIconClicked.Add<&HugsPopup::ShowGift>(this);
#pragma once

#include "engine/core/Callback.h"
#include "engine/motion/SpriteList.h"
#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"
#include "ui/widgets/lists/ScrollItemManager.h"

class GraphicChanger;
class SliderController;
class TextBubble;
class TransformAnimationPlayer;

class ProgressBarMarker final : public Component {
    UI_COMPONENT(ProgressBarMarker, Component)
public:
    void Init(bool claimed, const Sprite& unclaimed, const Sprite& whenClaimed, const std::string& text);
    void SetClaimed(bool claimed);
    void SetVisibility(bool visible);
    void Claim();  // opens before the player's eyes, once
    CustomButton& RewardButton() const { return *rewardImageButton; }

private:
    Ref<CustomButton> rewardImageButton;
    Ref<Image> rewardImage;
    Ref<Text> requirementText;
    Ref<Particles> openParticles;
    Ref<GraphicChanger> claimedGraphicChanger;
    Ref<TransformAnimationPlayer> markerReachedAnimation;
    Sound markerReachedAudio;
    Ref<Group> canvasGroup;

    Sprite unclaimedSprite, claimedSprite;
    bool markerReached = false;
    RoutineHandle opening;
};

class MetaGameMarkerProgressBar : public Component {
    UI_COMPONENT(MetaGameMarkerProgressBar, Component)
public:
    Event<int, Vec2> onRewardSpriteIconClicked;  // the marker's index, and where its picture is

    // How many are reached, and how much of the way to the next one, from 0 to 1.
    void Init(const std::vector<int>& rewardRequirements, int lastClaimedRewardLevel, float currentLevelAmount,
              bool showFinalMarker);
    void SetProgress(int lastClaimedRewardLevel, float currentLevelAmount);
    void ShowRewardsForMarker(int markerIndex);
    bool IsInitialized() const { return initialized; }
    int LastClaimedRewardLevel() const { return lastClaimedLevel; }

protected:
    virtual void UpdateRewardSpritesAndText(int level);

private:
    void RewardSpriteClicked(Vec2 position);

    Ref<SliderController> progressBar;
    std::vector<Ref<ProgressBarMarker>> markers;
    Optional<TextBubble> rewardInformationBubble;
    SpriteList openRewardSprites, closedRewardSprites;  // the last one is also that of all further markers

    ScrollItemManager<ProgressBarMarker> markerManager;
    int rewardsCount = 0, lastClaimedLevel = 0;
    bool initialized = false;
};
