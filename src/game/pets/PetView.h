// Pets that act on a screen: one comes from the side, does its work and goes. Each kind of skill has a view of its own,
// and each pet a template, "PetPrefabs/" + its prefab.
//
//     if (auto* pet = PetView::Create<AttackPetView>(*globalContext, petId, *petParent)) {
//         co_await pet->AttackTarget(view->GetLandFeaturePosition3D(featureId));  // until its weight hits
//     }
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "game/lands/LandLook.h"

class Character;

class PetView : public Component {
    UI_COMPONENT(PetView, Component)
public:
    template <class View>
    static View* Create(const GlobalContext& context, std::string_view petId, Object& parent) {
        const Object* prefab = Prefab(context, petId);
        return prefab && prefab->Get<View>() ? ::Instantiate<View>(*prefab, &parent) : nullptr;  // null: another kind
    }

    void Show();
    void Hide();
    void SetSize(Vec2 size);  // it stays where it is
    void SetDirection(bool faceLeft);
    void AnimateIdle();

    // Where a pet comes in to act on a target, in world units: just beside the screen, on the side farther from the
    // target. Its height is given as a part of the screen's, once for targets up to 0.6 of it and once for those above;
    // otherwise it is the target's.
    Vec2 GetEntryPositionOppositeRect(Rect target) const;
    Vec2 GetEntryPositionOppositeRect(Rect target, float screenPositionTop, float screenPositionBottom) const;

protected:
    void Enter(Vec2 from, const LandPoint& target, const char* movement);  // smaller, the farther it has to go
    void MoveTo(Vec2 place, float seconds);
    Routine Leave(float delaySeconds, const char* movement, Vec2 goal, float seconds);
    Vec2 OtherSide(Vec2 entry) const;  // where a pet leaves that has come in at `entry`

    Ref<Character> petAnimator;

private:
    static const Object* Prefab(const GlobalContext& context, std::string_view petId);

    Ref<Object> viewTransform;  // mirrored to face left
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
    Ref<Particles> manaParticleSystem;
    Ref<Object> snore;
    Ref<CustomButton> profileButton;
    std::string flyAnimName = "Fly", outOfManaAnimName = "Sleep";
};

// Drops its weight on a building.
class AttackPetView final : public PetView {
    UI_COMPONENT(AttackPetView, PetView)
public:
    Routine AttackTarget(LandPoint target);  // until it hits; then it leaves by itself
    Routine AttackBlocked(bool byPet);       // until it is gone: a shield throws it back

private:
    Ref<Object> weightTransform, successfulAttack;  // successfulAttack: the picture of the hit
    Ref<Particles> attackDefendedParticles;
};

// Guards a land against shots and pets.
class BlockAttackPetView final : public PetView {
    UI_COMPONENT(BlockAttackPetView, PetView)
public:
    Routine BlockAttack(bool attackedByPet);  // until the attack is stopped; it then leaves by itself

private:
    Ref<Particles> missileConsumedParticles, petConsumedParticles;
};

// Flies over the land of a raid, swoops down on a place and pecks there for coins.
class RaidPetView final : public PetView {
    UI_COMPONENT(RaidPetView, PetView)
public:
    Routine RaidTarget(LandPoint target, Action onReachedTarget);  // until it has found them; it then leaves by itself
};

// Comes to a damaged building, hammers on it while it is repaired, and leaves.
class FixPetView final : public PetView {
    UI_COMPONENT(FixPetView, PetView)
public:
    void FixLandFeature(LandPoint target, Rect targetFeatureRect, Action whenThere);

private:
    Routine Work(LandPoint target, Rect targetFeatureRect, Action whenThere);

    RoutineHandle working;
};
