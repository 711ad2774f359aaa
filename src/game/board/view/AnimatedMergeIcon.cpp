#include "game/board/view/AnimatedMergeIcon.h"

#include "engine/motion/SimpleAnimation.h"
#include "engine/template/Templates.h"
#include "engine/ui/Widgets.h"
#include "game/board/view/MergeGridItemViewBase.h"
#include "ui/effects/UIPositionAnimator.h"

UI_TEMPLATE(AnimatedMergeIcon, image, fade)

AnimatedMergeIcon& AnimatedMergeIcon::CopyOf(const MergeGridItemViewBase& view, Object& parent) {
    auto& icon = *Instantiate<AnimatedMergeIcon>(*Templates::Find("UI/AnimatedMergeItemIcon"), &parent);
    const Object& shown = view.Icon();
    icon.image->SetSprite(shown.Get<Image>()->GetSprite());
    icon.object->SetSize(shown.Size());
    icon.object->SetWorldPosition(shown.WorldRect().Center());
    return icon;
}

void AnimatedMergeIcon::Play(Vec2 worldTarget, float seconds, Action onAnimationComplete) {
    const auto arrived = [this, done = std::move(onAnimationComplete)] {
        End();
        done();
    };
    object->Get<UIPositionAnimator>()->AnimatePosition(worldTarget, seconds, {this, arrived});
}

void AnimatedMergeIcon::PlayFadeOutAnimation() {
    fade->onAnimationEnd.Add<&AnimatedMergeIcon::End>(this);
    fade->Play();
}
