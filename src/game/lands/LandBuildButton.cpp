#include "game/lands/LandBuildButton.h"

#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Button.h"
#include "game/lands/LandFeatureView.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerCurrencyService.h"
#include "schema/currency_types.h"
#include "ui/widgets/layout/CanvasHelper.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(LandBuildButton, buildButton, buildingPopupBoxButton, buildButtonAnimator, popupAnimator, buildingPopupBox,
            priceText, originalPriceText, discountGraphicChanger, buttonGreyer, currentButtonImage, fixButtonSprite,
            buildButtonSprite, standardCurrencyRedMaterial, standardCurrencyYellowMaterial, initialBuildIndicators,
            defaultAnchoredPositionsOnLandFeature)

namespace {
constexpr int kShow = 0, kHide = 1;  // clips
}

void LandBuildButton::OnCreated() {
    buildLevelIndicators = ScrollItemManager<SpriteOverrider>(initialBuildIndicators);
    buildButton->SetAction<&LandBuildButton::OnClicked>(this);
    buildingPopupBoxButton->SetAction<&LandBuildButton::OnClicked>(this);
    popupAnimator->onAnimationEnd.Add<&LandBuildButton::OnPopupAnimationEnd>(this);
}

void LandBuildButton::Init(const ShownLand& land, const LandFeatureTemplate& landFeature, const LandFeatureView& view,
                           Callback<LandBuildButton&> onClicked) {
    shownLand = land;
    feature = &landFeature;
    featureId = landFeature.id.str();
    onBuildButtonClicked = std::move(onClicked);
    const Vec2 anchor = view.GetAnchorPositions(defaultAnchoredPositionsOnLandFeature);
    object->SetAnchors(anchor, anchor);
    isPopupShowing = upgrading = false;
    buildingPopupBox->SetActive(false);
    Refresh();
}

void LandBuildButton::Refresh() {
    const LandFeatureProgressTO* progress = shownLand.ProgressOf(*feature);
    const int built = progress ? progress->levelNumber : -1, levels = static_cast<int>(feature->levels.size());
    const bool destroyed = progress && progress->destroyed;
    object->SetActive(destroyed || built < levels - 1);
    currentButtonImage->SetSprite(destroyed ? fixButtonSprite : buildButtonSprite);
    ShowStars(levels, built);
    RefreshBuildPrice();
}

void LandBuildButton::ShowStars(int levels, int built) {
    buildLevelIndicators.GetScrollItems(levels);
    for (int i = 0; i < levels; ++i) {
        buildLevelIndicators.items()[static_cast<size_t>(i)]->SetUseOverrideSprite(i <= built);
    }
}

void LandBuildButton::RefreshBuildPrice() {
    GlobalContext& context = shownLand.Context();
    const BuildPrice price = BuildingRules::PriceOfNextStep(context, *feature);
    discountGraphicChanger->SetActive(price.amount < price.undiscounted);
    originalPriceText->SetText(CurrencyHelper::FormatCurrencyAmount(price.undiscounted));
    priceText->SetText(CurrencyHelper::FormatCurrencyAmount(price.amount));
    const bool isAffordable = context.playerCurrencyService->HasEnoughCurrency(*std::as_const(*context.player).coreInfo,
                                                                               CurrencyType::Standard, price.amount);
    priceText->SetMaterial(isAffordable ? standardCurrencyYellowMaterial : standardCurrencyRedMaterial);
    buttonGreyer->SetActive(!isAffordable);
}

void LandBuildButton::UpgradeFeature(const BuildCallbacks& callbacks) {
    BuildingRules::UpgradeFeature(shownLand.Context(), *feature, callbacks);
}

// ---- Appearing and going

void LandBuildButton::ShowBuildButton() {
    buildButton->SetInteractable(true);
    buildButtonAnimator->Play(kShow);
    Refresh();
}
void LandBuildButton::HideBuildButton() {
    buildButton->SetInteractable(false);
    buildButtonAnimator->Play(kHide);
}

void LandBuildButton::ShowPopup() {
    if (upgrading) return;
    isPopupShowing = true;
    buildingPopupBox->SetActive(true);
    StandBesideColumn();
    popupAnimator->Play(kShow);
    Refresh();
}
// At the left edge of a phone stand the page's own round buttons: the price goes beside them, not below.
void LandBuildButton::StandBesideColumn() {
    constexpr float kColumnWidth = 178, kColumnTop = 760;
    const Vec2 place = CanvasHelper::RectWithin(CanvasHelper::Root(*object), *object).Center();
    const float left = place.x - buildingPopupBox->Size().x / 2;
    const float aside = place.y < kColumnTop ? std::max(0.f, kColumnWidth - left) : 0;
    buildingPopupBox->SetPosition({aside, buildingPopupBox->GetPlacement().position.y});
}
void LandBuildButton::HidePopup() {
    if (!std::exchange(isPopupShowing, false)) return;
    popupAnimator->Play(kHide);
}
void LandBuildButton::OnPopupAnimationEnd() {
    if (!isPopupShowing) buildingPopupBox->SetActive(false);
}
