#include "ui/widgets/looks/GraphicChanger.h"

#include "ui/widgets/looks/ColorChangers.h"

UI_TEMPLATE(SpriteOverrider, overrideSprite, overrideMaterial, m_UseOverrideSprite)
UI_TEMPLATE(GraphicChanger, graphicsOnWhenActive, graphicsOffWhenActive, objectsOnWhenActive, objectsOffWhenActive,
            spriteOverriders)
UI_TEMPLATE(MultipleGraphicChangersHandler, graphicChangers)
UI_TEMPLATE(LockedGraphicChanger, overrideSpriteImages, overrideMaterialImages, overrideSprite, lockedMaterial,
            lockedOnlyObjects, unlockedOnlyObjects, graphicColorChanger, lockedSpriteOverriders, canvasGroup,
            canvasGroupAlphaValue, labels, lockedLabelMaterial, m_Locked)

namespace {
template <class T, class Change>
void ForEach(const std::vector<Optional<T>>& all, Change change) {  // some may be gone
    for (const auto& one : all) {
        if (one) change(*one.get());
    }
}
}  // namespace

// ---- One picture

void SpriteOverrider::OnStart() {
    if (m_UseOverrideSprite) SetUseOverrideSprite(true);
}

void SpriteOverrider::SetUseOverrideSprite(bool on) {
    m_UseOverrideSprite = on;
    auto* image = object->Get<Image>();
    if (!image) return;
    image->SetOverrideSprite(on ? overrideSprite : Sprite());
    if (!overrideMaterial.effect) return;
    if (!own.material) own.material = image->effect;
    image->effect = on ? *overrideMaterial.effect : *own.material;
}

// ---- Active

void GraphicChanger::SetActive(bool value) {
    m_IsActive = value;
    ForEach(graphicsOnWhenActive, [value](Image& graphic) { graphic.SetEnabled(value); });
    ForEach(graphicsOffWhenActive, [value](Image& graphic) { graphic.SetEnabled(!value); });
    ForEach(objectsOnWhenActive, [value](Object& shown) { shown.SetActive(value); });
    ForEach(objectsOffWhenActive, [value](Object& shown) { shown.SetActive(!value); });
    ForEach(spriteOverriders, [value](SpriteOverrider& overrider) { overrider.SetUseOverrideSprite(value); });
}

bool GraphicChanger::RemoveSpriteOverrider(SpriteOverrider& spriteOverrider) {
    return std::erase_if(spriteOverriders, [&](const auto& one) { return one.get() == &spriteOverrider; }) > 0;
}

void MultipleGraphicChangersHandler::SetActive(int index, bool active) {
    graphicChangers.at(static_cast<size_t>(index))->SetActive(active);
}

// ---- Locked

void LockedGraphicChanger::OnStart() {
    SetLocked(m_Locked);
}

void LockedGraphicChanger::SetUsingButtonState(ButtonSelectionState buttonState) {
    SetLocked(buttonState == ButtonSelectionState::Disabled || buttonState == ButtonSelectionState::DisabledPressed);
}

void LockedGraphicChanger::SetLocked(bool value) {
    m_Locked = value;
    ForEach(overrideSpriteImages, [&](Image& image) { image.SetOverrideSprite(value ? overrideSprite : Sprite()); });
    ChangeMaterials();
    ForEach(lockedOnlyObjects, [value](Object& shown) { shown.SetActive(value); });
    ForEach(unlockedOnlyObjects, [value](Object& shown) { shown.SetActive(!value); });
    ForEach(lockedSpriteOverriders, [value](SpriteOverrider& overrider) { overrider.SetUseOverrideSprite(value); });
    if (ObjectColorChanger* colors = graphicColorChanger.get()) {
        if (value) {
            colors->UseAlternateColor();
        } else {
            colors->ResetColor();
        }
    }
    if (Group* group = canvasGroup.get()) group->alpha = value ? canvasGroupAlphaValue : 1;
    ChangeLabels();
}

void LockedGraphicChanger::ChangeMaterials() {
    const Effect* const themed = Theme::FindEffect("locked");
    const Effect locked = lockedMaterial.effect.value_or(themed ? *themed : Effect{.grey = 1});
    for (size_t i = 0; i < overrideMaterialImages.size(); ++i) {
        Image* image = overrideMaterialImages[i].get();
        if (own.materials.size() <= i) own.materials.push_back(image ? image->effect : Effect());
        if (image) image->effect = m_Locked ? locked : own.materials[i];
    }
}
void LockedGraphicChanger::ChangeLabels() {
    for (size_t i = 0; i < labels.size(); ++i) {
        Text* label = labels[i].get();
        if (own.labelMaterials.size() <= i) own.labelMaterials.push_back(label ? label->GetMaterial() : StyleRef());
        if (label) label->SetMaterial(m_Locked ? lockedLabelMaterial : own.labelMaterials[i]);
    }
}
