// A banner that tells which event has brought a bonus. `clip Appear` of its template ends in `call
// OnAnimationComplete`.
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "schema/forward/events.h"
#include "ui/ContextUser.h"

class MetaGameBonusAnimation final : public Component, public ContextUser {
    UI_COMPONENT(MetaGameBonusAnimation, Component)
public:
    void Init(const MetaGameTemplate& event, Action whenComplete);
    void Hide();

private:
    void OnAnimationComplete();

    Ref<Animator> animator;
    Ref<Text> titleText, bonusText;

    Action onComplete;
};
