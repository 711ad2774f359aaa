// Dialogs: full-screen pieces of UI, each at the root of a template that RootUI opens by its path. A dialog's id is its
// key in the registry of open dialogs, so two that answer the same id cannot be open at once.
//
// Life of a dialog: OnCreated, InitDependencies (once), the opener's own Init; then Close, which may first play a clip
// that ends in CloseImmediate; then Closed is raised and OnClosed runs.
#pragma once

#include <string>

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "ui/ContextUser.h"

class UIDialog : public Component {
    UI_COMPONENT(UIDialog, Component)
public:
    Event<const std::string&> Closed;  // with the dialog's id

    virtual bool IsCloseByDestroy() const { return true; }  // false: closing only hides it
    virtual std::string GetDialogID() const { return TypeName(); }
    void Init() {}  // takes what the opener hands over; declare another one where there is something
    virtual void Close() { CloseImmediate(); }
    virtual void OnClosed() {}

    void CloseImmediate();  // a dialog that is destroyed already is not closed once more
    void Show();
    void Hide();
    bool IsHidden() const;
    // Whether prizes can fly to the main screen's balances: it leaves these in sight, or makes way in a moment.
    virtual bool LeavesBalances() const;
    bool isClosing() const { return closing; }  // whoever opens its id again gets another one
    void CheckForEscKey();  // for the OnFrame of dialogs that the key, or a phone's back button, closes

protected:
    bool closing = false;  // set by a Close that takes a while
};

class GameUIDialog : public UIDialog, public ContextUser {
    UI_COMPONENT(GameUIDialog, UIDialog)
};

// One that leaves with a clip: `clip Close` of its animator, which ends in `call CloseImmediate`.
class AnimatedDialog : public GameUIDialog {
    UI_COMPONENT(AnimatedDialog, GameUIDialog)
public:
    void Close() override;  // a second call does nothing

protected:
    Ref<Animator> animator;
};
