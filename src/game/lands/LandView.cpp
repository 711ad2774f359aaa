#include "game/lands/LandView.h"

#include "app/EnvironmentSpritesheetService.h"
#include "app/Pools.h"
#include "config/GameConfig.h"
#include "game/lands/LandDecorations.h"
#include "game/lands/LandItemView.h"
#include "model/LandHelper.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(LandView, landFeatureParent, destroyedFeatureFXParent, buildAnimationParent, landFeatureIconParent, inFront,
            completeGraphicChanger, hideDuringRaid, completeLandItemViewsToInit, autoScaleCompleteLandViewsToInit,
            resizeToFitMinWidth, isUnderWater)

void LandView::Init(const ShownLand& land, bool showTargetIconsBehindTargetFX) {
    shownLand = land;
    GlobalContext& context = land.Context();
    context.landSpritesheetService->LoadLandSpritesheets(land.Land(), context.Config(), land.IsOfEvent());
    for (const auto& view : std::exchange(landFeatureViews, {})) view->object->Destroy();
    for (const auto& view : std::exchange(landItemViews, {})) view->object->Destroy();
    destroyedFeatureFXParent->DestroyChildren();
    buildAnimationParent->DestroyChildren();
    CreateFeatures(showTargetIconsBehindTargetFX);
    CreateItems();
    TakePlacedCompleteItems();
    AssignMissingSprites(context, *object);
    if (inFront) inFront.get()->SetSiblingIndex(landFeatureParent->SiblingIndex());  // moves up to just above it
    RefreshLandComplete();
}

void LandView::CreateFeatures(bool showTargetIconsBehindTargetFX) {
    const Object& prefab = *shownLand.Context().prefabPool->LoadPrefab("Lands/LandFeature");
    Object* effects = showTargetIconsBehindTargetFX ? destroyedFeatureFXParent.get() : nullptr;
    for (const LandFeatureTemplate& feature : shownLand.Land().landFeatures) {
        auto* view = Instantiate<LandFeatureView>(prefab, landFeatureParent.get());
        view->object->name = feature.id;
        view->Init({shownLand, &feature}, *buildAnimationParent, effects);
        if (isUnderWater) view->PutOutFires();
        landFeatureViews.push_back(view);
    }
}

void LandView::CreateItems() {
    const Object& prefab = *shownLand.Context().prefabPool->LoadPrefab("Lands/LandItems/LandItem");
    for (const LandItemTemplate& item : shownLand.Land().landItems) {
        auto* view = Instantiate<LandItemView>(prefab, landFeatureParent.get());
        const LandFeatureView* parent = GetLandFeatureView(item.parentFeature);
        view->object->SetSiblingIndex(parent ? parent->object->SiblingIndex() + 1 : 0);
        view->Init(shownLand, item);
        landItemViews.push_back(view);
        if (LandFeatureView* building = GetLandFeatureView(item.requiredFeature)) building->AddItem(*view);
    }
}

// ---- A complete land

void LandView::TakePlacedCompleteItems() {
    const Rect own = object->WorldRect();
    for (const auto& placed : std::exchange(completeLandItemViewsToInit, {})) {
        if (!placed) continue;
        completeLandItemViews.push_back(placed.get());
        if (!autoScaleCompleteLandViewsToInit) continue;
        const float height = (placed.get()->object->WorldPosition().y - own.min.y) / own.Size().y;
        placed.get()->SetScale(LandHelper::GetScaleAtLandYPosition(height));
    }
}

void LandView::CreateCompleteLandItems() {
    const LandTemplate& land = shownLand.Land();
    for (const CompleteLandItem& item : land.completeLandItems) {
        const Object* prefab = shownLand.Context().prefabPool->LoadPrefab("Lands/CompleteLandObjects/" + item.prefab);
        if (!prefab) continue;
        auto* view = Instantiate<CompleteLandItemView>(*prefab, landFeatureParent.get());
        const Vec2 place{static_cast<float>(item.x) / kWidth, static_cast<float>(item.y) / kHeight};
        view->object->SetAnchors(place, place);
        // An integer division on purpose: only what lies above the picture is further away.
        view->object->SetScale(
            LandHelper::GetScaleAtLandYPosition(static_cast<float>(item.y / std::max(land.height, 1))));
        view->SetRotation(static_cast<float>(item.rotation));
        view->SetScale(item.scale == 0 ? 1 : item.scale);
        if (const LandFeatureView* front = GetLandFeatureView(item.appearBehindLandFeature)) {
            view->object->SetSiblingIndex(front->object->SiblingIndex());
        }
        completeLandItemViews.push_back(view);
    }
}

void LandView::RefreshLandComplete() {
    const bool isCompleted = shownLand.IsCompleted();
    if (completeGraphicChanger) completeGraphicChanger.get()->SetActive(isCompleted);
    if (isCompleted && !std::exchange(haveShownCompleteViews, true)) CreateCompleteLandItems();
    SetCompleteLandItemViewVisibility(true);
}
void LandView::SetCompleteLandItemViewVisibility(bool visible) {
    const bool isShown = visible && shownLand.IsCompleted();
    for (const auto& item : completeLandItemViews) item->object->SetActive(isShown);
}

// ---- Building

LandFeatureView* LandView::GetLandFeatureView(std::string_view landFeatureId) const {
    for (const auto& view : landFeatureViews) {
        if (view->Building().feature->id == landFeatureId) return view.get();
    }
    return nullptr;
}

Action LandView::ThenRefreshLandComplete(Action then) {
    return {this, [this, then = std::move(then)] {
                RefreshLandComplete();
                then();
            }};
}
void LandView::Upgrade(const std::string& landFeatureId, Action whenBuilt) {
    LandFeatureView* view = GetLandFeatureView(landFeatureId);
    if (!view) return whenBuilt();
    view->Upgrade(ThenRefreshLandComplete(std::move(whenBuilt)));
}
void LandView::FixLandFeature(const std::string& landFeatureId, bool byPet, Action whenFixed) {
    LandFeatureView* view = GetLandFeatureView(landFeatureId);
    if (!view) return whenFixed();
    view->Fix(byPet, ThenRefreshLandComplete(std::move(whenFixed)));
}
bool LandView::IsUpgrading() const {
    return std::ranges::any_of(landFeatureViews, [](const auto& view) { return view->IsUpgrading(); });
}
void LandView::ReceiveAttack(const std::string& landFeatureId) {
    if (LandFeatureView* view = GetLandFeatureView(landFeatureId)) view->ReceiveAttack();
}

// ---- Where things are

Rect LandView::PlaceOf(const LandFeatureView& feature) const {
    const Rect place = feature.WhatIsSeen();
    const Vec2 up{0, covered.Contains(place.Center()) ? covered.max.y - place.Center().y : 0};
    return {place.min + up, place.max + up};
}
Rect LandView::GetLandFeaturePosition(const std::string& landFeatureId) const {
    if (const LandFeatureView* view = GetLandFeatureView(landFeatureId)) return PlaceOf(*view);
    const Vec2 middle = object->Root().WorldRect().Center();
    return {middle, middle + Vec2{2, 2}};
}
LandPoint LandView::GetLandFeaturePosition3D(const std::string& landFeatureId) const {
    return GetRaidTargetPosition3D(GetLandFeaturePosition(landFeatureId));
}
LandPoint LandView::GetRaidTargetPosition3D(Rect worldRect) const {
    const Vec2 center = worldRect.Center();
    const float height = object->Root().WorldRect().Size().y;
    return {center, LandHelper::GetZDepthAtScreenPosition(std::floor(center.y), std::floor(height))};
}

void LandView::InsertObjectIntoLandView(Object& inserted, const std::string& appearBehindLandFeatureId) {
    inserted.SetParent(*landFeatureParent);
    const LandFeatureView* view = GetLandFeatureView(appearBehindLandFeatureId);
    if (!view) return;
    inserted.SetSiblingIndex(view->object->SiblingIndex() + static_cast<int>(view->Items().size()) + 1);
}
