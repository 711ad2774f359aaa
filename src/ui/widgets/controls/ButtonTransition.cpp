#include "ui/widgets/controls/ButtonTransition.h"

#include "engine/motion/Tweens.h"

UI_TEMPLATE(ButtonTransitionStateAsset, color, textColor, textMaterial, overrideSprite, material, scaleFactor,
            easeFromScaleMode, positionOffset)
UI_TEMPLATE(ButtonTransitionAsset, alternateTargetGraphic, scaleTargetGraphic, ignoreText, ignoreMaterial, ignoreColor,
            ignoreSprite, disabledState, pressedState, disabledPressedState)

namespace {
constexpr float kSeconds = 0.08f;
}

void ButtonTransitionAsset::OnCreated() {
    auto* button = object->Get<CustomButton>();
    if (!button) return;
    button->pressedScale = 1;  // this component moves the button instead
    button->onStateChanged.Add<&ButtonTransitionAsset::OnStateChanged>(this);
    run.image = alternateTargetGraphic ? alternateTargetGraphic.get() : object->Get<Image>();
    run.buttonTransform = scaleTargetGraphic && run.image ? run.image->object : object;
    run.normalScale = run.buttonTransform->GetPlacement().scale;
    std::vector<Text*> labels;
    object->CollectInChildren(labels, true);
    for (Text* label : labels) run.buttonText.push_back({label, label->GetMaterial()});
    TakeNormalState();
}

void ButtonTransitionAsset::TakeNormalState() {
    ButtonLook& normal = run.normalState;
    if (run.image) {
        normal.color = run.image->GetColor();
        normal.material.effect = run.image->effect;
    }
    if (!run.buttonText.empty()) normal.textColor = run.buttonText[0].text->ShownColor();
    run.currentState = normal;
}

void ButtonTransitionAsset::OnStart() {
    StartRoutine(NoticePlace());
}
Routine ButtonTransitionAsset::NoticePlace() {
    co_await EndOfFrame{};
    if (run.buttonTransform) run.originalPosition = run.buttonTransform->GetPlacement().position;
    const auto* button = object->Get<CustomButton>();
    if (button && !button->IsInteractable()) OnStateChanged(ButtonSelectionState::Disabled);
}

void ButtonTransitionAsset::ResetState() {
    SetTransitionState(run.normalState);
}

void ButtonTransitionAsset::OnStateChanged(ButtonSelectionState state) {
    const ButtonTransitionStateAsset* look = state == ButtonSelectionState::DisabledPressed ? disabledPressedState.get()
                                             : state == ButtonSelectionState::Disabled      ? disabledState.get()
                                             : state == ButtonSelectionState::Pressed       ? pressedState.get()
                                                                                            : nullptr;
    if (look) {
        SetTransitionState(*look);
    } else {
        ResetState();
    }
}

void ButtonTransitionAsset::SetTransitionState(ButtonLook look) {
    if (!run.buttonTransform) return;
    if (!run.originalPosition) look.positionOffset = {};  // the button's own place is not known yet
    if (run.image) {
        if (!ignoreColor) run.image->SetColor(look.color);
        if (!ignoreSprite) run.image->SetOverrideSprite(look.overrideSprite);
        if (!ignoreMaterial) run.image->effect = look.material.effect.value_or(Effect());
    }
    for (const auto& [label, ownMaterial] : run.buttonText) {
        if (!label || ignoreText) continue;
        label->SetColor(look.textColor);
        label->SetMaterial(look.textMaterial ? look.textMaterial : ownMaterial);
    }
    Tweens::Scale(*run.buttonTransform, run.normalScale * look.scaleFactor, kSeconds,
                  {.ease = run.currentState.easeFromScaleMode});
    if (look.positionOffset != run.currentState.positionOffset) {
        Tweens::Position(*run.buttonTransform, *run.originalPosition + look.positionOffset, kSeconds);
    }
    run.currentState = std::move(look);
}
