// One of the colour sets for the merge board. Those of later lands say which land brings them.
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "schema/forward/config.h"
#include "schema/forward/lands.h"
#include "schema/player.h"

class GlobalContext;
class LockedGraphicChanger;

class GridColorSwatch final : public Component {
    UI_COMPONENT(GridColorSwatch, Component)
public:
    void Init(const LandGridColorsSetTemplate& set, const GlobalContext& context, Callback<int> onChosen);
    void ShowAsSelectedColor(bool selected);
    int colorSetTemplateId() const { return setId; }

private:
    Ref<Image> colorImage, groundImage;  // a cell on what lies between the cells
    Ref<LockedGraphicChanger> lockedGraphicChanger;
    Ref<Text> unlockLevelText;
    Ref<Object> selectedIndicator;
    Ref<CustomButton> button;

    int setId = 0;
};
