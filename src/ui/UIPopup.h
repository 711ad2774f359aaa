// Popups: smaller pieces of UI, shown inside a frame that brings title, close button and darkened background. Derive,
// override what differs, and open it with RootUI::ShowPopupImmediate<T>(path); then call its Init.
#pragma once

#include <string>

#include "app/GlobalContext.h"
#include "engine/core/Callback.h"
#include "engine/scene/Component.h"

class UIPopup : public Component {
    UI_COMPONENT(UIPopup, Component)
public:
    // Parts of the frame's popup area, 0 to 1. Asked of the template too, before the popup exists.
    virtual float width() const { return 1; }
    virtual float height() const { return 1; }
    virtual float verticalPopupCenter() const { return -1; }  // below 0: the frame's own

    virtual void InitDependencies(GlobalContext& context) { globalContext = &context; }
    virtual void OnBackgroundClicked() {}
    virtual void OnBehindPopupClicked();
    virtual void Close();  // runs the close actions; the first of them closes the frame
    virtual bool CanBeClosed() const { return true; }
    virtual std::string GetTitleText() const { return {}; }
    virtual std::string GetPopupID() const { return {}; }
    virtual std::string popupDialogPrefabPath() const { return "PopupDialog"; }
    virtual bool HasCloseButton() const { return true; }
    virtual bool CloseOnClickBehindPopup() const { return true; }

    void AddCloseAction(Action onClosed) { onClosedActions.push_back(std::move(onClosed)); }

    static constexpr float PopupWidth = 0.8f, PopupHeight = 0.61f, SmallPopupWidth = 0.8f, SmallPopupHeight = 0.42f;

protected:
    std::string Translate(const std::string& key) const;

    Ref<GlobalContext> globalContext;

private:
    std::vector<Action> onClosedActions;
};
