// One offer's icon, for any list of icons. It comes and goes with the offer, and tells how long that still lasts.
//
//     icon->Init(context, *bundle);  // destroys the icon of a bundle that has no picture or is not for the shop
#pragma once

#include "engine/template/Fields.h"
#include "schema/shop.h"

class EndTimeDisplay;
class GlobalContext;
class ListItemAnimator;

class BundleIconButton final : public Component {
    UI_COMPONENT(BundleIconButton, Component)
public:
    void Init(GlobalContext& context, const BundleProduct& offered);

protected:
    void OnFrame(float seconds) override;

private:
    void SetVisible(bool on);
    void ShowRemainingTime();
    void OpenBundlePopup();

    Ref<Animator> animator;
    Ref<ListItemAnimator> listItemAnimator;
    Ref<Image> icon;
    Ref<CustomButton> button;
    Optional<Text> bundleNameText;
    Optional<EndTimeDisplay> endTimeDisplay;

    Ref<GlobalContext> globalContext;
    Shared<BundleProduct> bundle;  // a copy: the configuration may be replaced
    bool visible = true;
};
