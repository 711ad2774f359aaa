#include "game/combat/AttackLoadingDialog.h"

#include "app/EnvironmentSpritesheetService.h"
#include "engine/ui/Animator.h"
#include "ui/Assured.h"

UI_TEMPLATE(AttackLoadingDialog, animator, animationLength)
UI_CALLS(AttackLoadingDialog, GetGameScreenReady, CloseImmediate)
UI_TRIGGERS(AttackLoadingDialog, animator, {"Transit", {}}, {"Close", {"GetGameScreenReady", "CloseImmediate"}})

void AttackLoadingDialog::LoadAttackLoadingDialog(int landNumber, Action onLoaded) {
    onAttackDialogLoaded = Assured(std::move(onLoaded));
    StartLastingRoutine(Animate(landNumber));
}

Routine AttackLoadingDialog::Animate(int landNumber) {
    animator->SetTrigger("Transit");
    globalContext->landSpritesheetService->LoadLandSpritesheets(landNumber, globalContext->Config());
    co_await Wait{animationLength};
    animator->SetTrigger("Close");
}

void AttackLoadingDialog::GetGameScreenReady() {
    onAttackDialogLoaded();
}
