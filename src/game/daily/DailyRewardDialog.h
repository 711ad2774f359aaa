// The week of daily rewards and the way to the next gift. At start-up the player collects what the server has given for
// today; from the menu it only shows how far the week is.
#pragma once

#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"
#include "ui/UIDialog.h"
#include "ui/currency/HeldBack.h"

class ChestDisplay;
class CurrencyDisplay;
class DailyRewardDayPanel;
class EndTimeDisplay;
class LayoutGroup;
class MetaGameMarkerProgressBar;
class TextBubble;
class UIPositionAnimator;

class DailyRewardDialog final : public AnimatedDialog {
    UI_COMPONENT(DailyRewardDialog, AnimatedDialog)
public:
    static constexpr const char* kTemplate = "UI/DailyReward/DailyRewardDialog";

    Action onRewardAnimationEnd;  // all of today's rewards have been seen
    Action onCloseWithoutReward;  // there was nothing to collect
    HeldBack rewardOfDay, gift;   // until they are shown

    void OnClosed() override;

    void Init(bool atStartup);
    // Today's gift alone, once the day's reward was collected.
    static void ShowGift(GlobalContext& context, HeldBack gift, Action whenSeen);
    void ShowDayRewardPanels();  // by the clip that opens the dialog

    static constexpr float TimeBetweenPanelsAppearing = 1 / 15.f;  // seconds

private:
    void InitDays(int dayRewardNum);
    void SizeDays();
    void SetUpRewardProgressBar(int loginDay);
    void RewardSpriteClicked(int marker, Vec2 position);
    void DisableGridLayout();

    void OnInfoClicked();
    void OnClaimClicked();
    void OnDayClicked();
    Routine Collect();

    std::vector<Ref<DailyRewardDayPanel>> dailyRewardPanels;  // day 1 first
    Ref<LayoutGroup> day1To6PanelContainer;                   // a grid of two rows
    Ref<MetaGameMarkerProgressBar> loginGiftProgressBar;
    std::vector<Ref<CurrencyDisplay>> currencyDisplays;  // what is in a gift
    std::vector<Ref<ChestDisplay>> chestDisplays;
    Ref<UIPositionAnimator> collectionToken;
    Ref<Object> collectionTokenTarget;
    Ref<SimpleAnimation> collectionTokenAnimation, tokenTargetAnimation;  // clips of the first: appear, arrive
    Sound tokenMoveAudio, tokenCountedAudio;
    Ref<Text> titleText;
    Ref<TextBubble> collectInfoTextBubble;
    Ref<EndTimeDisplay> endTimeDisplay;
    Ref<CustomButton> closeButton, claimButton;

    Ref<DailyRewardDayPanel> today;  // empty: there is nothing to collect
    CurrencyList currencyToShow;
    std::vector<std::string> chestsToOpen;
    int firstGift = 0;  // in the bar
    bool startup = false, showChests = false, hasCollected = false;
};
