// All buildings of the player's land in a list: what each is, what it becomes, and what that costs.
//
//     rootUI->Open<BuildPopup>(Callback<const LandFeatureTemplate&>::To<&LandViewPage::Build>(this));
#pragma once

#include "engine/draw/Font.h"
#include "engine/template/Fields.h"
#include "game/lands/ShownLand.h"
#include "ui/RootUI.h"

class GraphicChanger;
class SpriteOverrider;

class BuildPopupFeature final : public Component {
    UI_COMPONENT(BuildPopupFeature, Component)
public:
    void Init(const ShownBuilding& shown, Callback<const LandFeatureTemplate&> onPressed);
    void Refresh();
    void UpgradeFeature() { onPurchase(*building.feature); }  // or repair it
    CustomButton& PurchaseButton() const { return *m_PurchaseButton; }
    const ShownBuilding& Building() const { return building; }

protected:
    void OnCreated() override;

private:
    void ShowPictures(int built, bool destroyed);
    void ShowLevel(int level, Image& image) const;
    void ShowItems(int level, Image& picture) const;
    void ShowPrice(bool complete);

    Ref<CustomButton> m_PurchaseButton;
    Ref<GraphicChanger> featureDestroyedGraphicChanger, completeGraphicChanger, ownedAndUpgradableGraphicChanger;
    Ref<Text> costText, originalCostText;
    Ref<Image> singleImage, currentLevelImage, nextLevelImage;
    std::vector<Ref<SpriteOverrider>> initialBuildIndicators;   // a star for each level
    std::vector<Ref<SpriteOverrider>> initialBuildIndicators2;  // and what connects two of them
    StyleRef standardCurrencyRedMaterial;

    ShownBuilding building;
    Callback<const LandFeatureTemplate&> onPurchase;
};

class BuildPopup final : public UIPopup, public ICurrencyChangeListener {
    UI_COMPONENT(BuildPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/BuildPopup";

    void Close() override;
    void PlayerCurrencyChanged(CurrencyType) override { Refresh(); }

    void Init(const Callback<const LandFeatureTemplate&>& onPressed);
    void Refresh();
    BuildPopupFeature* GetLandFeatureElement(const std::string& landFeatureId) const;
    BuildPopupFeature* FirstToBuild() const;  // null: all is complete

    static constexpr const char* kId = "BuildPopup";

private:
    Ref<Object> featureViewParent;
    Template<BuildPopupFeature> featureTemplate;

    std::vector<Ref<BuildPopupFeature>> featureViews;
};
