// Scratch cards that the player has received, alone or with a bonus. They fly to the event's button where it counts
// them.
//
//     rootUI->Open<ScratchcardRewardDialog>(3, 5, whenSeen);  // two of them are the bonus
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "ui/UIDialog.h"

class UIPositionAnimator;

class ScratchcardRewardDialog final : public GameUIDialog {
    UI_COMPONENT(ScratchcardRewardDialog, GameUIDialog)
public:
    static constexpr const char* kTemplate = "UI/MetaGame/ScratchcardRewardDialog";

    void Init(int64_t rewardAmountBeforeBonus, int64_t rewardAmountWithBonus, Action onAnimationCompleted);
    void OnClosed() override;

private:
    std::string CardsText(int64_t amount) const;
    void AddBonusToAmountText();
    void TryAnimateToScratchCardMetaButton();
    void OnCollectBonusClicked();

    Ref<Animator> animator;
    Ref<Text> rewardAmountText, bonusAmountText;
    Ref<CustomButton> collectBonusButton;
    Ref<UIPositionAnimator> scratchCardIconAnimator;

    int64_t amountWithBonus = 0;
    Action onCompleted;
};
