// The album's button on the main screen, with how many cards are new.
#pragma once

#include "ui/FeatureDialogOpener.h"

class CollectionsDialogOpener final : public FeatureDialogOpener {
    UI_COMPONENT(CollectionsDialogOpener, FeatureDialogOpener)
public:
    static int GetNumNotifications(GlobalContext& context);

private:
    bool IsUnlocked() const override;
    int CountNotifications() const override { return GetNumNotifications(*globalContext); }
    void OnButtonClicked() override;
};
