// A new land has brought new colours for the merge board. The player has them at once, and learns where to change them.
#pragma once

#include "schema/forward.h"
#include "ui/FeatureUnlockedDialog.h"

class Image;

class MergeGridColorSetUnlockedDialog final : public FeatureUnlockedDialog {
    UI_COMPONENT(MergeGridColorSetUnlockedDialog, FeatureUnlockedDialog)
public:
    // Takes the colours that this land unlocks. Null: it has none, and nothing opens.
    static MergeGridColorSetUnlockedDialog* ShowForLand(GlobalContext& context, int landNumber);

private:
    void Init(const LandGridColorsSetTemplate& set);

    Ref<Image> gridColor1, gridColor2;
};
