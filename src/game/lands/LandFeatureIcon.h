// An icon on a land that the player can choose: a target to attack, or a place to dig. Land views place them; the
// screens that need them bring the icon's template.
#pragma once

#include "engine/core/Callback.h"
#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"

class SpriteAnimation;

class LandFeatureIcon : public Component {
    UI_COMPONENT(LandFeatureIcon, Component)
public:
    virtual void OnClicked();  // by the first click since it was shown
    virtual void Hide();
    virtual void SetListener(Action action);  // appears, and can be chosen once

    // On a place to dig: its size grows with the factor.
    virtual void SetSizeAndPosition(Vec2 iconSize, float sizeMultiplier, Vec2 land, Vec2 place);
    virtual void SetLandBackground(Object& /*landBackground*/) {}  // for what it leaves on the ground

    void Choose();  // does what a click does, while it can be clicked
    void DisableInteraction();
    void EnableInteraction();  // does nothing for one that was chosen
    void AddListener(Action action);
    void RemoveListener(const Action& action);
    void ResizeTargetIconWithAnchorPoints(Vec2 anchorMin, Vec2 anchorMax);
    void PlaySpriteAnimation(int clipIndex);

protected:
    void OnEnabled() override;

    Ref<Image> image;
    Ref<Animator> animator;
    Ref<CustomButton> m_Button;

private:
    void SetInteraction(bool on);

    Sound chosenAudioClip;
    Optional<Object> targetIconToResize;
    Optional<SpriteAnimation> uiSpriteAnimation;

    bool clicked = false;
};
