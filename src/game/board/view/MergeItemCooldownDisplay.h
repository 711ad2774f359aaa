// The ring that runs out while something on the board has to wait, with the time that is left.
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"

class GlobalContext;

class MergeItemCooldownDisplay final : public Component {
    UI_COMPONENT(MergeItemCooldownDisplay, Component)
public:
    // Shown until the end; both in milliseconds of the server's clock. The action runs once it is hidden again.
    void Init(GlobalContext& context, int64_t cooldownStartTime, int64_t cooldownEndTime, Action onCooldownEnd);
    void Finish();  // hides it without running the action
    bool isActive() const { return object->IsActive(); }

protected:
    void OnFrame(float seconds) override;

private:
    Ref<Image> cooldownIndicatorFill;
    Ref<Text> timeText;

    Ref<GlobalContext> globalContext;
    int64_t startTime = 0, endTime = 0, shownSeconds = -1;
    Action onCooldownEnd;
};
