// Moves its first child, the content, behind its own rectangle. Fingers drag it, let go it runs on, and its ends are
// elastic. Positions are canvas units and those of the content's placement; code may set them at any time, also while
// the player drags: rows that are added above in the same frame then do not make the list jump.
//
// A drag along an axis that it does not scroll goes to the next scroll view above it.
#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Fresh.h"
#include "engine/ui/Pointer.h"

class ScrollView : public Component, public DragHandler, public WheelHandler {
    UI_COMPONENT(ScrollView, Component)
public:
    bool horizontal = false, vertical = true;  // may change at any time
    bool inertia = true, elastic = true;

    Object* Content() const;
    Vec2 ContentPosition() const;
    void SetContentPosition(Vec2 position);
    Vec2 NormalizedPosition() const;  // 0,0: its lower left corner is shown, 1,1: its upper right one
    void SetNormalizedPosition(Vec2 position);
    Vec2 Velocity() const { return run.velocity; }  // canvas units a second
    void SetVelocity(Vec2 velocity) { run.velocity = velocity; }
    void Stop();
    bool IsDragged() const { return run.pointer >= 0; }

    void OnPotentialDrag(PointerEvent& event) override;
    void OnDragStart(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnDragEnd(PointerEvent& event) override;
    void OnWheel(PointerEvent& event) override;
    bool IsCarried() const override { return false; }

protected:
    void OnCreated() override;
    void OnLateFrame(float seconds) override;
    void OnDisabled() override;

private:
    struct Ends {  // of the content's position along one axis
        float low, high;
    };
    Ends EndsOf(float Vec2::*axis) const;
    Vec2 ToLocal(Vec2 world) const;
    void NoticeMoves();
    void FollowSpeed(float seconds);
    void MoveTo(Vec2 position);
    void RunOn(float Vec2::*axis, float seconds, Vec2& position);

    struct Running {
        int pointer = -1;  // that drags it
        Vec2 velocity, wheel;
        Vec2 placed, before;      // where the content was put last, and where it was in the last frame
        Vec2 grabbedAt, grabbed;  // the pointer and the content when the drag began
        bool known = false;       // whether those are set yet
    };
    Fresh<Running> run;
};
