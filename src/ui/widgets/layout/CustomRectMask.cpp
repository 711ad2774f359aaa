#include "ui/widgets/layout/CustomRectMask.h"

#include "engine/draw/Renderer.h"
#include "engine/template/Fields.h"

UI_TEMPLATE(CustomRectMask)

Rect CustomRectMask::OpenArea(Rect) const {
    Rect open = ClipArea().area;
    if (!targetMask) return open;
    for (const Object* around = targetMask->object; around; around = around->Parent()) {
        const auto* mask = around->Get<Mask>();
        if (!mask || !mask->IsEnabled()) continue;
        const Rect rect = mask->OpenArea(around->WorldRect());
        open = {{std::max(open.min.x, rect.min.x), std::max(open.min.y, rect.min.y)},
                {std::min(open.max.x, rect.max.x), std::min(open.max.y, rect.max.y)}};
    }
    return open;
}
