#include "ui/widgets/displays/TextWarper.h"

#include "engine/template/Fields.h"
#include "engine/ui/Widgets.h"

UI_TEMPLATE(TextWarper, vertexCurve, CurveScale)

void TextWarper::OnCreated() {
    m_TextComponent = object->Get<Text>();
}

// Each letter is raised by the curve at its middle and turned to follow the slope there.
void TextWarper::WarpText() {
    constexpr float kStep = 0.0001f;
    const float width = object->Size().x;
    if (!m_TextComponent || width <= 0) return;
    for (TextItem& item : m_TextComponent->FreshLayout().items) {
        if (!item.visible) continue;
        const float at = (item.origin.x + item.advance / 2) / width;
        const float height = vertexCurve.At(at) * CurveScale, next = vertexCurve.At(at + kStep) * CurveScale;
        item.Turn(std::atan2(next - height, width * kStep) * 57.29578f);
        item.origin.y += height;
    }
}
