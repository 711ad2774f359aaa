// What a label or a bar shows of a time on the server's clock.
//
//     endTimeDisplay: EndTimeDisplay
//       endTimeText: text style=caption
//
//     endTimeDisplay->Init(event.endTimeMs, context);
//     endTimeDisplay->onTimeEnded.Add<&EventPopup::OnEnded>(this);
#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Fresh.h"
#include "engine/template/Fields.h"
#include "ui/ContextUser.h"
#include "ui/widgets/displays/SmoothedSlider.h"

class GlobalContext;

// "Ends in 2h 5m", then "Over". Times are Unix milliseconds of the server.
class EndTimeDisplay : public Component {
    UI_COMPONENT(EndTimeDisplay, Component)
public:
    Event<> onTimeEnded;  // once, and only when it is seen to end

    void Init(int64_t endTime, GlobalContext& context, bool setVisible = true);  // not visible: on or off as before
    bool IsInitialized() const { return bool(globalContext); }
    void ResetEndTime(int64_t endTime);
    bool IsOn() const { return m_On; }
    void SetOn(bool on);                            // off: the label is empty
    void SetEndTimeFormatText(std::string format);  // "Ends in {0}"; empty: only the time
    void SetTimeEndedString(std::string timeEndedString);
    void UpdateEndTime();

protected:
    void OnCreated() override;
    void OnFrame(float seconds) override;

private:
    void ShowTime(int64_t remainingMs);
    int64_t RemainingMs() const;

    Optional<Text> endTimeText;
    std::string endTimeFormat, timeEndedString;
    bool useDefaultEndTimeFormat = true, useDefaultTimeEndedString = true;
    int numTimeUnitsToShow = 2;
    bool m_On = true;

    Ref<GlobalContext> globalContext;
    int64_t endTime = 0, lastFrameRemainingTimeSeconds = 0;
    bool timerReachedZero = false;
};

// A bar that empties until the end.
class TimerSlider : public Component, public ContextUser {
    UI_COMPONENT(TimerSlider, Component)
public:
    void Reset(int64_t startTime, int64_t endTime, Action onTimerReachedZero = {});
    void SetFormatText(std::string text) { formatText = std::move(text); }  // with {0} for the time

protected:
    void OnCreated() override;
    void OnFrame(float seconds) override;

private:
    float PartLeft() const;
    void Show();

    Ref<SmoothedSlider> slider;
    Optional<Text> timerText;
    std::string formatText;

    struct Running {
        Action onTimerReachedZero;
    };
    Fresh<Running> run;
    int64_t startTime = 0, endTime = 0, shownSeconds = -1;
};
