// The season pass: how far the player is, all tiers with their rewards, and the pass itself for who has not bought it.
#pragma once

#include "events/screens/EventDialog.h"
#include "schema/events.h"
#include "ui/RootUI.h"

class AutoScroller;
class GraphicChanger;
class PrizeRow;
class SliderController;
class TextBubble;
class TravelPassRewardElement;

// One way to earn points, and how many it brings.
class TravelPassCollectInfoElement final : public Component {
    UI_COMPONENT(TravelPassCollectInfoElement, Component)
public:
    void Init(const std::string& text, int32_t rewardAmount, bool useDivider);

    std::string state;  // a member name of GameState

private:
    Ref<Text> infoText, amountText;
    Optional<Object> divider;
};

class TravelPassDialog final : public EventDialog, public ICurrencyChangeListener {
    UI_COMPONENT(TravelPassDialog, EventDialog)
public:
    void Init(const TravelPassMetaGameTemplate& event, Action whenClosed);
    void PlayerCurrencyChanged(CurrencyType) override;

protected:
    void OnEventOver() override;

private:
    void ShowProgress();
    void ShowCollectInfo();
    void CreateTiers();
    void SetUpTiers();
    Routine ShowUp(size_t startIndex);

    void ClaimReward(int32_t rewardKey);
    void OnLockedClicked(int32_t rewardKey);
    void Activate();
    void OnPassBought();
    Routine ShowUnlocking();

    Template<TravelPassRewardElement> rewardElementPrefab;
    Ref<Object> rewardsParent;
    Ref<AutoScroller> autoScroller;
    Ref<Animator> passAnimator;  // with the pass or without
    Ref<Text> travelPassText, tierNumberText, nextTierNumberText, nextTierRewardsText, additionalTextOnCompleted;
    Ref<GraphicChanger> graphicChangerForCompletion;
    Ref<SliderController> progressBar;
    Ref<PrizeRow> nextTierRewards;
    std::vector<Ref<Image>> pointsImages;
    Ref<TextBubble> collectInfoTextBubble;
    std::vector<Ref<TravelPassCollectInfoElement>> collectInfoElements;
    Ref<TravelPassCollectInfoElement> blockedInfo;
    Ref<Particles> confetti;
    Ref<CustomButton> collectInfoButton;

    Shared<TravelPassMetaGameTemplate> travelPass;  // the configuration may be replaced while this is open
    std::vector<Ref<TravelPassRewardElement>> rewardElements;
};
