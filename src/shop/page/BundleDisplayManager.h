// The offers' button beside the events. It is there while the shop has an offer, and counts down to the end of the one
// that is over first.
#pragma once

#include "ui/DialogOpener.h"

class TimerSlider;

class BundleDisplayManager final : public DialogOpener {
    UI_COMPONENT(BundleDisplayManager, DialogOpener)
public:
    void Refresh() override;  // time, lands and purchases change what there is

private:
    void InitDialogOpener() override;
    void GoToOffers();

    Ref<Image> iconImage;
    Ref<Text> saleText;
    Ref<TimerSlider> timeSlider;
};
