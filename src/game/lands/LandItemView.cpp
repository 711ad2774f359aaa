#include "game/lands/LandItemView.h"

#include "engine/ui/Widgets.h"
#include "game/lands/LandLook.h"

UI_TEMPLATE(LandItemView, landItemParentObj, image)

void LandItemView::Init(const ShownLand& land, const LandItemTemplate& landItem) {
    shownLand = land;
    item = &landItem;
    Refresh();
}

BuildingState LandItemView::RequiredBuilding() const {
    if (item->requiredFeature.empty()) return {.level = 0};
    const LandFeatureTemplate* feature = shownLand.Land().GetLandFeatureById(item->requiredFeature);
    return feature ? shownLand.StateOf(*feature) : BuildingState();
}

void LandItemView::Refresh() {
    const BuildingState building = RequiredBuilding();
    currentLevelNumber = -1;
    for (size_t i = 0; i < item->levels.size(); ++i) {
        if (item->levels[i].requiredFeatureMinLevel <= building.level) currentLevelNumber = static_cast<int>(i);
    }
    image->SetEnabled(false);
    landItemParentObj->DestroyChildren();
    if (currentLevelNumber < 0) return;
    const LandItemLevel& level = item->levels[currentLevelNumber];
    if (level.assetName.empty() || (level.hideWhenDestroyed && building.destroyed)) return;
    const LandTemplate& land = shownLand.Land();
    LandFeatureViewSizer::SetSize(*object, item->anchorPoint, Pixels(land.width, land.height),
                                  Pixels(item->xPosition, item->yPosition),
                                  Pixels(level.spriteWidth, level.spriteHeight));
    ShowLandLook(shownLand, level.assetMode, level.assetName.str(), "Lands/LandItems/", *image, *landItemParentObj);
}
