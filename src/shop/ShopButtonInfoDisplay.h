// The shop's button on the bar of pages: a flag while there are offers, and a dot while a video pays. Not while the
// shop is shown, which tells it itself.
#pragma once

#include "ui/DialogOpener.h"

class ShopButtonInfoDisplay final : public DialogOpener {
    UI_COMPONENT(ShopButtonInfoDisplay, DialogOpener)
public:
    void Refresh() override;

protected:
    void InitDialogOpener() override { Refresh(); }

private:
    bool HasOffers() const;
    bool HasVideos() const;

    Ref<Object> bundleActiveObject, notificationObject;
};
