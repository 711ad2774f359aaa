#include "game/lands/LandItemView.h"

#include "engine/ui/Widgets.h"
#include "game/lands/LandLook.h"

UI_TEMPLATE(LandItemView, landItemParentObj, image)

void LandItemView::Init(const ShownLand& land, const LandItemTemplate& landItem) {
    shownLand = land;
    item = &landItem;
    Refresh();
}

std::string_view LandItemView::RequiredFeature() const {
    return item->requiredFeature;
}

LandItemView::Building LandItemView::RequiredBuilding() const {
    if (item->requiredFeature.empty()) return {};
    const LandFeatureTemplate* feature = shownLand.Land().GetLandFeatureById(item->requiredFeature);
    const LandFeatureProgressTO* progress = feature ? shownLand.ProgressOf(*feature) : nullptr;
    return progress ? Building{progress->levelNumber, progress->destroyed} : Building{-1, false};
}

void LandItemView::Refresh() {
    const Building building = RequiredBuilding();
    currentLevelNumber = -1;
    for (size_t i = 0; i < item->levels.size(); ++i) {
        if (item->levels[i].requiredFeatureMinLevel <= building.level) currentLevelNumber = static_cast<int>(i);
    }
    image->SetEnabled(false);
    landItemParentObj->DestroyChildren();
    if (currentLevelNumber < 0) return;
    const LandItemLevel& level = item->levels[static_cast<size_t>(currentLevelNumber)];
    if (level.assetName.empty() || (level.hideWhenDestroyed && building.destroyed)) return;
    const LandTemplate& land = shownLand.Land();
    LandFeatureViewSizer::SetSize(*object, item->anchorPoint,
                                  {static_cast<float>(land.width), static_cast<float>(land.height)},
                                  {static_cast<float>(item->xPosition), static_cast<float>(item->yPosition)},
                                  {static_cast<float>(level.spriteWidth), static_cast<float>(level.spriteHeight)});
    ShowLandLook(shownLand.Context(),
                 {level.assetMode, land.spritesheet.str(), level.assetName.str(), "Lands/LandItems/"}, *image,
                 *landItemParentObj);
}
