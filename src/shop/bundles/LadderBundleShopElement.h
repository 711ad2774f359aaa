// The running ladder among the shop's offers.
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "schema/events.h"

class EndTimeDisplay;
class GlobalContext;

class LadderBundleShopElement final : public Component {
    UI_COMPONENT(LadderBundleShopElement, Component)
public:
    void Init(GlobalContext& context, const LadderMetaGameTemplate& event, Action whenOver);
    static void ShowRunning(GlobalContext& context, const Template<LadderBundleShopElement>& ladderTemplate,
                            Object& parent, const Action& whenOneIsOver);

private:
    void OpenLadder();

    Ref<Image> bundleImage;
    Ref<Text> nameText;
    Ref<EndTimeDisplay> endTimeDisplay;

    Ref<GlobalContext> globalContext;
    Shared<LadderMetaGameTemplate> ladder;
};
