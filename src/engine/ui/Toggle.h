// A switch: its knob slides from one end to the other, and `onLook` lies over the look of the one that is off.
#pragma once

#include "engine/ui/Button.h"

class Toggle : public CustomButton {
    UI_COMPONENT(Toggle, CustomButton)
public:
    Event<bool> onChanged;

    bool IsOn() const { return on; }
    void SetOn(bool value);
    void SetOnSilently(bool value);

    void OnPointerClick(PointerEvent& event) override;

protected:
    void OnEnabled() override;

private:
    Routine Slide();
    void Show(float part);

    Optional<Object> knob, onLook;
    bool on = false;

    struct Running {
        float shown = 0;  // 0: off, 1: on
        RoutineHandle sliding;
    };
    Fresh<Running> run;
};
