#include "game/lands/BuildPopup.h"

#include "engine/ui/Button.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerCurrencyService.h"
#include "schema/currency_types.h"
#include "ui/UIService.h"
#include "ui/widgets/lists/ScrollItemManager.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(BuildPopupFeature, m_PurchaseButton, featureDestroyedGraphicChanger, completeGraphicChanger,
            ownedAndUpgradableGraphicChanger, costText, originalCostText, singleImage, currentLevelImage,
            nextLevelImage, initialBuildIndicators, initialBuildIndicators2, standardCurrencyRedMaterial)
UI_TEMPLATE(BuildPopup, featureViewParent, featureTemplate)

// ---- A building

void BuildPopupFeature::OnCreated() {
    m_PurchaseButton->SetAction<&BuildPopupFeature::UpgradeFeature>(this);
}

void BuildPopupFeature::Init(const ShownLand& land, const LandFeatureTemplate& landFeature, BuildCallbacks whenBuilt) {
    shownLand = land;
    feature = &landFeature;
    featureId = landFeature.id.str();
    callbacks = std::move(whenBuilt);
    Refresh();
}

void BuildPopupFeature::UpgradeFeature() {
    BuildingRules::UpgradeFeature(shownLand.Context(), *feature, callbacks);
}

void BuildPopupFeature::Refresh() {
    const LandFeatureProgressTO* progress = shownLand.ProgressOf(*feature);
    const int built = progress ? progress->levelNumber : -1;
    const bool destroyed = progress && progress->destroyed;
    const bool complete = !destroyed && !feature->GetLandFeatureLevel(built + 1);
    featureDestroyedGraphicChanger->SetActive(destroyed);
    completeGraphicChanger->SetActive(complete);
    m_PurchaseButton->SetInteractable(!complete);
    ShowStars(built);
    ShowPictures(built);
    ShowPrice(complete);
}

void BuildPopupFeature::ShowStars(int built) {
    const auto show = [built](std::vector<Ref<SpriteOverrider>>& indicators, int count, int firstLevel) {
        ScrollItemManager<SpriteOverrider>(indicators).GetScrollItems(count);
        for (int i = 0; i < count; ++i)
            indicators[static_cast<size_t>(i)]->SetUseOverrideSprite(built >= i + firstLevel);
    };
    const int levels = static_cast<int>(feature->levels.size());
    show(initialBuildIndicators, levels, 0);
    show(initialBuildIndicators2, levels - 1, 1);
}

void BuildPopupFeature::ShowPictures(int built) {
    const bool ownedAndUpgradable = built >= 0 && feature->GetLandFeatureLevel(built + 1);
    ownedAndUpgradableGraphicChanger->SetActive(ownedAndUpgradable);
    if (ownedAndUpgradable) {
        ShowLevel(built, *currentLevelImage);
        ShowLevel(built + 1, *nextLevelImage);
    } else {
        ShowLevel(std::max(built, 0), *singleImage);
    }
}
void BuildPopupFeature::ShowLevel(int level, Image& image) const {
    const LandFeatureLevel* shown = feature->GetLandFeatureLevel(level);
    const std::string sheet = shownLand.Land().spritesheet.str();
    if (shown) shownLand.Context().uiService->SetSpriteImage(sheet, shown->GetIconSpriteName().str(), image);
}

void BuildPopupFeature::ShowPrice(bool complete) {
    GlobalContext& context = shownLand.Context();
    const BuildPrice price = BuildingRules::PriceOfNextStep(context, *feature);
    originalCostText->object->SetActive(!complete && price.amount < price.undiscounted);
    originalCostText->SetText(CurrencyHelper::FormatCurrencyAmount(price.undiscounted));
    costText->SetText(complete ? "" : CurrencyHelper::FormatCurrencyAmount(price.amount));
    const bool isAffordable = context.playerCurrencyService->HasEnoughCurrency(*std::as_const(*context.player).coreInfo,
                                                                               CurrencyType::Standard, price.amount);
    costText->SetMaterial(isAffordable ? StyleRef() : standardCurrencyRedMaterial);
}

// ---- The popup

void BuildPopup::Init(const BuildCallbacks& callbacks) {
    const ShownLand land(*globalContext, globalContext->player->coreInfo->landProgress,
                         globalContext->player->playerId.str());
    BuildCallbacks closing = callbacks;
    closing.onUpgraded = {this, [this, callbacks](const std::string& id, bool landCompleted) {
                              Close();
                              callbacks.onUpgraded(id, landCompleted);
                          }};
    closing.onFixed = {this, [this, callbacks](const std::string& id, const FixLandFeatureResult& result) {
                           Close();
                           callbacks.onFixed(id, result);
                       }};
    closing.onFixOfferAdWatched = {this, [this, callbacks] {
                                       callbacks.onFixOfferAdWatched();
                                       Refresh();
                                   }};
    for (const LandFeatureTemplate& feature : land.Land().landFeatures) {
        featureViews.push_back(featureTemplate.Instantiate(featureViewParent.get()));
        featureViews.back()->Init(land, feature, closing);
    }
}

void BuildPopup::Refresh() {
    for (const auto& view : featureViews) view->Refresh();
}
void BuildPopup::Close() {
    for (const auto& view : featureViews) view->PurchaseButton().SetInteractable(false);
    UIPopup::Close();
}

BuildPopupFeature* BuildPopup::GetLandFeatureElement(const std::string& landFeatureId) const {
    const auto found = std::find_if(featureViews.begin(), featureViews.end(),
                                    [&](const auto& view) { return view->FeatureId() == landFeatureId; });
    return found == featureViews.end() ? nullptr : found->get();
}
BuildPopupFeature* BuildPopup::FirstToBuild() const {
    const auto found = std::find_if(featureViews.begin(), featureViews.end(),
                                    [](const auto& view) { return view->PurchaseButton().IsInteractable(); });
    return found == featureViews.end() ? nullptr : found->get();
}
