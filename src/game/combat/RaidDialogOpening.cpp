#include "app/GlobalContext.h"
#include "game/combat/AttackRaidService.h"
#include "game/combat/RaidDialog.h"
#include "game/combat/TargetPlayerDisplay.h"
#include "ui/RootUI.h"

Routine AttackRaidService::Raid_Routine(int multiplier, Fight fight) {
    co_await Wait{RaidAndAttackStartDelay};
    Object* portrait = fight.targetPlayer ? &fight.targetPlayer->IconTransform() : nullptr;
    const RaidDialog::Completion onComplete(
        this, [this, fight](const RaidDialog::Winnings& won) { OnRaidComplete(fight, won.currencies, won.chestIds); });
    auto* dialog = globalContext.rootUI->Open<RaidDialog>(multiplier, portrait, onComplete);
    dialog->onCloseTransition.Add<&AttackRaidService::OnCloseTransition>(this);
    if (fight.targetPlayer) fight.targetPlayer->SetPlayerIconVisiblity(false);
}
