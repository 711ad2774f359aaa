#include "game/lands/LandDecorations.h"

UI_TEMPLATE(CompleteLandItemView, rotationTransform, scaleTransform)

// The scene is flat: what turns about the vertical axis gets narrower, and then shows its other side.
void CompleteLandItemView::SetRotation(float degrees) {
    rotationTransform->SetScale({std::cos(degrees * 3.14159265f / 180), 1});
}
void CompleteLandItemView::SetScale(float scale) {
    scaleTransform->SetScale(scale);
}
