#include "game/combat/TargetPlayerDisplay.h"

#include "app/GlobalContext.h"
#include "engine/motion/SimpleAnimation.h"
#include "schema/friends.h"
#include "schema/profiles.h"
#include "ui/widgets/displays/FacebookPlayerDisplay.h"

UI_TEMPLATE(TargetPlayerDisplay, playerDisplay, playerIconParent, targetPlayerInfoAnimation, targetPlayerIconAnimation)

void TargetPlayerDisplay::InitDependencies(GlobalContext& context) {
    globalContext = &context;
    playerDisplay->InitDependencies(context);
}

void TargetPlayerDisplay::Init() {
    targetPlayerId = CurrentTarget();
    ShowTarget();
}

std::string TargetPlayerDisplay::CurrentTarget() const {
    const Shared<PlayerLandInfoTO> target = globalContext->player->social->GetRaidTargetPlayer();
    return target && target->playerInfo ? target->playerInfo->playerId.str() : "";
}

// Shows nobody before the server has named a target. The amount is the one that the raid will show.
void TargetPlayerDisplay::ShowTarget() {
    const Shared<PlayerLandInfoTO> target = globalContext->player->social->GetRaidTargetPlayer();
    playerDisplay->object->SetActive(target && target->playerInfo);
    if (target && target->playerInfo) playerDisplay->Init(*target, {.clampAtMaxRaidCurrencyAmount = true});
}

void TargetPlayerDisplay::RefreshTargetPlayer(bool animate) {
    if (CurrentTarget() == targetPlayerId) return;
    targetPlayerId = CurrentTarget();
    if (!animate) return ShowTarget();
    StartLastingRoutine(Swap());
}

Routine TargetPlayerDisplay::Swap() {
    co_await Wait{0.75};
    targetPlayerInfoAnimation->Play(0);
    targetPlayerIconAnimation->Play(0);
    if (const SimpleAnimationState* leaving = targetPlayerInfoAnimation->GetClip(0)) {
        const double away = leaving->SpeedAdjustedLength() + 0.25;
        co_await Wait{away};
    }
    ShowTarget();
    targetPlayerInfoAnimation->Play(1);
    targetPlayerIconAnimation->Play(1);
}
