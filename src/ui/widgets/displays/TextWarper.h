// Bends a label along a curve, such as a title on an arch. Sits on the label's element: `text+TextWarper
// CurveScale=30`.
#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/Curve.h"

class Text;

class TextWarper : public Component {
    UI_COMPONENT(TextWarper, Component)
public:
    void WarpText();
    static Curve CopyAnimationCurve(const Curve& curve) { return curve; }

    Curve vertexCurve{{{0.f, 0.f}, {0.5f, 1.f}, {1.f, 0.f}}};  // over the element's width
    float CurveScale = 1;                                      // canvas units for a value of 1

protected:
    void OnCreated() override;
    void OnStart() override { WarpText(); }
    void OnLateFrame(float) override { WarpText(); }

private:
    Ref<Text> m_TextComponent;
};
