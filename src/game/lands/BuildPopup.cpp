#include "game/lands/BuildPopup.h"

#include "app/Pools.h"
#include "engine/ui/Button.h"
#include "game/lands/BuildingActions.h"
#include "game/lands/LandLook.h"
#include "model/CurrencyHelper.h"
#include "ui/UIService.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(BuildPopupFeature, m_PurchaseButton, featureDestroyedGraphicChanger, completeGraphicChanger,
            ownedAndUpgradableGraphicChanger, costText, originalCostText, singleImage, currentLevelImage,
            nextLevelImage, initialBuildIndicators, initialBuildIndicators2, standardCurrencyRedMaterial)
UI_TEMPLATE(BuildPopup, featureViewParent, featureTemplate)

// ---- A building

void BuildPopupFeature::OnCreated() {
    m_PurchaseButton->SetAction<&BuildPopupFeature::UpgradeFeature>(this);
}

void BuildPopupFeature::Init(const ShownBuilding& shown, Callback<const LandFeatureTemplate&> onPressed) {
    building = shown;
    onPurchase = std::move(onPressed);
    Refresh();
}

void BuildPopupFeature::Refresh() {
    const auto [built, destroyed] = building.State();
    const bool complete = !destroyed && !building.feature->GetLandFeatureLevel(built + 1);
    featureDestroyedGraphicChanger->SetActive(destroyed);
    completeGraphicChanger->SetActive(complete);
    m_PurchaseButton->SetInteractable(!complete);
    const int levels = static_cast<int>(building.feature->levels.size());
    ShowStars(initialBuildIndicators, levels, built + 1);
    ShowStars(initialBuildIndicators2, levels - 1, built);
    ShowPictures(built, destroyed);
    ShowPrice(complete);
}

// A repair brings back what was there, not the next level.
void BuildPopupFeature::ShowPictures(int built, bool destroyed) {
    const bool ownedAndUpgradable = !destroyed && built >= 0 && building.feature->GetLandFeatureLevel(built + 1);
    ownedAndUpgradableGraphicChanger->SetActive(ownedAndUpgradable);
    if (ownedAndUpgradable) {
        ShowLevel(built, *currentLevelImage);
        ShowLevel(built + 1, *nextLevelImage);
    } else {
        ShowLevel(std::max(built, 0), *singleImage);
    }
}
void BuildPopupFeature::ShowLevel(int level, Image& image) const {
    const ShownLand& land = building.land;
    const LandFeatureLevel* shown = building.feature->GetLandFeatureLevel(level);
    if (!shown) return;
    const auto& picture = shown->GetIconSpriteName();
    if (land.Context().uiService->SetSpriteImage(land.Land().spritesheet, picture, image)) ShowItems(level, image);
}
// Sails that turn, or smoke: they are no part of the building's picture, and rise above it.
void BuildPopupFeature::ShowItems(int level, Image& picture) const {
    constexpr float kBelowItem = .84f;
    const ShownLand& land = building.land;
    const Vec2 room = picture.object->Size(), drawn = picture.GetSprite()->size;
    const float scale = std::min(room.x / drawn.x, room.y / drawn.y), foot = (room.y - drawn.y * scale) / 2;
    picture.object->DestroyChildren();
    picture.object->SetScale(1);
    for (const LandItemTemplate& item : land.Land().landItems) {
        if (item.requiredFeature != building.feature->id) continue;
        const LandItemLevel* look = nullptr;
        for (const LandItemLevel& candidate : item.levels) {
            if (candidate.requiredFeatureMinLevel <= level) look = &candidate;
        }
        if (!look || look->assetName.empty()) continue;
        const Object* prefab = land.Context().prefabPool->LoadPrefab("Lands/LandItems/" + look->assetName);
        if (!prefab) continue;
        Object* shown = Instantiate(*prefab, picture.object);
        picture.object->SetScale(kBelowItem);
        shown->SetSize(Pixels(look->spriteWidth, look->spriteHeight));
        shown->SetPlacement({.anchorMin = {.5f, 0},
                             .anchorMax = {.5f, 0},
                             .pivot = {.5f, 0},
                             .position = {0, foot},
                             .scale = {scale, scale}});
    }
}

void BuildPopupFeature::ShowPrice(bool complete) {
    const BuildPrice price = BuildingActions::PriceOfNextStep(building.land.Context(), *building.feature);
    originalCostText->object->SetActive(!complete && price.amount < price.undiscounted);
    originalCostText->SetText(CurrencyHelper::FormatCurrencyAmount(price.undiscounted));
    costText->SetText(complete ? "" : CurrencyHelper::FormatCurrencyAmount(price.amount));
    costText->SetMaterial(price.isAffordable ? StyleRef() : standardCurrencyRedMaterial);
}

// ---- The popup

void BuildPopup::Init(const Callback<const LandFeatureTemplate&>& onPressed) {
    const ShownLand land = ShownLand::OfPlayer(*globalContext);
    for (const LandFeatureTemplate& feature : land.Land().landFeatures) {
        featureViews.push_back(featureTemplate.Instantiate(featureViewParent.get()));
        featureViews.back()->Init({land, &feature}, onPressed);
    }
}

void BuildPopup::Refresh() {
    for (const auto& view : featureViews) view->Refresh();
}
void BuildPopup::Close() {
    featureViews.clear();  // the rows fade away as they are
    UIPopup::Close();
}

BuildPopupFeature* BuildPopup::GetLandFeatureElement(const std::string& landFeatureId) const {
    const auto found = std::find_if(featureViews.begin(), featureViews.end(),
                                    [&](const auto& view) { return view->Building().feature->id == landFeatureId; });
    return found == featureViews.end() ? nullptr : found->get();
}
BuildPopupFeature* BuildPopup::FirstToBuild() const {
    const auto found = std::find_if(featureViews.begin(), featureViews.end(),
                                    [](const auto& view) { return view->PurchaseButton().IsInteractable(); });
    return found == featureViews.end() ? nullptr : found->get();
}
