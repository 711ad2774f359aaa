// A new land has brought new colours for the merge board. The player has them at once, and learns where to change them.
#pragma once

#include "schema/forward/lands.h"
#include "ui/FeatureUnlockedDialog.h"

class MergeGridColorSetUnlockedDialog final : public FeatureUnlockedDialog {
    UI_COMPONENT(MergeGridColorSetUnlockedDialog, FeatureUnlockedDialog)
public:
    static constexpr const char* kTemplate = "UI/FeatureUnlockedDialogs/GridColorSetUnlockedDialog";

    void Init(const LandGridColorsSetTemplate& set);

    // Takes the colours. Null: that is not possible, and nothing opens.
    static MergeGridColorSetUnlockedDialog* Show(GlobalContext& context, int32_t colorSetId);

private:
    Ref<Image> gridColor1, gridColor2;
};
