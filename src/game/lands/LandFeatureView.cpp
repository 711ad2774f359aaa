#include "game/lands/LandFeatureView.h"

#include "app/AudioService.h"
#include "engine/motion/Interpolator.h"
#include "engine/motion/Particles.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/motion/SpriteAnimation.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Widgets.h"
#include "game/lands/BuildingSmoke.h"
#include "game/lands/LandItemView.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(LandFeatureView, look, lookContainer, image, simpleAnimation, destroyedGraphicChanger,
            destroyedEffectParticles, fires, buildingSmoke, buildingAudio, fixingAudio, destroyedTint, destroyedLean)

namespace {
constexpr int kVibrate = 0, kHit = 1;                                                    // the clips of simpleAnimation
constexpr float kHammering = 0.8f, kShrinking = 0.2f, kSpringing = 0.2f, kBuilding = 2;  // seconds
}  // namespace

void LandFeatureView::Init(const ShownBuilding& shown, Object& newBuildAnimationParent, Object* parentOfDestroyedFX) {
    building = shown;
    buildAnimationParent = &newBuildAnimationParent;
    currentLevelNumber = building.State().level;
    const LandFeatureTemplate& feature = *building.feature;
    if (const LandFeatureLevel* first = feature.GetLandFeatureLevel(0)) {  // the buttons of an unbuilt one stand there
        Place(feature.anchorPoint, Pixels(feature.xPosition, feature.yPosition),
              Pixels(first->spriteWidth, first->spriteHeight));
    }
    Refresh();
    if (parentOfDestroyedFX) destroyedEffectParticles->object->SetParent(*parentOfDestroyedFX, KeepPlace::World);
}

void LandFeatureView::AddItem(LandItemView& item) {
    items.emplace_back(&item);
}

void LandFeatureView::Place(AnchorPoint anchorPoint, Vec2 place, Vec2 size) {
    const LandTemplate& land = building.land.Land();
    LandFeatureViewSizer::SetSize(*object, anchorPoint, Pixels(land.width, land.height), place, size);
}

void LandFeatureView::Refresh() {
    for (const auto& item : items) item->Refresh();
    const LandFeatureTemplate& feature = *building.feature;
    const LandFeatureLevel* level = feature.GetLandFeatureLevel(currentLevelNumber);
    showingDestroyedState = level && building.State().destroyed;
    destroyedGraphicChanger->SetActive(showingDestroyedState);
    destroyedEffectParticles->playAutomatically = showingDestroyedState;  // also when the land is shown again
    if (showingDestroyedState) {
        destroyedEffectParticles->Play();
    } else {
        destroyedEffectParticles->Stop();
    }
    look->object->SetActive(level != nullptr);
    if (!level) return;

    const auto& ownRuin = level->destroyedLandFeature;
    const DestroyedLandFeature* ruin = (ownRuin ? ownRuin : feature.featureDefaultDestroyedLandFeature).get();
    const bool showsRuin = showingDestroyedState && ruin;
    if (showsRuin) {
        Place(ruin->anchorPoint, Pixels(ruin->xPosition, ruin->yPosition), Pixels(ruin->width, ruin->height));
        ShowLook(ruin->assetMode, ruin->assetName);
    } else {
        Place(feature.anchorPoint, Pixels(feature.xPosition, feature.yPosition),
              Pixels(level->spriteWidth, level->spriteHeight));
        ShowLook(level->assetMode, level->assetName);
    }
    const bool isBurnt = showingDestroyedState && !showsRuin;
    look->tint = isBurnt ? destroyedTint : Color{};
    look->object->SetRotation(isBurnt ? destroyedLean : 0);
    SetLookMoves(!isBurnt);
}

void LandFeatureView::PutOutFires() {
    for (const auto& fire : fires) fire->SetActive(false);
}

void LandFeatureView::ShowLook(GraphicAssetMode mode, const protobuf::Str& assetName) {
    ShowLandLook(building.land, mode, assetName.str(), "Lands/LandFeaturePrefabs/", *image, *lookContainer);
}

// Damage stops what turns, smokes and waves on a building.
void LandFeatureView::SetLookMoves(bool on) {
    const auto forEach = [this]<class T>(std::type_identity<T>, const auto& work) {
        std::vector<T*> found;
        lookContainer->CollectInChildren(found, true);
        for (T* part : found) work(*part);
    };
    const auto enable = [on](auto& part) { part.SetEnabled(on); };
    forEach(std::type_identity<SimpleAnimation>(), enable);
    forEach(std::type_identity<Animator>(), enable);
    forEach(std::type_identity<SpriteAnimation>(), enable);
    forEach(std::type_identity<Particles>(), [on](Particles& particles) {
        if (on) {
            particles.Play();
        } else {
            particles.Stop();
        }
    });
}

Vec2 LandFeatureView::GetAnchorPositions(Vec2 part) const {
    const Placement& placement = object->GetPlacement();
    return placement.anchorMin + (placement.anchorMax - placement.anchorMin) * part;
}

Rect LandFeatureView::WhatIsSeen() const {
    const bool isDrawn = look->object->IsActive() && image->IsEnabled() && image->GetSprite();
    return (isDrawn ? image->object : object)->WorldRect();
}

// ---- Building

void LandFeatureView::Upgrade(Action whenBuilt) {
    const int newLevel = building.State().level;
    if (newLevel == std::exchange(currentLevelNumber, newLevel)) return whenBuilt();  // it is shown already
    Work(buildingAudio, std::move(whenBuilt));
}
void LandFeatureView::Fix(bool byPet, Action whenFixed) {
    Work(byPet ? fixingAudio : buildingAudio, std::move(whenFixed));
}
void LandFeatureView::Work(const Sound& audio, Action whenDone) {
    upgradeRoutine.Stop();
    AudioService::Instance().PlaySoundEffect(audio);
    upgradeRoutine = StartLastingRoutine(Build(std::move(whenDone)));
}

void LandFeatureView::ShowSmoke() {
    if (!smoke) smoke = buildingSmoke.Instantiate(buildAnimationParent.get());
    const Placement& own = object->GetPlacement();
    smoke->object->SetPlacement({.anchorMin = own.anchorMin, .anchorMax = own.anchorMax});
    smoke->object->SetSize(Length::Fill, Length::Fill);
    smoke->object->MoveToFront();
    smoke->AnimateBuildingSmoke(object->WorldRect());
}

// The hammer works on the old building; it sinks into the dust, and the new one springs up.
Routine LandFeatureView::Build(Action whenDone) {
    const double end = Routines::Now() + kBuilding;
    ShowSmoke();
    co_await HideWithAnimation();
    Refresh();
    StandOnGround();
    co_await Scale(true, kSpringing);
    co_await Wait{end - Routines::Now()};
    upgradeRoutine = {};
    whenDone();
}

Routine LandFeatureView::HideWithAnimation() {
    destroyedEffectParticles->Stop();
    StandOnGround();
    co_await Wait{kHammering};
    co_await Scale(false, kShrinking);
}

Routine LandFeatureView::Scale(bool grows, float seconds) {
    const double start = Routines::Now();
    for (float part = 0; part < 1; part = static_cast<float>(Routines::Now() - start) / seconds) {
        SetScale(Interpolator::EasedFraction(grows ? part : 1 - part, InterpolationMode::Wobble));
        co_await NextFrame{};
    }
    SetScale(grows ? 1.f : 0.f);
}

std::vector<Object*> LandFeatureView::Parts() const {
    std::vector<Object*> parts = {object};
    for (const auto& item : items) parts.push_back(item->object);
    return parts;
}
void LandFeatureView::StandOnGround() {
    for (Object* part : Parts()) {
        Placement placement = part->GetPlacement();
        placement.pivot = {0.5f, 0};
        part->SetPlacement(placement);
    }
}
void LandFeatureView::SetScale(float scale) {
    for (Object* part : Parts()) part->SetScale(scale);
}

// ---- Hits

void LandFeatureView::ReceiveAttack() {
    simpleAnimation->Play(kHit);
    Refresh();
}
void LandFeatureView::VibrateFeature() {
    simpleAnimation->Play(kVibrate);
}
