#include "game/lands/LandDecorations.h"

#include "engine/device/Time.h"
#include "engine/motion/Calm.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/template/Values.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Widgets.h"

UI_TEMPLATE(CompleteLandItemView, rotationTransform, scaleTransform)
UI_TEMPLATE(LandAnimationGroupTag, animator)
UI_TEMPLATE(CloudAnimator, direction, totalMoveTime, backToInitalPos)
UI_TEMPLATE(BackgroundParallax, parallaxAmount, cameraTransform, background)
UI_TEMPLATE(TankTreadSpeedController, speed, treadMaterial)
UI_CALLS(TankTreadSpeedController, SetTreadSpeed)
UI_TEMPLATE(CatWalkingAnimator, walkSpeed, pointWaitTime, endWaitTime, pingPong, catTransform, catRotation, catAnimator,
            points)
UI_TRIGGERS(CatWalkingAnimator, catAnimator, {"walk", {}}, {"idle", {}})

template <>
inline constexpr const char* kWantsOf<CloudAnimator::Direction> = "LeftToRight or RightToLeft";
bool ParseValue(CloudAnimator::Direction& value, std::string_view text) {
    value = text == "LeftToRight" ? CloudAnimator::Direction::LeftToRight : CloudAnimator::Direction::RightToLeft;
    return text == "LeftToRight" || text == "RightToLeft";
}

// The scene is flat: what turns about the vertical axis gets narrower, and then shows its other side.
void CompleteLandItemView::SetRotation(float degrees) {
    rotationTransform->SetScale({std::cos(degrees * 3.14159265f / 180), 1});
}
void CompleteLandItemView::SetScale(float scale) {
    scaleTransform->SetScale(scale);
}

void LandAnimationGroupTag::OnStart() {
    if (SimpleAnimationState* clip = animator->GetDefaultClip()) clip->SetTime(Time::Seconds());
}

// Moves the pose, not the placement, so that nothing is laid out anew.
void CloudAnimator::OnFrame(float seconds) {
    const Placement& placement = object->GetPlacement();
    const float room = object->Parent()->Size().x, width = object->Size().x * placement.scale.x;
    const float left = placement.anchorMin.x * room + placement.position.x - placement.pivot.x * width;
    const bool toTheRight = direction == Direction::LeftToRight;
    running.way += room * seconds * Calm::Pace() / totalMoveTime;
    const float toTheEnd = toTheRight ? room - left : left + width;
    const float before = (toTheRight ? placement.pivot.x : 1 - placement.pivot.x) * width;
    if (running.way > toTheEnd) running.way = backToInitalPos ? -before : toTheEnd - room - width;
    object->pose.move.x = toTheRight ? running.way : -running.way;
}

float BackgroundParallax::Camera() const {
    return background->Parent()->ToWorld().Inverse()(cameraTransform->WorldRect().Center()).x;
}
void BackgroundParallax::OnLateFrame(float) {
    const float camera = Camera() - running.seenFrom, length = background->Size().x;
    const float passed = camera * (1 - parallaxAmount);
    if (passed > running.startPos + length) running.startPos += length;
    if (passed < running.startPos - length) running.startPos -= length;
    background->pose.move.x = camera * parallaxAmount + running.startPos;
}

void TankTreadSpeedController::OnFrame(float seconds) {
    const Vec2 size = treadMaterial->uv.Size();
    const float moved = treadMaterial->uv.min.y + speed * seconds * Calm::Pace();
    treadMaterial->uv.min.y = moved - std::floor(moved);  // looks the same, and the number never grows
    treadMaterial->uv.max.y = treadMaterial->uv.min.y + size.y;
}

void CatWalkingAnimator::OnEnabled() {
    if (!points.empty()) StartRoutine(LoopThroughPoints());
}

Routine CatWalkingAnimator::LoopThroughPoints() {
    const Vec2 start = catTransform->GetPlacement().position;
    while (true) {
        for (size_t i = 0; i < points.size(); ++i) co_await MoveToPoint(i);
        if (pingPong) {
            for (size_t i = points.size() - 1; i-- > 0;) co_await MoveToPoint(i);
        } else {
            co_await Wait{endWaitTime};
            catTransform->SetPosition(start);
        }
    }
}

Routine CatWalkingAnimator::MoveToPoint(size_t number) {
    const float speed = walkSpeed * object->Root().Size().y / 10;  // canvas units a second
    const Vec2 goal = points[number]->GetPlacement().position;
    catRotation->SetScale({goal.x < catTransform->GetPlacement().position.x ? -1.f : 1.f, 1});
    while (true) {
        const Vec2 place = catTransform->GetPlacement().position, left = goal - place;
        const float distance = std::hypot(left.x, left.y);
        const float step = speed * static_cast<float>(Time::FrameSeconds());
        catTransform->SetPosition(distance <= step ? goal : place + left * (step / distance));
        co_await NextFrame{};
        if (distance <= step) break;
    }
    if (pointWaitTime <= 0) co_return;
    catAnimator->SetTrigger("idle");
    co_await Wait{pointWaitTime};
    catAnimator->SetTrigger("walk");
}
