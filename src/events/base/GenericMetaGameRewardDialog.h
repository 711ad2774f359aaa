// A present that opens by itself, in front of everything. Then its opener shows what was in it, or the dialog does.
//
//     rootUI->Open<GenericMetaGameRewardDialog>(level, Action::To<&LottoPopup::ShowPrize>(this));
#pragma once

#include "engine/motion/SpriteList.h"
#include "engine/template/Fields.h"
#include "ui/UIDialog.h"
#include "ui/currency/HeldBack.h"

class GenericMetaGameRewardDialog final : public AnimatedDialog {
    UI_COMPONENT(GenericMetaGameRewardDialog, AnimatedDialog)
public:
    static constexpr const char* kTemplate = "UI/GenericMetaGameRewardDialog";

    bool LeavesBalances() const override { return true; }
    void OnClosed() override;

    // The level tells which present it is: the last one stands for 0 and all above it, too. Both actions always run.
    void Init(int rewardSpriteLevel, Action onAnimationEnd);
    void Init(int rewardSpriteLevel, const CurrencyList& currenciesToAssign, Action onShowRewardsEnd);

    void AssignRewards();  // called by the clip, once the present is open

private:
    void SetRewardSprite(int level);
    void ShowRewardsEnd();

    Ref<Image> rewardOpen, rewardClosed;
    SpriteList rewardSpritesOpen, rewardSpritesClosed;

    CurrencyList rewards;
    HeldBack heldBack;  // these, until the present is open
    Action assignRewardAction, showRewardsEnd;
};
