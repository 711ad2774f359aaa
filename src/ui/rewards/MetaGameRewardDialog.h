// What a level of an event has brought: the rewards come out of the event's button, each to its place, and a bonus
// joins its reward.
//
//     rootUI->Open<MetaGameRewardDialog>(rewards, bonuses, buttonPosition, RewardCallbacks{.onConfirmPressed = ...});
//
// Balances are changed before. The amounts hold their bonuses already.
#pragma once

#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"
#include "model/PlayerCurrencyService.h"
#include "ui/UIDialog.h"
#include "ui/rewards/RewardDialog.h"
#include "ui/widgets/lists/ScrollItemManager.h"

class UIPositionAnimator;

class MetaGameRewardDialogElement final : public Component {
    UI_COMPONENT(MetaGameRewardDialogElement, Component)
public:
    void Init(GlobalContext& context, const CurrencyAmount& currency, int64_t bonusAmount);
    void Appear(Vec2 startPosition);
    void ShowMetaBonus();
    void UpdateBonusAmount();  // by the clip, when the bonus has reached the amount

private:
    Routine ComeFrom(Vec2 startPosition);

    Ref<UIPositionAnimator> positionAnimator;
    Ref<SimpleAnimation> simpleAnimation;
    int appearClipIndex = 0, placementClipIndex = 1;
    Ref<CurrencyDisplay> currencyDisplay, bonusCurrencyDisplay;
    Ref<Group> visibilityCanvasGroup;
    Ref<Animator> bonusTextAnimator;

    int64_t bonus = 0;
};

class MetaGameRewardDialog final : public GameUIDialog {
    UI_COMPONENT(MetaGameRewardDialog, GameUIDialog)
public:
    static constexpr const char* kTemplate = "UI/RewardDialogs/MetaGameRewardDialog";

    bool LeavesBalances() const override { return true; }
    void InitDependencies(GlobalContext& context) override;
    void OnClosed() override;

    void Init(const CurrencyList& currencies, const CurrencyList& bonuses, Vec2 rewardIconSourcePosition,
              RewardCallbacks callbacks);
    static int64_t GetBonus(const CurrencyList& bonuses, std::string_view currencyTemplateId);

    void ShowAllCurrencies();  // by the clip
    void Collect();            // as the button does

private:
    Routine ShowOneByOne();

    Ref<CustomButton> confirmButton;
    Ref<Animator> animator;
    Ref<CurrencyDisplay> animatedCurrencyTextDisplay;  // a single reward also stands there in large letters
    Ref<Text> titleText;
    std::vector<Ref<MetaGameRewardDialogElement>> rewardElementList;
    Sound openAudioClip;
    float totalCurrencyAppearTime = 1;  // seconds, for all of them

    ScrollItemManager<MetaGameRewardDialogElement> rewardElements;
    Vec2 rewardIconSourcePosition;
    Action onConfirmPressed;
    Action onAnimationFinished;
};
