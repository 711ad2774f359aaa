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
            destroyedEffectParticles, fires, buildingSmoke, buildingAudio, destroyedTint, destroyedLean)

namespace {
constexpr int kVibrate = 0, kHit = 1;  // the clips of simpleAnimation
constexpr float kHammering = 0.8f, kShrinking = 0.2f, kSpringing = 0.35f, kBuilding = 2;  // seconds

Vec2 Pixels(int32_t x, int32_t y) {
    return {static_cast<float>(x), static_cast<float>(y)};
}
}  // namespace

void LandFeatureView::Init(const ShownLand& land, const LandFeatureTemplate& landFeature,
                           Object& newBuildAnimationParent, Object* parentOfDestroyedFX) {
    shownLand = land;
    feature = &landFeature;
    featureId = landFeature.id.str();
    buildAnimationParent = &newBuildAnimationParent;
    const LandFeatureProgressTO* progress = land.ProgressOf(landFeature);
    currentLevelNumber = progress ? progress->levelNumber : -1;
    if (const LandFeatureLevel* first = landFeature.GetLandFeatureLevel(0)) {  // where its buttons stand until then
        Place(landFeature.anchorPoint, Pixels(landFeature.xPosition, landFeature.yPosition),
              Pixels(first->spriteWidth, first->spriteHeight));
    }
    Refresh();
    if (parentOfDestroyedFX) destroyedEffectParticles->object->SetParent(*parentOfDestroyedFX, KeepPlace::World);
}

void LandFeatureView::Place(AnchorPoint anchorPoint, Vec2 place, Vec2 size) {
    const LandTemplate& land = shownLand.Land();
    LandFeatureViewSizer::SetSize(*object, anchorPoint, Pixels(land.width, land.height), place, size);
}

void LandFeatureView::Refresh() {
    const LandFeatureLevel* level = feature->GetLandFeatureLevel(currentLevelNumber);
    const LandFeatureProgressTO* progress = shownLand.ProgressOf(*feature);
    showingDestroyedState = level && progress && progress->destroyed;
    destroyedGraphicChanger->SetActive(showingDestroyedState);
    ShowDestroyedEffects();
    look->object->SetActive(level != nullptr);
    if (!level) return;

    const auto& ownRuin = level->destroyedLandFeature;
    const DestroyedLandFeature* ruin = (ownRuin ? ownRuin : feature->featureDefaultDestroyedLandFeature).get();
    const bool showsRuin = showingDestroyedState && ruin;
    if (showsRuin) {
        Place(ruin->anchorPoint, Pixels(ruin->xPosition, ruin->yPosition), Pixels(ruin->width, ruin->height));
        ShowLook(ruin->assetMode, ruin->assetName);
    } else {
        Place(feature->anchorPoint, Pixels(feature->xPosition, feature->yPosition),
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
    ShowLandLook(shownLand.Context(),
                 {mode, shownLand.Land().spritesheet.str(), assetName.str(), "Lands/LandFeaturePrefabs/"}, *image,
                 *lookContainer);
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
    forEach(std::type_identity<Particles>(), [on](Particles& particles) { on ? particles.Play() : particles.Stop(); });
}

void LandFeatureView::ShowDestroyedEffects() {
    destroyedEffectParticles->playAutomatically = showingDestroyedState;  // also when the land is shown again
    showingDestroyedState ? destroyedEffectParticles->Play() : destroyedEffectParticles->Stop();
}

Vec2 LandFeatureView::GetAnchorPositions(Vec2 part) const {
    const Placement& placement = object->GetPlacement();
    return placement.anchorMin + (placement.anchorMax - placement.anchorMin) * part;
}

// ---- Building

void LandFeatureView::Upgrade(const Items& items, Action whenBuilt) {
    const LandFeatureProgressTO* progress = shownLand.ProgressOf(*feature);
    const int newLevel = progress ? progress->levelNumber : -1;
    if (newLevel == currentLevelNumber) return whenBuilt();  // it is shown already
    currentLevelNumber = newLevel;
    StartBuilding(items, std::move(whenBuilt));
}
void LandFeatureView::Fix(const Items& items, Action whenFixed) {
    StartBuilding(items, std::move(whenFixed));
}

void LandFeatureView::StartBuilding(const Items& items, Action whenDone) {
    upgradeRoutine.Stop();
    AudioService::Instance().PlaySoundEffect(buildingAudio);
    upgradeRoutine = StartLastingRoutine(Build(items, std::move(whenDone)));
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
Routine LandFeatureView::Build(Items items, Action whenDone) {
    const double end = Routines::Now() + kBuilding;
    ShowSmoke();
    co_await HideWithAnimation(items);
    Refresh();
    for (const auto& item : items) item->Refresh();
    StandOnGround(items);
    co_await Scale(items, true, kSpringing);
    co_await Wait{end - Routines::Now()};
    upgradeRoutine = {};
    whenDone();
}

Routine LandFeatureView::HideWithAnimation(Items items) {
    destroyedEffectParticles->Stop();
    StandOnGround(items);
    co_await Wait{kHammering};
    co_await Scale(items, false, kShrinking);
}

Routine LandFeatureView::Scale(Items items, bool grows, float seconds) {
    const double start = Routines::Now();
    for (float part = 0; part < 1; part = static_cast<float>(Routines::Now() - start) / seconds) {
        SetScale(items, Interpolator::EasedFraction(grows ? part : 1 - part, InterpolationMode::Wobble));
        co_await NextFrame{};
    }
    SetScale(items, grows ? 1.f : 0.f);
}

void LandFeatureView::StandOnGround(const Items& items) {
    const auto stand = [](Object& standing) {
        Placement placement = standing.GetPlacement();
        placement.pivot = {0.5f, 0};
        standing.SetPlacement(placement);
    };
    stand(*object);
    for (const auto& item : items) stand(*item->object);
}
void LandFeatureView::SetScale(const Items& items, float scale) {
    object->SetScale(scale);
    for (const auto& item : items) item->object->SetScale(scale);
}

// ---- Hits

void LandFeatureView::ReceiveAttack() {
    simpleAnimation->Play(kHit);
    Refresh();
}
void LandFeatureView::VibrateFeature() {
    simpleAnimation->Play(kVibrate);
}
