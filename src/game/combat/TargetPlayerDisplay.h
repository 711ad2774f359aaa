// Whom the next attack or raid meets, on the slot page.
#pragma once

#include "engine/template/Fields.h"
#include "ui/ContextUser.h"

class FacebookPlayerDisplay;
class GlobalContext;

class TargetPlayerDisplay : public Component, public ContextUser {
    UI_COMPONENT(TargetPlayerDisplay, Component)
public:
    void InitDependencies(GlobalContext& context) override;
    void Init();
    void RefreshTargetPlayer(bool animate);  // does nothing if it is still the same one
    void SetPlayerIconVisiblity(bool visible) { playerIconParent->SetActive(visible); }
    Object& IconTransform() const { return *playerIconParent; }  // flights begin there

private:
    std::string CurrentTarget() const;  // the player's id
    void ShowTarget();
    Routine Swap();

    Ref<FacebookPlayerDisplay> playerDisplay;
    Ref<Object> playerIconParent;
    Ref<SimpleAnimation> targetPlayerInfoAnimation, targetPlayerIconAnimation;  // clips: leave, enter

    std::string targetPlayerId;
};
