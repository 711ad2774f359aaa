// The picture of an event's land. Over each building that the player has not bought yet stands what it costs and what
// it brings. It is the root of the land's template; the part `specialLand` of the theme has all but the scene.
#pragma once

#include "engine/template/Fields.h"
#include "game/lands/ShownLand.h"
#include "model/PlayerCurrencyService.h"
#include "schema/events.h"

class CurrencyDisplay;
class LandFeatureView;
class LandView;

// A building's offer.
class SpecialLandFeatureView final : public Component {
    UI_COMPONENT(SpecialLandFeatureView, Component)
public:
    void Init(const LandFeatureView& view, const SpecialLandMetaGameTemplate& event,
              Callback<const LandFeatureTemplate&> onPressed);
    void Refresh();  // gone once it is built, and grey while the player cannot pay
    void ShowBuildButton(bool on);

private:
    void ShowReward(const std::string& rewardKey);
    void OnPressed() { onPressed(*building.feature); }

    Ref<Object> buildButtonParent, rewardParent;
    Ref<CustomButton> buildButton;
    Ref<CurrencyDisplay> priceDisplay, rewardDisplay;

    ShownBuilding building;
    CurrencyList price;
    Callback<const LandFeatureTemplate&> onPressed;
};

class SpecialLandView final : public Component {
    UI_COMPONENT(SpecialLandView, Component)
public:
    // `onPressed` is also called for buildings that the player cannot pay for, to say so.
    void Init(const ShownLand& land, const SpecialLandMetaGameTemplate& event,
              Callback<const LandFeatureTemplate&> onPressed);
    void Refresh();
    void EndOffers();
    void Upgrade(const std::string& landFeatureId, Action whenBuilt);  // until then there are no offers

private:
    Ref<LandView> land;
    Ref<Object> offers;

    std::vector<Ref<SpecialLandFeatureView>> specialLandFeatureViews;
};
