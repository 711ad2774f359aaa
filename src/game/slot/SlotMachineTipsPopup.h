// The help popup of the slot machine: how it works, what wins, and every line that pays.
#pragma once

#include "engine/template/Fields.h"
#include "schema/forward/slot.h"
#include "ui/UIPopup.h"

class SlotMachineTipsResult final : public Component {
    UI_COMPONENT(SlotMachineTipsResult, Component)
public:
    void ShowSlotResult(GlobalContext& context, const ResultWeighting& result);

private:
    Ref<Text> title;
    std::vector<Ref<Image>> slotImages;
};

class SlotMachineTipsPopup final : public UIPopup {
    UI_COMPONENT(SlotMachineTipsPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/MetaGame/SlotMachine/SlotMachineTips";

    void Init();

private:
    Template<SlotMachineTipsResult> resultTemplate;
    Ref<Object> resultTipParent, autoSpinTip, betTip;
};
