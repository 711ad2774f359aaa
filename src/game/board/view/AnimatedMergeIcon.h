// The picture of an item that has left the board already: it fades where the item was, or flies to where it is wanted.
//
//     AnimatedMergeIcon::CopyOf(view, layer).Play(display->WorldRect().Center(), 0.6f, onArrived);
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"

class MergeGridItemViewBase;

class AnimatedMergeIcon final : public Component {
    UI_COMPONENT(AnimatedMergeIcon, Component)
public:
    static AnimatedMergeIcon& CopyOf(const MergeGridItemViewBase& view, Object& parent);

    void Play(Vec2 worldTarget, float seconds, Action onAnimationComplete);
    void PlayFadeOutAnimation();

private:
    Ref<Image> image;
    Ref<SimpleAnimation> fade;

    void End() { object->Destroy(); }
};
