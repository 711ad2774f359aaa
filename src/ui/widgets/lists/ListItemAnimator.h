// Lets a row grow into its place in a row or column and shrink out of it, so that its neighbours slide. The row needs a
// fixed height in a column, or a fixed width in a row. The last call wins; one that changes nothing is ignored, with
// its callback. A row that is switched off is at its end at once, and calls back before the next frame.
//
//     SomeRow+ListItemAnimator *x120 appearOnEnable
//       graphicsRoot: image sprite=row
#pragma once

#include "engine/core/Assured.h"
#include "engine/core/Callback.h"
#include "engine/motion/Interpolator.h"
#include "engine/scene/Object.h"

class ListItemAnimator : public Component {
    UI_COMPONENT(ListItemAnimator, Component)
public:
    void Appear(Action whenDone = {}) { Appear(0, std::move(whenDone)); }
    void Appear(float startLength, Action whenDone);
    void Disappear(float delaySeconds, bool destroyWhenDone, Action whenDone);
    void DisappearImmediate();
    void SetSize(float newLength);
    bool visible() const { return isVisible; }  // or on its way to it

    Optional<Object> graphicsRoot;  // hidden while the row resizes
    float resizeTime = 0.5f;        // seconds

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    bool IsHeight() const { return object->Height().mode == Length::Fixed; }
    float PreferredSize() const { return IsHeight() ? object->Height().value : object->Width().value; }
    void SetPreferredSize(float length);
    void ShowGraphics(bool on);
    void EndMove();
    Routine AppearAfterLayout();
    Routine Resize(float endLength);
    Routine Shrink(float delaySeconds);
    Routine ChangeLength(float endLength, InterpolationMode mode);

    InterpolationMode growEaseMode = InterpolationMode::EaseOut, shrinkEaseMode = InterpolationMode::EaseInOut;
    bool appearOnEnable = false;

    float originalSize = 0;
    bool isVisible = true;
    struct Move {
        bool underWay = false, destroysRow = false;
        float endLength = 0;
        Promise whenDone = {};
    } move;
    void Begin(Move next, Routine routine);
};
