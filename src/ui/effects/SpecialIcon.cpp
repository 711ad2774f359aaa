#include "ui/effects/SpecialIcon.h"

#include "engine/motion/SimpleAnimation.h"
#include "ui/effects/UIPositionAnimator.h"

UI_TEMPLATE(SpecialIconUI)
UI_TEMPLATE(SpecialIconAnimator, iconParent, iconAppearingPositionAnimator, appearedAnimation)

void SpecialIconUI::Disappear(Object* target, Action whenComplete) {
    auto* animator = object->GetInChildren<UIPositionAnimator>();
    if (!animator || !target) return whenComplete();
    animator->AnimatePosition(target->WorldRect().Center(), std::move(whenComplete));
}

void SpecialIconAnimator::ShowAnimatedIconForTime(const Object& iconPrefab, float displayTime, SpecialIconWay way,
                                                  Action whenGone) {
    running.showing = true;
    running.whenGone = Promise(std::move(whenGone));
    if (!AcceptsRoutines()) return OnDisabled();
    auto* icon = Instantiate<SpecialIconUI>(iconPrefab, iconParent.get());
    if (way.origin) {
        const Vec2 place = iconAppearingPositionAnimator->object->WorldPosition();
        iconAppearingPositionAnimator->SetPosition(way.origin->WorldRect().Center());
        iconAppearingPositionAnimator->AnimatePosition(place, Action::To<&SpecialIconAnimator::OnAppeared>(this));
    }
    StartRoutine(Disappear(icon, displayTime, way.end));
}

void SpecialIconAnimator::OnAppeared() {
    if (appearedAnimation) appearedAnimation.get()->Play();
}

Routine SpecialIconAnimator::Disappear(Ref<SpecialIconUI> icon, float displayTime, Ref<Object> end) {
    co_await Wait{displayTime};
    if (!icon) co_return OnDisappeared();
    icon->Disappear(end.get(), Action::To<&SpecialIconAnimator::OnDisappeared>(this));
}

void SpecialIconAnimator::OnDisappeared() {
    if (!std::exchange(running.showing, false)) return;
    std::exchange(running.whenGone, {}).Keep();
    object->Destroy();
}

// Being switched off has ended all movement: the icon would stand there for good.
void SpecialIconAnimator::OnDisabled() {
    if (!std::exchange(running.showing, false)) return;
    running.whenGone = {};
    object->Destroy();
}
