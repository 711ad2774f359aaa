// Tells that there are chests and cards from now on. Its icon flies to the album's button, which appears just then.
#pragma once

#include "ui/FeatureUnlockedDialog.h"

class CollectionsUnlockedDialog final : public FeatureUnlockedDialog {
    UI_COMPONENT(CollectionsUnlockedDialog, FeatureUnlockedDialog)
protected:
    FeatureDialogOpener* NewButton() const override;
};
