#include "game/lands/LandBuildButton.h"

#include "engine/device/System.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Button.h"
#include "game/lands/BuildingActions.h"
#include "game/lands/LandFeatureView.h"
#include "model/CurrencyHelper.h"
#include "ui/widgets/layout/CanvasHelper.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(LandBuildButton, buildButton, buildButtonAnimator, popupAnimator, buildingPopupBox, buildingPopupBoxButton,
            priceTip, priceText, originalPriceText, discountGraphicChanger, buttonGreyer, currentButtonImage,
            fixButtonSprite, buildButtonSprite, standardCurrencyRedMaterial, standardCurrencyYellowMaterial,
            initialBuildIndicators, defaultAnchoredPositionsOnLandFeature)
UI_CALLS(LandBuildButton, OnClicked)

namespace {
constexpr int kShow = 0, kHide = 1;  // clips
}

void LandBuildButton::OnCreated() {
    buildButton->SetAction<&LandBuildButton::OnClicked>(this);
    popupAnimator->onAnimationEnd.Add<&LandBuildButton::OnPopupAnimationEnd>(this);
    System::OnScreenChanged().Add<&LandBuildButton::StandBesideColumns>(this);
}

void LandBuildButton::Init(const LandFeatureView& view, Callback<const LandFeatureTemplate&> onClicked) {
    building = view.Building();
    onBuildButtonClicked = std::move(onClicked);
    const Vec2 anchor = view.GetAnchorPositions(defaultAnchoredPositionsOnLandFeature);
    object->SetAnchors(anchor, anchor);
    isPopupShowing = isAtWork = false;
    buildingPopupBox->SetActive(false);
    Refresh();
}

void LandBuildButton::OnClicked() {
    if (isAtWork) return;  // the button is only fading out
    onBuildButtonClicked(*building.feature);
}

void LandBuildButton::Refresh() {
    const auto [built, destroyed] = building.State();
    const int levels = static_cast<int>(building.feature->levels.size());
    object->SetActive(destroyed || built < levels - 1);
    currentButtonImage->SetSprite(destroyed ? fixButtonSprite : buildButtonSprite);
    ShowStars(initialBuildIndicators, levels, built + 1);
    RefreshBuildPrice();
}

void LandBuildButton::RefreshBuildPrice() {
    const BuildPrice price = BuildingActions::PriceOfNextStep(building.land.Context(), *building.feature);
    discountGraphicChanger->SetActive(price.amount < price.undiscounted);
    originalPriceText->SetText(CurrencyHelper::FormatCurrencyAmount(price.undiscounted));
    priceText->SetText(CurrencyHelper::FormatCurrencyAmount(price.amount));
    priceText->SetMaterial(price.isAffordable ? standardCurrencyYellowMaterial : standardCurrencyRedMaterial);
    buttonGreyer->SetActive(!price.isAffordable);
}

// ---- Appearing and going

void LandBuildButton::BeginWork() {
    isAtWork = true;
    buildButton->SetInteractable(false);
    buildButtonAnimator->Play(kHide);
    HidePopup();
}
void LandBuildButton::EndWork() {
    isAtWork = false;
    buildButton->SetInteractable(true);
    buildButtonAnimator->Play(kShow);
    Refresh();
}

void LandBuildButton::ShowPopup() {
    if (isAtWork) return;
    isPopupShowing = true;
    buildingPopupBox->SetActive(true);
    StandBesideColumns();
    popupAnimator->Play(kShow);
    Refresh();
}
// At the edges of a phone stand events and the page's own round buttons: the price goes beside them, not below, and its
// tip still points at the building.
void LandBuildButton::StandBesideColumns() {
    constexpr float kColumnWidth = 154, kCorner = 76;
    const Object& canvas = object->Root();
    const float place = CanvasHelper::RectWithin(canvas, *object).Center().x;
    const float farthest = canvas.Size().x / 2 - kColumnWidth - buildingPopupBox->Size().x / 2;
    const float middle = canvas.Size().x / 2;
    const float beside = std::clamp(place, middle - farthest, middle + farthest);
    buildingPopupBox->SetPosition({beside - place, buildingPopupBox->GetPlacement().position.y});
    const float straightEdge = buildingPopupBox->Size().x / 2 - kCorner;
    priceTip->SetPosition(
        {std::clamp(place - beside, -straightEdge, straightEdge), priceTip->GetPlacement().position.y});
}
void LandBuildButton::HidePopup() {
    if (!std::exchange(isPopupShowing, false)) return;
    popupAnimator->Play(kHide);
}
void LandBuildButton::OnPopupAnimationEnd() {
    if (!isPopupShowing) buildingPopupBox->SetActive(false);
}
