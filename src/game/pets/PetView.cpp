#include "game/pets/PetView.h"

#include "app/GlobalContext.h"
#include "app/Pools.h"
#include "config/GameConfig.h"
#include "engine/motion/Character.h"
#include "engine/motion/Particles.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "schema/pets.h"
#include "ui/effects/UIPositionAnimator.h"
#include "ui/widgets/layout/CanvasHelper.h"

UI_TEMPLATE(PetView, petAnimator, viewTransform, visibilityCanvasGroup)
UI_TEMPLATE(QuestPetView, manaParticleSystem, snore, profileButton, flyAnimName, outOfManaAnimName)
UI_TEMPLATE(AttackPetView, weightTransform, successfulAttack, attackDefendedParticles)
UI_TEMPLATE(BlockAttackPetView, missileConsumedParticles, petConsumedParticles)
UI_TEMPLATE(RaidPetView)
UI_TEMPLATE(FixPetView)

namespace {
constexpr float kNearDepth = 80;      // of what stands in front
constexpr float kAwaySeconds = 0.8f;  // after an attack
}  // namespace

const Object* PetView::Prefab(const GlobalContext& context, std::string_view petId) {
    const PetTemplate* pet = context.Config().GetPetById(petId);
    return pet ? context.prefabPool->LoadPrefab("PetPrefabs/" + pet->prefab) : nullptr;
}

void PetView::Show() {
    visibilityCanvasGroup->alpha = 1;
}
void PetView::Hide() {
    visibilityCanvasGroup->alpha = 0;
}

void PetView::SetSize(Vec2 size) {
    const Vec2 place = object->WorldPosition();
    object->SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    object->SetSize(size);
    object->SetWorldPosition(place);
}

void PetView::SetDirection(bool faceLeft) {
    const Vec2 scale = viewTransform->GetPlacement().scale;
    viewTransform->SetScale({faceLeft ? -std::abs(scale.x) : std::abs(scale.x), scale.y});
}

void PetView::AnimateIdle() {
    petAnimator->SetAnimation("Idle", true);
}

// ---- Coming and going

Vec2 PetView::GetEntryPositionOppositeRect(Rect target) const {
    const float height = target.Center().y / object->Root().WorldRect().Size().y;
    return GetEntryPositionOppositeRect(target, height, height);
}
Vec2 PetView::GetEntryPositionOppositeRect(Rect target, float screenPositionTop, float screenPositionBottom) const {
    constexpr float kTop = 0.6f;
    const Vec2 screen = object->Root().WorldRect().Size(), center = target.Center();
    const float halfWidth = object->WorldRect().Size().x / 2;
    return {center.x < screen.x / 2 ? screen.x + halfWidth : -halfWidth,
            (center.y < screen.y * kTop ? screenPositionTop : screenPositionBottom) * screen.y};
}

Vec2 PetView::OtherSide(Vec2 entry) const {
    const Vec2 screen = object->Root().WorldRect().Size();
    const float width = object->Size().x * CanvasHelper::CanvasScale(*object);
    return {entry.x > 0 ? -width : screen.x + width, screen.y};
}

void PetView::Enter(Vec2 from, const LandPoint& target, const char* movement) {
    object->SetScale(kNearDepth / target.depth);
    object->SetWorldPosition(from);
    SetDirection(target.place.x < from.x);
    petAnimator->SetAnimation(movement, true);
    Show();
}

void PetView::MoveTo(Vec2 place, float seconds) {
    object->Get<UIPositionAnimator>()->AnimatePosition(place, seconds);
}

Routine PetView::Leave(float delaySeconds, const char* movement, Vec2 goal, float seconds) {
    co_await Wait{delaySeconds};
    petAnimator->SetAnimation(movement, true);
    MoveTo(goal, seconds);
    co_await Wait{seconds};
    Hide();
}

// ---- Each kind

void QuestPetView::SetVisibility(bool visible) {
    if (visible) {
        Show();
    } else {
        Hide();
    }
    profileButton->object->SetActive(visible);
}

void QuestPetView::SetOutOfMana(bool outOfMana) {
    petAnimator->SetAnimation(outOfMana ? outOfManaAnimName : flyAnimName, true);
    if (outOfMana) {
        manaParticleSystem->Play();
    } else {
        manaParticleSystem->Stop();
    }
    snore->SetActive(outOfMana);
}

Routine AttackPetView::AttackTarget(LandPoint target) {
    constexpr float kFlight = 1.134f, kFall = 0.166f;  // seconds
    constexpr float kDropHeight = 260;
    const Vec2 entry = GetEntryPositionOppositeRect({target.place, target.place});
    Enter(entry, target, "Fly");
    const float scale = CanvasHelper::CanvasScale(*object) * kNearDepth / target.depth;
    MoveTo(target.place + Vec2{0, kDropHeight * scale}, kFlight);
    co_await Wait{kFlight};
    petAnimator->SetAnimation("Happy", true);
    weightTransform->SetActive(true);
    co_await Wait{kFall};
    weightTransform->SetActive(false);
    successfulAttack->SetParent(*object->Parent(), KeepPlace::World);  // its smoke stays when the pet leaves
    successfulAttack->SetWorldPosition(target.place);
    successfulAttack->SetActive(true);
    StartLastingRoutine(Leave(kAwaySeconds, "Idle", OtherSide(entry), kAwaySeconds));
}

Routine AttackPetView::AttackBlocked(bool byPet) {
    constexpr float kFlight = 1.3f;
    const Vec2 middle = object->Root().WorldRect().Center();
    const Vec2 entry = GetEntryPositionOppositeRect({middle, middle});
    Enter(entry, {middle, kNearDepth}, "Fly");
    MoveTo(middle, kFlight);
    co_await Wait{kFlight};
    if (byPet) co_return Hide();
    attackDefendedParticles->Restart();
    co_await Leave(0, "Idle", entry, kAwaySeconds);
}

Routine BlockAttackPetView::BlockAttack(bool attackedByPet) {
    constexpr float kUntilHit = 1, kToBeSeen = 1;
    const Vec2 screen = object->Root().WorldRect().Size(), middle = screen / 2;
    // Towards the attacker, who comes from the left.
    Enter({screen.x + object->WorldRect().Size().x, middle.y}, {middle, kNearDepth}, "Walk");
    MoveTo(middle, kUntilHit * 0.7f);
    co_await Wait{kUntilHit};
    petAnimator->SetAnimation("Happy", true);
    (attackedByPet ? petConsumedParticles : missileConsumedParticles)->Restart();
    StartLastingRoutine(Leave(kToBeSeen, "Walk", {screen.x * -0.25f, middle.y}, kAwaySeconds));
}

Routine RaidPetView::RaidTarget(LandPoint target, Action onReachedTarget) {
    constexpr float kFlight = 1.3f, kHover = 1, kSwoop = 1, kUntilItDigs = 0.2f, kDigs = 1.15f;  // seconds
    const Vec2 entry = GetEntryPositionOppositeRect({target.place, target.place}, 0.8f, 0.8f);
    const float width = object->Size().x * CanvasHelper::CanvasScale(*object);
    Enter(entry, target, "Fly");
    MoveTo(target.place + Vec2{entry.x > 0 ? width / 2 : -width / 2, width}, kFlight);
    co_await Wait{kFlight + kHover};
    MoveTo(target.place, kSwoop);
    co_await Wait{kSwoop};
    petAnimator->SetAnimation("Work", true);
    co_await Wait{kUntilItDigs};
    onReachedTarget();
    co_await Wait{kDigs};
    StartLastingRoutine(Leave(0, "Fly", OtherSide(entry), kFlight));
}

void FixPetView::FixLandFeature(LandPoint target, Rect targetFeatureRect, Action whenThere) {
    working.Stop();  // it may still be on its way home from the last one
    working = StartLastingRoutine(Work(target, targetFeatureRect, std::move(whenThere)));
}

Routine FixPetView::Work(LandPoint target, Rect targetFeatureRect, Action whenThere) {
    constexpr float kWalk = 1.3f, kWork = 2, kIsGlad = 0.4f;  // seconds
    const float ground = targetFeatureRect.min.y, reach = targetFeatureRect.Size().x / 3;
    const Vec2 entry{GetEntryPositionOppositeRect(targetFeatureRect).x, ground};
    const bool isFromRight = entry.x > target.place.x;
    Enter(entry, target, "Walk");
    MoveTo({target.place.x + (isFromRight ? reach : -reach), ground}, kWalk);
    co_await Wait{kWalk};
    petAnimator->SetAnimation("Work", true);
    whenThere();
    co_await Wait{kWork};
    petAnimator->SetAnimation("Happy", true);
    co_await Wait{kIsGlad};
    SetDirection(!isFromRight);
    co_await Leave(0, "Walk", entry, kWalk);
}
