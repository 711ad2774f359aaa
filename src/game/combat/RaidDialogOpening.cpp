#include "app/GlobalContext.h"
#include "game/combat/AttackRaidService.h"
#include "game/combat/RaidDialog.h"
#include "game/combat/TargetPlayerDisplay.h"
#include "ui/RootUI.h"

Routine AttackRaidService::Raid_Routine(int multiplier, Fight fight) {
    co_await Wait{RaidAndAttackStartDelay};
    auto* dialog = globalContext.rootUI->ShowDialogByDefault<RaidDialog>("UI/AttackingPlayers/RaidDialog");
    if (!dialog) {
        OnCloseTransition(false);
        OnRaidComplete(fight, {}, {});
        co_return;
    }
    Object* portrait = fight.targetPlayer ? &fight.targetPlayer->IconTransform() : nullptr;
    const RaidDialog::Completion onComplete(
        this, [this, fight](const RaidDialog::Winnings& won) { OnRaidComplete(fight, won.currencies, won.chestIds); });
    dialog->Init(multiplier, portrait, onComplete);
    dialog->onCloseTransition.Add<&AttackRaidService::OnCloseTransition>(this);
    if (fight.targetPlayer) fight.targetPlayer->SetPlayerIconVisiblity(false);
}
