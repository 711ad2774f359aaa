#include "game/board/view/MergeItemCooldownDisplay.h"

#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "app/TimeFormatHelper.h"
#include "engine/ui/Widgets.h"

UI_TEMPLATE(MergeItemCooldownDisplay, cooldownIndicatorFill, timeText)

void MergeItemCooldownDisplay::Init(GlobalContext& context, int64_t cooldownStartTime, int64_t cooldownEndTime,
                                    Action whenEnded) {
    globalContext = &context;
    startTime = cooldownStartTime;
    endTime = cooldownEndTime;
    onCooldownEnd = std::move(whenEnded);
    shownSeconds = -1;
    object->SetActive(true);
    OnFrame(0);
}

void MergeItemCooldownDisplay::Finish() {
    onCooldownEnd = {};
    object->SetActive(false);
}

void MergeItemCooldownDisplay::OnFrame(float) {
    if (!globalContext) return;
    const int64_t left = endTime - globalContext->serverTime->NowMs();
    if (left < 0) {  // by then it is over for MergeItemService, too
        const Action ended = std::exchange(onCooldownEnd, {});
        Finish();
        return ended();
    }
    cooldownIndicatorFill->SetFill(static_cast<float>(left) / static_cast<float>(endTime - startTime));
    const int64_t seconds = (left + 999) / 1000;
    if (seconds == std::exchange(shownSeconds, seconds)) return;
    timeText->SetText(
        TimeFormatHelper::FormatRemainingTime(endTime, *globalContext->serverTime, *globalContext->localisation));
}
