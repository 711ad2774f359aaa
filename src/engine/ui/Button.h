// The button. A disabled one raises onDisabledClick in place of onClick.
//
//     useButton: button click=Use                          in the template: an operation that UI_CALLS names
//     useButton->SetAction<&WarrantPopup::Use>(this);      in code, where it changes or comes from outside
#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Fresh.h"
#include "engine/sound/Sounds.h"
#include "engine/ui/Control.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Widgets.h"

enum class ButtonState : uint8_t { Normal, Highlighted, Pressed, Selected, Disabled };
// The state that screens are told of: a selected button counts as normal.
enum class ButtonSelectionState : uint8_t { Normal, Highlighted, Pressed, Disabled, DisabledPressed };

class CustomButton : public Control, public PointerHandler, public HoverHandler {
    UI_COMPONENT(CustomButton, Control)
public:
    Event<> onClick;
    Event<> onDisabledClick;
    Event<ButtonSelectionState> onStateChanged;

    template <auto Method, class C>
    void SetAction(C* owner) {  // replaces all click listeners
        onClick.Set(Action::To<Method>(owner));
    }
    void SetAction(Action action) { onClick.Set(std::move(action)); }
    void SetLabelText(std::string text);  // when it has a label
    Text* ButtonLabel() const { return label.get(); }
    void SetSelected(bool on);  // a tab that is open, say
    ButtonState State() const { return run.state; }

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;

    float pressedScale = 0.94f;  // it gives way by that much; 1: not at all
    Sound clickSound;

protected:
    // Shows the state and reports it. A derived class may show it in another way.
    virtual void ChangeState(ButtonState state, bool instant);
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnInteractableChanged() override { UpdateState(false); }

    Optional<Text> label;

private:
    friend class TemplateBuilder;
    void UpdateState(bool instant);
    Routine GiveWay(float scale);

    struct Press {
        int pointer;
        bool hasLeft = false;  // held, but no longer over it
    };
    Press* PressOf(int pointer);

    struct Running {
        ButtonState state = ButtonState::Normal;
        std::vector<Press> presses;  // several fingers may hold it
        bool over = false, selected = false;
        RoutineHandle moving;
    };
    Fresh<Running> run;

    std::string click;             // an operation
    Optional<Component> receiver;  // the nearest component above that has it
};
