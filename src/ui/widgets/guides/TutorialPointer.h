// The hand that points at something, and one that does so when the player has done nothing for a while. The theme has
// the hand as `pointer`.
//
//     pointer->ShowPointer(*buildButton->object);
#pragma once

#include "engine/core/Fresh.h"
#include "engine/template/Fields.h"

class TutorialPointer : public Component {
    UI_COMPONENT(TutorialPointer, Component)
public:
    bool IsPointerVisible() const { return run.visible; }
    // The hand appears a frame later, when the target's place is settled. May be called each frame: while the hand is
    // shown it does nothing.
    virtual void ShowPointer(Object& target);
    void UpdatePointerPosition(const Object& target);
    virtual void HidePointer();

protected:
    void OnCreated() override;

private:
    Routine Appear(Ref<Object> target);
    void Orient(Vec2 target);

    Ref<Object> pointerObject;          // moves, and is mirrored and turned
    Ref<Object> pointerImageTransform;  // the hand within it
    Optional<SimpleAnimation> appearAnimation;
    std::string appearAnimationName, disappearAnimationName;
    bool flipX = false, flipXIfNearEdge = true, rotateYIfNearEdge = true;
    int screenEdgeLimit = 80;  // canvas units

    struct Running {
        bool visible = false;
        RoutineHandle appearing;
    };
    Fresh<Running> run;
};

// Points at its target after some idle seconds. Owners hide the hand after each thing that the player does.
class PassiveGuidePointer : public Component {
    UI_COMPONENT(PassiveGuidePointer, Component)
public:
    void SetTarget(Object* target) { targetTransform = target; }
    bool TimerActive() const { return m_TimerActive; }
    void SetTimerActive(bool active);
    void HidePointer();  // and the seconds count from 0 again
    void RefreshPointer();

protected:
    void OnFrame(float seconds) override;

private:
    Ref<TutorialPointer> pointer;
    float secondsBeforeAppearing = 3;
    bool m_TimerActive = true;

    Ref<Object> targetTransform;
    float pointerTimer = 0;
};
