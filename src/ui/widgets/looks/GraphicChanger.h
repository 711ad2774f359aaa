// Two looks of an element, switched without the screen knowing what belongs to them. Each list may be left out:
//
//     row+GraphicChanger
//       objectsOnWhenActive: image sprite=check
//       spriteOverriders: SpriteOverrider+image sprite=tile overrideSprite=tile_gold
//
//     claimedGraphicChanger->SetActive(reward.isClaimed);
#pragma once

#include "engine/core/Fresh.h"
#include "engine/ui/Button.h"
#include "ui/widgets/looks/MaterialRef.h"

class ObjectColorChanger;

// Another picture on the image of its element, and another material when it has one.
class SpriteOverrider : public Component {
    UI_COMPONENT(SpriteOverrider, Component)
public:
    void SetUseOverrideSprite(bool on);

protected:
    void OnStart() override;

private:
    Sprite overrideSprite;
    MaterialRef overrideMaterial;
    bool m_UseOverrideSprite = false;

    struct Own {
        std::optional<Effect> material;
    };
    Fresh<Own> own;
};

class GraphicChanger : public Component {
    UI_COMPONENT(GraphicChanger, Component)
public:
    bool IsActive() const { return m_IsActive; }
    void SetActive(bool value);  // applied in full each time
    void AddSpriteOverrider(SpriteOverrider& spriteOverrider) { spriteOverriders.push_back(&spriteOverrider); }
    bool RemoveSpriteOverrider(SpriteOverrider& spriteOverrider);

private:
    std::vector<Optional<Image>> graphicsOnWhenActive, graphicsOffWhenActive;
    std::vector<Optional<Object>> objectsOnWhenActive, objectsOffWhenActive;
    std::vector<Optional<SpriteOverrider>> spriteOverriders;
    bool m_IsActive = false;
};

class MultipleGraphicChangersHandler : public Component {
    UI_COMPONENT(MultipleGraphicChangersHandler, Component)
public:
    void SetActive(int index, bool active);
    void SetActiveAt(int index) { SetActive(index, true); }
    void SetInactiveAt(int index) { SetActive(index, false); }

private:
    std::vector<Ref<GraphicChanger>> graphicChangers;
};

// The look of what the player has not reached yet. It can follow a button:
//
//     button->onStateChanged.Add<&LockedGraphicChanger::SetUsingButtonState>(lockedGraphicChanger.get());
class LockedGraphicChanger : public Component {
    UI_COMPONENT(LockedGraphicChanger, Component)
public:
    bool IsLocked() const { return m_Locked; }
    void SetLocked(bool value);  // applied in full each time
    void SetUsingButtonState(ButtonSelectionState buttonState);

protected:
    void OnStart() override;

private:
    void ChangeMaterials();
    void ChangeLabels();

    std::vector<Optional<Image>> overrideSpriteImages, overrideMaterialImages;
    Sprite overrideSprite;
    MaterialRef lockedMaterial;  // none: the theme's `locked`
    std::vector<Optional<Object>> lockedOnlyObjects, unlockedOnlyObjects;
    Optional<ObjectColorChanger> graphicColorChanger;
    std::vector<Optional<SpriteOverrider>> lockedSpriteOverriders;
    Optional<Group> canvasGroup;
    float canvasGroupAlphaValue = 1;
    std::vector<Optional<Text>> labels;
    StyleRef lockedLabelMaterial;
    bool m_Locked = false;

    struct Own {
        std::vector<Effect> materials;         // of overrideMaterialImages, and
        std::vector<StyleRef> labelMaterials;  // of the labels, before they were locked
    };
    Fresh<Own> own;
};
