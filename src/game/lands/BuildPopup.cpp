#include "game/lands/BuildPopup.h"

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
    ShowPictures(built);
    ShowPrice(complete);
}

void BuildPopupFeature::ShowPictures(int built) {
    const bool ownedAndUpgradable = built >= 0 && building.feature->GetLandFeatureLevel(built + 1);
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
    land.Context().uiService->SetSpriteImage(land.Land().spritesheet, shown->GetIconSpriteName(), image);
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
