#include "ui/widgets/layout/SelectionDot.h"

#include "engine/motion/Tweens.h"
#include "engine/template/Fields.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(SelectionDot, spriteOverrider, selectedWidth, nonSelectedScale)

void SelectionDot::OnCreated() {
    nonSelectedWidth = object->Width().value;
    SetSelected(false, true);
}

void SelectionDot::SetSelected(bool selected, bool instant) {
    if (spriteOverrider) spriteOverrider.get()->SetUseOverrideSprite(selected);
    const float scale = selected ? SelectedScale : nonSelectedScale,
                width = selected ? selectedWidth : nonSelectedWidth;
    if (instant) {
        Tweens::StopAllOf(*object);
        object->SetScale(scale);
        object->SetWidth(width);
    } else {
        Tweens::Scale(*object, scale, ChangeTime);
        Tweens::Width(*object, width, ChangeTime);
    }
}
