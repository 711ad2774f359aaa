#include "ui/widgets/layout/Followers.h"

#include "engine/scene/Scene.h"
#include "engine/template/Fields.h"
#include "ui/widgets/layout/CanvasHelper.h"

UI_TEMPLATE(TransformFollowerUI, localTransformSpace, center, screenSizeX, distanceScaleMultiplier)
UI_TEMPLATE(TransformFollower)
UI_TEMPLATE(UIPositionReporter)

void TransformFollowerUI::OnLateFrame(float) {
    if (!transformToFollow) return;
    const Object& followed = *transformToFollow;
    const Placement& place = followed.GetPlacement();
    const float nearness = followed.ShownScale().y;
    Vec2 way = place.position + followed.pose.move;
    if (!localTransformSpace) {
        const float scale = CanvasHelper::CanvasScale(followed);
        way = (followed.WorldPosition() - followed.Root().WorldRect().Center()) / scale;
    }
    const float sceneScale = Scene::ReferenceResolution.x / screenSizeX;
    object->SetPosition((center - Vec2{0.5f, 0.5f}) * Scene::ReferenceResolution + way * sceneScale * nearness);
    object->SetRotation(place.rotation + followed.pose.rotation);
    object->SetScale(std::pow(nearness, distanceScaleMultiplier));
}

void TransformFollower::OnLateFrame(float) {
    if (!targetTransform) return;
    const auto turn = [](const Object& element) {
        const Transform toWorld = element.ToWorld();
        return std::atan2(toWorld.b, toWorld.a) * 180 / 3.14159265f;
    };
    object->SetRotation(object->GetPlacement().rotation + turn(*targetTransform) - turn(*object));
    object->SetWorldPosition(targetTransform->WorldPosition());
}

void UIPositionReporter::OnFrame(float) {
    position = object->WorldPosition();
    anchoredPosition = object->GetPlacement().position;
    const Object& parent = *object->Parent();
    localPosition = parent.ToWorld().Inverse()(position) - parent.Size() * parent.GetPlacement().pivot;
}
