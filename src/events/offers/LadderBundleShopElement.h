// The running ladder among the shop's offers.
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "schema/events.h"

class CustomButton;
class EndTimeDisplay;
class GlobalContext;
class Image;
class Text;

class LadderBundleShopElement final : public Component {
    UI_COMPONENT(LadderBundleShopElement, Component)
public:
    void Init(GlobalContext& context, const LadderMetaGameTemplate& event);
    static void ShowRunning(GlobalContext& context, const Template<LadderBundleShopElement>& ladderTemplate,
                            Object& parent);

private:
    void OpenLadder();
    void Disappear();

    Ref<Image> bundleImage;
    Ref<Text> nameText, adText;
    Ref<EndTimeDisplay> endTimeDisplay;
    Ref<CustomButton> openButton;

    Ref<GlobalContext> globalContext;
    Shared<LadderMetaGameTemplate> ladder;
};
