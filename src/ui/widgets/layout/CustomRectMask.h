// Clips what is below it to the rectangle of another mask, and to those around that one: something that lies elsewhere
// in the tree, such as above a list, is then seen only where the list is. Without a target it clips nothing.
//
//     flyingCard: CustomRectMask
//       image sprite=card
//
//     flyingCard->targetMask = listMask;
#pragma once

#include "engine/ui/Widgets.h"

class CustomRectMask : public Mask {
    UI_COMPONENT(CustomRectMask, Mask)
public:
    Ref<Mask> targetMask;

    Rect OpenArea(Rect own) const override;
};
