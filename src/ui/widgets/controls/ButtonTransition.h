// Looks of a button for each of its states, between which it moves. The states stand in the theme or beside the button:
//
//     ButtonTransitionAsset+button sprite=btn_green
//       pressedState: ButtonTransitionStateAsset scaleFactor=.9 positionOffset=0,-6
//       disabledState: ButtonTransitionStateAsset color=#a0a0a0 material=grey
#pragma once

#include "engine/core/Fresh.h"
#include "engine/ui/Button.h"
#include "engine/ui/Curve.h"
#include "ui/widgets/looks/MaterialRef.h"

struct ButtonLook {
    Color color, textColor;
    StyleRef textMaterial;
    Sprite overrideSprite;  // none: the button's own
    MaterialRef material;   // none: without one
    float scaleFactor = 1;
    Ease easeFromScaleMode = Ease::Linear;  // when it leaves this state
    Vec2 positionOffset;
};

class ButtonTransitionStateAsset : public Component, public ButtonLook {  // only holds its values
    UI_COMPONENT(ButtonTransitionStateAsset, Component)
};

class ButtonTransitionAsset : public Component {
    UI_COMPONENT(ButtonTransitionAsset, Component)
public:
    void ResetState();
    void SetTransitionState(ButtonLook look);

protected:
    void OnCreated() override;
    void OnStart() override;

private:
    void OnStateChanged(ButtonSelectionState state);
    void TakeNormalState();
    Routine NoticePlace();

    Optional<Image> alternateTargetGraphic;  // changes in place of the button's own image
    bool scaleTargetGraphic = false;         // that image moves instead of the whole button
    bool ignoreText = false, ignoreMaterial = false, ignoreColor = false, ignoreSprite = false;
    Optional<ButtonTransitionStateAsset> disabledState, pressedState, disabledPressedState;  // without: the normal one

    struct Label {
        Ref<Text> text;
        StyleRef ownMaterial;
    };
    struct Running {
        Ref<Image> image;
        Ref<Object> buttonTransform;
        std::vector<Label> buttonText;
        Vec2 normalScale{1, 1};
        std::optional<Vec2> originalPosition;
        ButtonLook normalState, currentState;
    };
    Fresh<Running> run;
};
