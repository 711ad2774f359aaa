// Current on a bar of spins: with each new picture of its glow, the spark leaps to another place on the bar.
//
//     SpinElecSpriteAnimOnSpinBar
//       spinGlowSpriteAnim: flipbook start=Glow       # on an image, which the effect shows and hides
//       spinElecRectTr: image sprite=bolt
#pragma once

#include "engine/motion/SpriteAnimation.h"
#include "engine/template/Fields.h"

class SpinElecSpriteAnimOnSpinBar final : public Component {
    UI_COMPONENT(SpinElecSpriteAnimOnSpinBar, Component)
public:
    void ShowSpinElectricEffect();
    void HideSpinElectricEffect();

protected:
    void OnCreated() override;

private:
    void OnFrameChanged();

    Ref<UISpriteAnimation> spinGlowSpriteAnim;
    Ref<Object> spinElecRectTr;
};
