// Tells that there are chests and cards from now on. Its icon flies to the album's button, which appears just then.
#pragma once

#include "ui/FeatureUnlockedDialog.h"

class CollectionsDialogOpener;

class CollectionsUnlockedDialog final : public FeatureUnlockedDialog {
    UI_COMPONENT(CollectionsUnlockedDialog, FeatureUnlockedDialog)
protected:
    void OnInit() override;
    Object* FeatureButton() const override;

private:
    CollectionsDialogOpener* VisibleOpener() const;  // null: the page that has it is not shown
};
