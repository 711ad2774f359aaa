// The shield that rises over a land and stops a shot, or a pet.
#pragma once

#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"

class AttackDefendingShield final : public Component {
    UI_COMPONENT(AttackDefendingShield, Component)
public:
    Routine ShowShield();  // until it is hit

private:
    Ref<Animator> shieldAnimator;
    Sound shieldAppearedAudio;
    float projectileHitAnimTime = 1.3f;  // seconds
};
