// Shields for which there is no room: the main screen's counter refuses them, and the server pays something else.
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "schema/currency.h"
#include "ui/UIDialog.h"

class UIPositionAnimator;

// On the counter.
class ShieldDisplay final : public Component {
    UI_COMPONENT(ShieldDisplay, Component)
public:
    void PlayShieldBreakAnimation();
    void DisableAnimator();  // by its clip

private:
    Ref<Animator> shieldDisplayAnimator;
    Ref<SimpleAnimation> shieldCounterAnimator;  // plays when the counter is full
};

// Shows what was paid instead of a shield too many, while the shield flies to the counter. Keeps no touch away.
//
//     rootUI->Open<ConvertedShieldDialog>(energy, counter);
class ConvertedShieldDialog final : public GameUIDialog {
    UI_COMPONENT(ConvertedShieldDialog, GameUIDialog)
public:
    static constexpr const char* kTemplate = "UI/RewardDialogs/ConvertedShieldDialog";

    Event<> onAnimationEnd;  // once

    void Init(const CurrencyAmount& gained, Vec2 shieldDisplayPosition);
    void OnAnimationFinished();  // by its clip, and when the shield has arrived

private:
    Routine FlyShield();

    Ref<Text> convertedAmountText;
    Ref<Object> spinIcon, energyIcon;
    Ref<UIPositionAnimator> shieldUIAnimator;
    float shieldAnimationDuration = 0.9f;  // seconds

    Vec2 uiAnimatorTarget;
    int inProgressAnimations = 1;  // the dialog's own clip
};
