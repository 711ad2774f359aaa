#include "ui/widgets/displays/TimeDisplays.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "app/TimeFormatHelper.h"
#include "engine/ui/Widgets.h"
#include "ui/widgets/UILabelConstants.h"

UI_TEMPLATE(EndTimeDisplay, endTimeText, endTimeFormat, timeEndedString, useDefaultEndTimeFormat,
            useDefaultTimeEndedString, numTimeUnitsToShow, m_On)
UI_TEMPLATE(TimerSlider, slider, timerText, formatText)

namespace {

int64_t WholeSeconds(int64_t ms) {  // rounded up
    return ms / 1000 + (ms % 1000 > 0);
}

std::string Remaining(int64_t endTime, const GlobalContext& context, const std::string& format, int units = 2) {
    const std::string time =
        TimeFormatHelper::FormatRemainingTime(endTime, *context.serverTime, *context.localisation, units);
    return format.empty() ? time : FormatText(format, {time});
}

}  // namespace

// ---- Countdown

void EndTimeDisplay::OnCreated() {
    if (Text* label = endTimeText.get()) label->SetText("");
}

void EndTimeDisplay::Init(int64_t newEndTime, GlobalContext& context, bool setVisible) {
    globalContext = &context;
    const LocalisationRepository& texts = *context.localisation;
    if (useDefaultEndTimeFormat) endTimeFormat = texts.GetTranslation(UILabelConstants::Standard_EndsIn);
    if (useDefaultTimeEndedString) timeEndedString = texts.GetTranslation(UILabelConstants::Standard_Ended);
    if (setVisible) m_On = true;
    ResetEndTime(newEndTime);
}

void EndTimeDisplay::ResetEndTime(int64_t newEndTime) {
    endTime = newEndTime;
    if (!IsInitialized()) return;
    timerReachedZero = RemainingMs() <= 0;  // one that is over already is not reported
    ShowTime(RemainingMs());
}

void EndTimeDisplay::SetOn(bool on) {
    if (on == m_On) return;
    m_On = on;
    if (Text* label = endTimeText.get(); label && !on) label->SetText("");
    if (on && IsInitialized()) ShowTime(RemainingMs());
}

void EndTimeDisplay::SetEndTimeFormatText(std::string format) {
    endTimeFormat = std::move(format);
    useDefaultEndTimeFormat = false;
    if (IsInitialized()) ShowTime(RemainingMs());
}
void EndTimeDisplay::SetTimeEndedString(std::string text) {
    timeEndedString = std::move(text);
    useDefaultTimeEndedString = false;
    if (IsInitialized()) ShowTime(RemainingMs());
}

int64_t EndTimeDisplay::RemainingMs() const {
    return endTime - globalContext->serverTime->NowMs();
}

void EndTimeDisplay::ShowTime(int64_t remainingMs) {
    lastFrameRemainingTimeSeconds = WholeSeconds(remainingMs);
    Text* label = endTimeText.get();
    if (!label || !m_On) return;
    const int units = numTimeUnitsToShow < 1 ? 2 : numTimeUnitsToShow;
    label->SetText(remainingMs < 1 ? timeEndedString : Remaining(endTime, *globalContext, endTimeFormat, units));
}

void EndTimeDisplay::UpdateEndTime() {
    if (!IsInitialized()) return;
    const int64_t remainingMs = RemainingMs();
    if (WholeSeconds(remainingMs) != lastFrameRemainingTimeSeconds) ShowTime(remainingMs);
    if (remainingMs > 0 || timerReachedZero) return;
    timerReachedZero = true;
    onTimeEnded();
}

void EndTimeDisplay::OnFrame(float) {
    if (m_On) UpdateEndTime();
}

// ---- Bar

void TimerSlider::OnCreated() {
    slider->SetRange(0, 1);
    slider->SetWithoutSmoothing(1);
}

void TimerSlider::Reset(int64_t newStartTime, int64_t newEndTime, Action whenReached) {
    startTime = newStartTime;
    endTime = newEndTime;
    run.onTimerReachedZero = std::move(whenReached);
    shownSeconds = -1;
    slider->SetWithoutSmoothing(PartLeft());
    Show();
}

float TimerSlider::PartLeft() const {
    const int64_t left = endTime - globalContext->serverTime->NowMs();
    if (left <= 0 || endTime <= startTime) return 0;
    return static_cast<float>(std::min(1.0, static_cast<double>(left) / static_cast<double>(endTime - startTime)));
}

void TimerSlider::Show() {
    const int64_t seconds = std::max<int64_t>(0, WholeSeconds(endTime - globalContext->serverTime->NowMs()));
    Text* label = timerText.get();
    if (!label || seconds == shownSeconds) return;
    shownSeconds = seconds;
    label->SetText(Remaining(endTime, *globalContext, formatText));
}

void TimerSlider::OnFrame(float) {
    if (!globalContext || endTime == 0) return;
    const float left = PartLeft();
    slider->SetValue(left);
    Show();
    if (left <= 0) std::exchange(run.onTimerReachedZero, {})();
}
