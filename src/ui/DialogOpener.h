// Base of the main screen's buttons that open one dialog or popup and may show a badge or a state.
#pragma once

#include "engine/core/Callback.h"
#include "engine/scene/Component.h"
#include "engine/template/Fields.h"
#include "ui/ContextUser.h"

class GlobalContext;
class MainDialog;

class DialogOpener : public Component, public ContextUser {
    UI_COMPONENT(DialogOpener, Component)
public:
    void InitDependencies(GlobalContext& context) override;
    virtual void Refresh() = 0;  // its badge or state
    CustomButton* GetButton() const { return button.get(); }

protected:
    virtual void InitDialogOpener() = 0;  // calls the one below with what the button opens
    void InitDialogOpener(Action openDialog);

    Optional<CustomButton> button;

private:
    void OnClicked();

    Action openDialog;
    Ref<MainDialog> mainDialog;
};
