// The land page: the player's land with what stands on it.
#pragma once

#include "ui/MainDialogPage.h"

class Text;

class LandViewPage : public MainDialogPage {
    UI_COMPONENT(LandViewPage, MainDialogPage)
public:
    void InitPage() override;

protected:
    void OnPageActive() override { ShowLand(); }

private:
    void ShowLand();
    void ShowFeature(const LandTemplate& land, const LandFeatureTemplate& feature);

    Ref<Object> landParent;
    Ref<Text> landName;
};
