// A pet that acts on a screen: it comes from the side, does its work and goes. Each kind of skill has a view of its
// own, and each pet a template, "PetPrefabs/" + its prefab.
#pragma once

#include "engine/template/Fields.h"

class Character;

class PetView : public Component {
    UI_COMPONENT(PetView, Component)
public:
    void Show();
    virtual void Hide();
    void SetSize(Vec2 size);  // it stays where it is
    void SetDirection(bool faceLeft);
    bool IsFacingLeft() const;
    void AnimateIdle();

    // Where it comes in to act on a target: just beside the screen, from the side opposite to it. In world units; the
    // height is a part of the screen's, one for targets up to 0.6 of it and one for those above. Without: the target's.
    Vec2 GetEntryPositionOppositeRect(Rect target) const;
    Vec2 GetEntryPositionOppositeRect(Rect target, float screenPositionTop, float screenPositionBottom) const;

protected:
    Ref<Character> petAnimator;
    Ref<Object> viewTransform;  // mirrored to face left

private:
    Ref<Group> visibilityCanvasGroup;
};

// Helps with the quests until it has no mana left; then it sleeps beside them.
class QuestPetView final : public PetView {
    UI_COMPONENT(QuestPetView, PetView)
public:
    void SetVisibility(bool visible);
    void SetOutOfMana(bool outOfMana);
    CustomButton& ProfileButton() const { return *profileButton; }

private:
    std::string flyAnimName = "Fly", outOfManaAnimName = "Sleep";
    Ref<Object> snore;
    Ref<CustomButton> profileButton;
};
