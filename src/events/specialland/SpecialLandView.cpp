#include "events/specialland/SpecialLandView.h"

#include "app/Pools.h"
#include "config/GameConfig.h"
#include "config/GameConfigConstants.h"
#include "engine/ui/Button.h"
#include "game/lands/LandLook.h"
#include "game/lands/LandView.h"
#include "ui/currency/CurrencyDisplay.h"

UI_TEMPLATE(SpecialLandFeatureView, buildButtonParent, rewardParent, buildButton, priceDisplay, rewardDisplay)
UI_TEMPLATE(SpecialLandView, land, offers)

// ---- A building's offer

void SpecialLandFeatureView::Init(const LandFeatureView& view, const SpecialLandMetaGameTemplate& event,
                                  Callback<const LandFeatureTemplate&> whenPressed) {
    building = view.Building();
    const LandFeatureTemplate& feature = *building.feature;
    onPressed = std::move(whenPressed);
    priceDisplay->InitDependencies(building.land.Context());
    rewardDisplay->InitDependencies(building.land.Context());
    buildButton->SetAction<&SpecialLandFeatureView::OnPressed>(this);
    buildButton->onDisabledClick.Add<&SpecialLandFeatureView::OnPressed>(this);
    const Vec2 place = view.GetAnchorPositions({0.5f, 0});
    object->SetAnchors(place, place);
    buildButtonParent->SetPosition(buildButtonParent->GetPlacement().position +
                                   Pixels(feature.buttonOffsetX, feature.buttonOffsetY));

    const MetaGameReward* offer = event.buildRewards.Find(feature.featureOrder);
    if (!offer) return ShowBuildButton(false);
    price = PlayerCurrencyService::CombineCurrencyLists(offer->cost, {});
    if (!price.empty()) priceDisplay->ShowCurrency(price[0], {.showSingleAmount = true});
    ShowReward(offer->rewardkeys.empty() ? "" : offer->rewardkeys[0].str());
    Refresh();
}

void SpecialLandFeatureView::ShowReward(const std::string& rewardKey) {
    const GlobalContext& context = building.land.Context();
    const int32_t landNumber = context.LandNumber();
    const CurrencyAmount* reward = context.Config().GetRewardKeyCurrencyAmount(rewardKey, landNumber);
    rewardParent->SetActive(reward != nullptr);
    if (reward) rewardDisplay->ShowCurrency(*reward, {.usePlusSign = true, .showSingleAmount = true});
}

void SpecialLandFeatureView::Refresh() {
    const GlobalContext& context = building.land.Context();
    ShowBuildButton(!price.empty() && building.State().level < 0);
    buildButton->SetInteractable(context.playerCurrencyService->HasEnoughCurrency(*context.Player().coreInfo, price));
}
void SpecialLandFeatureView::ShowBuildButton(bool on) {
    buildButtonParent->SetActive(on);
}

// ---- The land

void SpecialLandView::Init(const ShownLand& shownLand, const SpecialLandMetaGameTemplate& event,
                           Callback<const LandFeatureTemplate&> onPressed) {
    land->Init(shownLand, false);
    for (const auto& view : std::exchange(specialLandFeatureViews, {})) view->object->Destroy();
    const Object& prefab = *shownLand.Context().prefabPool->LoadPrefab(GameConfigConstants::SpecialLandFeaturePath);
    for (const auto& building : land->LandFeatureViews()) {
        specialLandFeatureViews.push_back(Instantiate<SpecialLandFeatureView>(prefab, offers.get()));
        specialLandFeatureViews.back()->Init(*building, event, onPressed);
    }
}

void SpecialLandView::Refresh() {
    if (land->IsUpgrading()) return;
    for (const auto& view : specialLandFeatureViews) view->Refresh();
}

void SpecialLandView::EndOffers() {
    offers->SetActive(false);
}

void SpecialLandView::Upgrade(const std::string& landFeatureId, Action whenBuilt) {
    for (const auto& view : specialLandFeatureViews) view->ShowBuildButton(false);
    land->Upgrade(landFeatureId, {this, [this, whenBuilt = std::move(whenBuilt)] {
                                      Refresh();
                                      whenBuilt();
                                  }});
}
