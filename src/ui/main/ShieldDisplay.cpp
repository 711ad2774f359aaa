#include "ui/main/ShieldDisplay.h"

#include "app/GlobalContext.h"
#include "app/TextFormatSettings.h"
#include "config/GameConfig.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Widgets.h"
#include "model/CurrencyHelper.h"
#include "schema/currency_types.h"
#include "ui/effects/UIPositionAnimator.h"

UI_TEMPLATE(ShieldDisplay, shieldDisplayAnimator, shieldCounterAnimator)
UI_CALLS(ShieldDisplay, DisableAnimator)
UI_TRIGGERS(ShieldDisplay, shieldDisplayAnimator, {"ShieldsFull", {"DisableAnimator"}})
UI_TEMPLATE(ConvertedShieldDialog, convertedAmountText, spinIcon, energyIcon, shieldUIAnimator, shieldAnimationDuration)
UI_CALLS(ConvertedShieldDialog, OnAnimationFinished)

void ShieldDisplay::PlayShieldBreakAnimation() {
    if (!object->IsActiveInTree()) return;  // it would stand still there, and never end
    shieldCounterAnimator->Play(0);
    shieldDisplayAnimator->SetEnabled(true);
    shieldDisplayAnimator->SetTrigger("ShieldsFull");
}
void ShieldDisplay::DisableAnimator() {
    shieldDisplayAnimator->SetEnabled(false);
}

void ConvertedShieldDialog::Init(const CurrencyAmount& gained, Vec2 shieldDisplayPosition) {
    const CurrencyTemplate* known = globalContext->Config().currencies.Find(gained.currencyTemplateId);
    const CurrencyType type = known ? known->currencyType : CurrencyType::Energy;
    spinIcon->SetActive(type == CurrencyType::Spins);
    energyIcon->SetActive(type != CurrencyType::Spins);
    convertedAmountText->SetText("+" + CurrencyHelper::FormatCurrencyAmount(gained.amount));
    TextFormatSettings::ApplyMaterialToTextForCurrency(*convertedAmountText, type);
    uiAnimatorTarget = shieldDisplayPosition;
    StartLastingRoutine(FlyShield());
}

Routine ConvertedShieldDialog::FlyShield() {
    co_await Wait{shieldAnimationDuration};
    ++inProgressAnimations;
    shieldUIAnimator->AnimatePosition(uiAnimatorTarget, Action::To<&ConvertedShieldDialog::OnAnimationFinished>(this));
}

void ConvertedShieldDialog::OnAnimationFinished() {
    if (--inProgressAnimations > 0) return;
    onAnimationEnd();
    onAnimationEnd.Clear();
    CloseImmediate();
}
