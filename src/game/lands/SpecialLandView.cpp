#include "game/lands/SpecialLandView.h"

#include "app/Pools.h"
#include "config/GameConfig.h"
#include "config/GameConfigConstants.h"
#include "engine/ui/Button.h"
#include "game/lands/LandView.h"
#include "ui/currency/CurrencyDisplay.h"

UI_TEMPLATE(SpecialLandFeatureView, buildButtonParent, rewardParent, buildButton, priceDisplay, rewardDisplay)
UI_TEMPLATE(SpecialLandView, land, offers)

// ---- A building's offer

void SpecialLandFeatureView::Init(const ShownLand& land, const LandFeatureTemplate& landFeature,
                                  const SpecialLandMetaGameTemplate& event,
                                  Callback<const LandFeatureTemplate&> whenPressed) {
    shownLand = land;
    feature = &landFeature;
    onPressed = std::move(whenPressed);
    priceDisplay->InitDependencies(land.Context());
    rewardDisplay->InitDependencies(land.Context());
    buildButton->SetAction<&SpecialLandFeatureView::OnPressed>(this);
    buildButton->onDisabledClick.Add<&SpecialLandFeatureView::OnPressed>(this);
    buildButtonParent->SetPosition(
        buildButtonParent->GetPlacement().position +
        Vec2{static_cast<float>(landFeature.buttonOffsetX), static_cast<float>(landFeature.buttonOffsetY)});

    const MetaGameReward* offer = event.buildRewards.Find(landFeature.featureOrder);
    if (!offer) return ShowBuildButton(false);
    price = PlayerCurrencyService::CombineCurrencyLists(offer->cost, {});
    if (!price.empty()) priceDisplay->ShowCurrency(price[0], {.showSingleAmount = true});
    ShowReward(offer->rewardkeys.empty() ? "" : offer->rewardkeys[0].str());
    Refresh();
}

void SpecialLandFeatureView::ShowReward(const std::string& rewardKey) {
    const GlobalContext& context = shownLand.Context();
    const int32_t landNumber = std::as_const(*context.player).coreInfo->landProgress->landNumber;
    const CurrencyAmount* reward = context.Config().GetRewardKeyCurrencyAmount(rewardKey, landNumber);
    rewardParent->SetActive(reward != nullptr);
    if (reward) rewardDisplay->ShowCurrency(*reward, {.usePlusSign = true, .showSingleAmount = true});
}

void SpecialLandFeatureView::Refresh() {
    const GlobalContext& context = shownLand.Context();
    ShowBuildButton(!price.empty() && !shownLand.ProgressOf(*feature));
    buildButton->SetInteractable(
        context.playerCurrencyService->HasEnoughCurrency(*std::as_const(*context.player).coreInfo, price));
}
void SpecialLandFeatureView::ShowBuildButton(bool on) {
    buildButtonParent->SetActive(on);
}

// ---- The land

void SpecialLandView::Init(const ShownLand& shownLand, const SpecialLandMetaGameTemplate& event,
                           Callback<const LandFeatureTemplate&> onPressed) {
    land->Init(shownLand, false);
    for (const auto& view : std::exchange(specialLandFeatureViews, {})) view->object->Destroy();
    const Object* prefab = shownLand.Context().prefabPool->LoadPrefab(GameConfigConstants::SpecialLandFeaturePath);
    if (!prefab) return;
    for (const LandFeatureTemplate& feature : shownLand.Land().landFeatures) {
        const LandFeatureView* building = land->GetLandFeatureView(feature.id.str());
        if (!building) continue;
        auto* view = Instantiate<SpecialLandFeatureView>(*prefab, offers.get());
        const Vec2 place = building->GetAnchorPositions({0.5f, 0});
        view->object->SetAnchors(place, place);
        view->Init(shownLand, feature, event, onPressed);
        specialLandFeatureViews.push_back(view);
    }
}

void SpecialLandView::Refresh() {
    if (land->IsUpgrading()) return;
    for (const auto& view : specialLandFeatureViews) view->Refresh();
}

void SpecialLandView::Upgrade(const std::string& landFeatureId, Action whenBuilt) {
    for (const auto& view : specialLandFeatureViews) view->ShowBuildButton(false);
    land->Upgrade(landFeatureId, {this, [this, whenBuilt = std::move(whenBuilt)] {
                                      Refresh();
                                      whenBuilt();
                                  }});
}
