#include "game/combat/AttackDefendingShield.h"

#include "app/AudioService.h"
#include "engine/ui/Animator.h"

UI_TEMPLATE(AttackDefendingShield, shieldAnimator, shieldAppearedAudio, projectileHitAnimTime)
UI_TRIGGERS(AttackDefendingShield, shieldAnimator, {"Defend", {}})

Routine AttackDefendingShield::ShowShield() {
    AudioService::Instance().PlaySoundEffect(shieldAppearedAudio);
    shieldAnimator->SetTrigger("Defend");
    co_await Wait{projectileHitAnimTime};
}
