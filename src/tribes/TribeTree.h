// The tribe's wish tree, from its foot up to the last level. What can be claimed shines, and one button takes it all.
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "schema/forward/tribe.h"
#include "tribes/base/WishTreeActions.h"

class AutoScroller;
class CurrencyDisplay;
class EndTimeDisplay;
class GlobalContext;
struct Rewards;

class TribeTreeRewardDisplay final : public Component {
    UI_COMPONENT(TribeTreeRewardDisplay, Component)
public:
    void Init(GlobalContext& context, const WishTreeReward& reward, TreeRewardState state, Action whenClaimed);

private:
    void ShowRequirement(const GlobalContext& context, const WishTreeReward& reward, TreeRewardState state);

    std::vector<Ref<CurrencyDisplay>> currencyDisplays;  // as many as any gift has
    Ref<Image> chestImage;
    Ref<CustomButton> claimButton;
    Ref<Object> openLook, claimedStateIndicator, lockStateIndicator, requirement;
    Ref<Text> requirementText;
};

class TribeTreeRewardElement final : public Component {
    UI_COMPONENT(TribeTreeRewardElement, Component)
public:
    void Init(GlobalContext& context, const WishTreeLevel& level, Callback<int32_t, bool> whenClaimed);
    void ShowPlayerTribePoints(int64_t points);  // for the last level that the tree has reached

private:
    Ref<TribeTreeRewardDisplay> regularRewardDisplay, additionalRewardDisplay;
    Ref<Text> requiredPointsText, ourPointsText;
    Ref<Object> requiredPointsIcon;
    Ref<Object> ourPoints;
};

class TribeTree final : public Component {
    UI_COMPONENT(TribeTree, Component)
public:
    void Init(GlobalContext& context);
    void Refresh();

    Event<int> onClaimableCountChanged;

private:
    void ShowLevels(const TribeTO& tribe);
    void ClaimSingleReward(int32_t level, bool isRegular);
    void ClaimAll();
    void ClaimWhatIsLeft();
    double ClaimWhenDue();
    Routine ClaimInTheEnd();
    Rewards Taken(const ClaimedWishes& gifts);

    std::vector<Ref<TribeTreeRewardElement>> rewardElements;
    std::vector<Ref<Object>> trunkPieces;  // each is as high as three levels
    Ref<CustomButton> claimRewardsButton;
    Ref<EndTimeDisplay> endTimeDisplay;
    Ref<Object> ourPoints;  // shown until a level can show them
    Ref<Text> ourPointsText;
    Ref<AutoScroller> autoScroller;

    Ref<GlobalContext> globalContext;
    int claimable = 0;
    int64_t shownTree = 0;  // when it began; 0: nobody has looked yet
};
