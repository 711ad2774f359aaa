// The button on a building of the player's land, with the price of its next step in a bubble above it.
#pragma once

#include "engine/draw/Font.h"
#include "engine/draw/Sprite.h"
#include "engine/template/Fields.h"
#include "game/lands/ShownLand.h"

class GraphicChanger;
class LandFeatureView;
class SpriteOverrider;

class LandBuildButton final : public Component {
    UI_COMPONENT(LandBuildButton, Component)
public:
    void Init(const LandFeatureView& view, Callback<const LandFeatureTemplate&> onClicked);
    void Refresh();
    void RefreshBuildPrice();

    void ShowPopup();
    void HidePopup();

    const ShownBuilding& Building() const { return building; }
    CustomButton& GetBuildButton() const { return *buildButton; }
    CustomButton& PriceButton() const { return *buildingPopupBoxButton; }  // does the same
    void BeginWork();  // while the building is built or repaired, taps pay for nothing
    void EndWork();

protected:
    void OnCreated() override;

private:
    void OnClicked();
    void OnPopupAnimationEnd();
    void StandBesideColumns();

    Ref<CustomButton> buildButton, buildingPopupBoxButton;
    Ref<SimpleAnimation> buildButtonAnimator,
        popupAnimator;  // each appears with its first clip and goes with the second
    Ref<Object> buildingPopupBox, priceTip;
    Ref<Text> priceText, originalPriceText;
    Ref<GraphicChanger> discountGraphicChanger, buttonGreyer;
    Ref<Image> currentButtonImage;
    Sprite fixButtonSprite, buildButtonSprite;
    StyleRef standardCurrencyRedMaterial, standardCurrencyYellowMaterial;
    std::vector<Ref<SpriteOverrider>> initialBuildIndicators;  // a star for each level
    Vec2 defaultAnchoredPositionsOnLandFeature{0.5f, 0.5f};

    ShownBuilding building;
    Callback<const LandFeatureTemplate&> onBuildButtonClicked;
    bool isPopupShowing = false, isAtWork = false;
};
