// A decoration of a land: sails that turn, smoke over a chimney. What it looks like follows the level of its building.
#pragma once

#include "engine/template/Fields.h"
#include "game/lands/ShownLand.h"

class LandItemView final : public Component {
    UI_COMPONENT(LandItemView, Component)
public:
    void Init(const ShownLand& land, const LandItemTemplate& item);
    void Refresh();
    int CurrentLevelNumber() const { return currentLevelNumber; }  // among the item's own; -1: nothing is shown

private:
    BuildingState RequiredBuilding() const;

    Ref<Object> landItemParentObj;
    Ref<Image> image;

    ShownLand shownLand;
    const LandItemTemplate* item = nullptr;  // of the land that is shown, which keeps it
    int currentLevelNumber = -1;
};
