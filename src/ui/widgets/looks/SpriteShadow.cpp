#include "ui/widgets/looks/SpriteShadow.h"

#include "engine/device/System.h"

UI_TEMPLATE(SpriteShadow, shadow, followTransform, maxScale, maxDistanceScreenSpace)

void SpriteShadow::OnStart() {
    maxDistanceScreenSpace = std::max(0.01f, maxDistanceScreenSpace);
    ground = object->ToWorld().Inverse()(shadow->WorldPosition());
}
float SpriteShadow::GroundY() const {
    return yPosition ? *yPosition : object->ToWorld()(ground).y;
}

void SpriteShadow::SetYPosition(float newPosition) {
    yPosition = newPosition;
    shadow->SetWorldPosition({shadow->WorldPosition().x, newPosition});
}

void SpriteShadow::OnLateFrame(float) {
    const Vec2 followed = followTransform->WorldPosition();
    const float groundY = GroundY(), screenHeight = std::max(1.f, System::ScreenSize().y);
    const float distance = (followed.y - groundY) / maxDistanceScreenSpace / screenHeight;
    shadow->pose.alpha = std::clamp(1 - distance, 0.f, 1.f);
    shadow->SetScale(1 + (maxScale - 1) * std::clamp(distance, 0.f, 1.f));
    shadow->SetWorldPosition({followed.x, groundY});
}
