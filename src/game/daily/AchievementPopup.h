// The player's awards: a row for each set that is not complete, with the next one to reach or to claim.
#pragma once

#include <functional>
#include <memory>

#include "config/CurrencyList.h"
#include "engine/core/Fresh.h"
#include "engine/template/Fields.h"
#include "schema/daily.h"
#include "ui/ContextUser.h"
#include "ui/UIPopup.h"
#include "ui/widgets/lists/DelayedListElementAdder.h"

class AutoScroller;
class CurrencyDisplay;
class GraphicChanger;
class ImageFillSlider;
class SliderController;
class SpriteOverrider;
class StarTrail;

class AchievementElement final : public Component, public ContextUser {
    UI_COMPONENT(AchievementElement, Component)
public:
    Event<> onClaim, onClaimAnimationComplete;  // one at a time: see canClaimRewardValidate

    void InitDependencies(GlobalContext& context) override;
    void Init(Shared<AchievementSetTemplate> achievementSet, Action whenRemoved, std::function<bool()> canClaim);
    void Disappear();
    bool CanBeClaimed() const;

private:
    void RefreshAchievementUI();
    void ShowProgress(const AchievementInfo& achievement);
    void ShowRewards(const AchievementInfo& achievement);
    void ShowClaimed(const AchievementInfo& next);
    void OnClaimButtonClicked();
    void ShowSpinRewardDialog(const CurrencyList& rewards);
    void AfterSpinRewardDialog();
    Routine Collapse();

    Ref<Text> questTitleText, questRequirementText;
    Ref<Image> questImage;
    std::vector<Ref<SpriteOverrider>> claimedStars;  // one for each award of the set
    Ref<SimpleAnimation> appearanceAnimation;        // clips: appear, disappear
    std::vector<Ref<CurrencyDisplay>> rewardCurrencyDisplay;
    Ref<GraphicChanger> graphicChangerFromSliderToButton;
    Ref<CustomButton> claimButton;
    Ref<SliderController> progressSliderController;
    Optional<ImageFillSlider> iconSlider;
    Ref<Object> starTrailParent;

    Shared<AchievementSetTemplate> achievementSetTemplate;  // stays when the configuration is replaced
    Action onRemoved;
    std::function<bool()> canClaimRewardValidate;
    Ref<StarTrail> starTrail;
};

class AchievementPopup final : public UIPopup {
    UI_COMPONENT(AchievementPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/Achievement/AchievementPopup";

    void Init();

protected:
    void OnFrame(float seconds) override;

private:
    void RefreshActiveQuests();
    void OnElementAdded(AchievementElement& row);
    void OnElementRemoved();
    Routine ScrollToClaimable(double afterSeconds);

    Ref<AutoScroller> autoScroller;
    Ref<Object> achievementElementParent;
    Template<AchievementElement> achievementElementTemplate;
    Ref<GraphicChanger> questsCompleteGraphicChanger;

    std::vector<Shared<AchievementSetTemplate>> achievementSetTemplates;  // those that are not complete
    size_t numAddedListElements = 0;
    bool isFilled = false, rewardClaimInProgress = false;
    Fresh<std::unique_ptr<DelayedListElementAdder<AchievementElement>>> listElementAdder;
};
