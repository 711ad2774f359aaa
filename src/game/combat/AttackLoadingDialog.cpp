#include "game/combat/AttackLoadingDialog.h"

#include "app/EnvironmentSpritesheetService.h"
#include "engine/core/Assured.h"
#include "engine/ui/Animator.h"
#include "social/base/FacebookService.h"

UI_TEMPLATE(AttackLoadingDialog, animator, animationLength)
UI_CALLS(AttackLoadingDialog, GetGameScreenReady, CloseImmediate)
UI_TRIGGERS(AttackLoadingDialog, animator, {"Transit", {}}, {"Close", {"GetGameScreenReady", "CloseImmediate"}})

void AttackLoadingDialog::Init(int landNumber, Action onLoaded) {
    onAttackDialogLoaded = Assured(std::move(onLoaded));
    StartLastingRoutine(Animate(landNumber));
}

Routine AttackLoadingDialog::Animate(int landNumber) {
    constexpr double kPatienceSeconds = 7;
    animator->SetTrigger("Transit");
    if (landNumber > 0) {
        globalContext->landSpritesheetService->LoadLandSpritesheets(landNumber, globalContext->Config());
    }
    co_await Wait{animationLength};
    co_await Until([this] { return !isWaiting; });
    // The clouds also wait a while for the land's pictures, and for its owner's name and picture from the social
    // network.
    const FacebookService* network = globalContext->facebookService.get();
    const auto isThere = [network] {
        return !EnvironmentSpritesheetService::ArePicturesComing() && !(network && network->IsWaitingForUpdate());
    };
    co_await Until(isThere, 0, kPatienceSeconds);
    animator->SetTrigger("Close");
}

void AttackLoadingDialog::GetGameScreenReady() {
    onAttackDialogLoaded();
}
