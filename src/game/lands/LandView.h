// The picture of a land: its scene with the buildings as they stand, decorations that follow them, and what only a
// complete land has. It is the root of the land's template, which holds the scene; the part `land` of the theme has the
// rest. Screens show lands through a LandViewController.
//
//     const Rect target = controller->View()->GetLandFeaturePosition(featureId);   // world units
//     controller->View()->ShowLandFeatureIcons(*icon.Prototype(), {this, [this](const std::string& id) { Attack(id);
//     }});
#pragma once

#include "game/lands/LandFeatureIcon.h"
#include "game/lands/LandFeatureView.h"
#include "ui/widgets/lists/ScrollItemManager.h"

class CompleteLandItemView;
class GraphicChanger;

struct TargetIconOptions {
    bool showIconIfEmpty = false;  // a large one where nothing is built
    bool shakeLandFeatureOnClicked = false;
    bool showIconsOnNoFeatures = false;  // also on buildings that do not stand yet
};

class LandView final : public Component {
    UI_COMPONENT(LandView, Component)
public:
    void Init(const ShownLand& land, bool showTargetIconsBehindTargetFX);  // a further call shows it anew
    void RefreshLandComplete();
    const ShownLand& Shown() const { return shownLand; }
    bool ResizesToFitMinWidth() const { return resizeToFitMinWidth; }

    static constexpr float kWidth = 1440, kHeight = 1920;  // in which items of complete lands are placed

    // ---- Building. For a building that the land does not have, the action runs at once.
    void Upgrade(const std::string& landFeatureId, Action whenBuilt);
    void FixLandFeature(const std::string& landFeatureId, bool byPet, Action whenFixed);
    bool IsUpgrading() const;
    void ReceiveAttack(const std::string& landFeatureId);

    // ---- Where things are. For an unknown building, or none, it is the middle of the screen.
    LandFeatureView* GetLandFeatureView(std::string_view landFeatureId) const;
    const std::vector<Ref<LandFeatureView>>& LandFeatureViews() const { return landFeatureViews; }
    Rect GetLandFeaturePosition(const std::string& landFeatureId) const;  // world units
    LandPoint GetLandFeaturePosition3D(const std::string& landFeatureId) const;
    LandPoint GetRaidTargetPosition3D(Rect worldRect) const;
    void SetCovered(Rect world) { covered = world; }  // buildings whose middle lies there count as standing above it

    void SetCompleteLandItemViewVisibility(bool visible);
    void SetLight(Color light);  // icons to choose from stay bright
    void InsertObjectIntoLandView(Object& inserted, const std::string& appearBehindLandFeatureId);

    // ---- Icons to choose from: src/game/lands/LandViewIcons.cpp. Each template has its own LandFeatureIcon.
    void ShowLandFeatureIcons(const Object& iconTemplate, Callback<const std::string&> onClicked,
                              TargetIconOptions options = {});  // the empty id: where nothing is built
    void ShowRaidIconsOnRaidPoints(const Object& iconTemplate, Callback<LandFeatureIcon&> onClicked);
    // Does what a tap on the building's icon does, as fingers go for the building; of two the nearer one counts.
    void ChooseBuildingAt(Vec2 world);
    void FreezeLandFeatureIcons();
    void UnfreezeLandFeatureIcons();
    void HideLandFeatureIcons(bool animate);
    bool IsShowingLandFeatureIcons() const;
    std::vector<Ref<LandFeatureIcon>> GetAllLandFeatureIcons() const;  // the shown ones

private:
    void CreateFeatures(bool showTargetIconsBehindTargetFX);
    void CreateItems();
    void TakePlacedCompleteItems();
    void CreateCompleteLandItems();
    Action ThenRefreshLandComplete(Action then);

    void UseIconTemplate(const Object& iconTemplate);
    LandFeatureIcon* CreateIcon();
    std::vector<Ref<LandFeatureView>> FeaturesToMark(bool unbuiltToo) const;
    Routine ShowIconsOneByOne();
    Routine ShowRaidIcons(Callback<LandFeatureIcon&> onClicked);
    void ShowNoFeatureIcon(Callback<const std::string&> onClicked);
    void PlaceTargetIcon(LandFeatureIcon& icon, const LandFeatureView& feature) const;
    Rect PlaceOf(const LandFeatureView& feature) const;
    void HideOtherIcons(const LandFeatureIcon& chosen);

    // From back to front. Damage smokes in a layer of its own where icons must lie over the buildings.
    Ref<Object> landFeatureParent, destroyedFeatureFXParent, buildAnimationParent, landFeatureIconParent;
    Optional<Object> inFront;  // of the scene: what falls or flies before the buildings
    Optional<GraphicChanger> completeGraphicChanger;
    std::vector<Optional<Object>> hideDuringRaid;
    std::vector<Optional<CompleteLandItemView>> completeLandItemViewsToInit;
    bool autoScaleCompleteLandViewsToInit = false;
    bool resizeToFitMinWidth = false;
    bool isUnderWater = false;  // where nothing burns

    ShownLand shownLand;
    std::vector<Ref<LandFeatureView>> landFeatureViews;  // in the land's order
    std::vector<Ref<LandItemView>> landItemViews;
    std::vector<Ref<CompleteLandItemView>> completeLandItemViews;
    bool haveShownCompleteViews = false;
    Rect covered;

    Ref<const Object> featureIconPrefab;  // the template of these:
    ScrollItemManager<LandFeatureIcon> featureIcons;
    Ref<LandFeatureIcon> noFeatureIcon;
    RoutineHandle showingIcons;
};
