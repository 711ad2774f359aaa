// Popups: smaller pieces of UI, shown inside a frame that brings title, close button and darkened background. Derive,
// override what differs, name the template in `static constexpr const char* kTemplate`, and open it by RootUI, which
// hands what the opener gives it to the popup's Init.
//
// Whatever must happen once the popup has gone, however that came, is a close action made by Assured
// (engine/core/Assured.h).
#pragma once

#include <string>

#include "app/GlobalContext.h"
#include "engine/core/Callback.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/Component.h"
#include "engine/template/Fields.h"

class UIPopup : public Component {
    UI_COMPONENT(UIPopup, Component)
public:
    // Parts of the frame's popup area, 0 to 1. Asked of the template too, before the popup exists.
    virtual float width() const { return 1; }
    virtual float height() const { return 1; }
    virtual float verticalPopupCenter() const { return -1; }  // below 0: the frame's own

    virtual void InitDependencies(GlobalContext& context) { globalContext = &context; }
    void Init() {}  // takes what the opener hands over; declare another one where there is something
    virtual void OnBackgroundClicked() {}
    virtual void OnBehindPopupClicked();
    virtual void Close();  // runs the close actions; the first of them closes the frame
    virtual bool CanBeClosed() const { return true; }
    virtual std::string GetTitleText() const { return {}; }  // without one the frame shows no ribbon
    virtual std::string GetPopupID() const { return {}; }    // for popups that others are opened above
    virtual std::string popupDialogPrefabPath() const { return "PopupDialog"; }
    virtual bool HasCloseButton() const { return true; }
    virtual bool CloseOnClickBehindPopup() const { return true; }
    virtual bool AppearsAfterFrame() const { return false; }  // large ones: the frame moves first

    void AddCloseAction(Action onClosed);  // runs at once when the popup was closed before, as an Init may do
    void RemoveCloseAction(const Action& action);

    void SetUpdateTitleCallback(Action callback) { updateTitleCallback = std::move(callback); }
    void UpdateTitle() { updateTitleCallback(); }  // when GetTitleText has another answer, but after an Init

    Object* GetTitleObjects() const { return titleObjects.get(); }
    Object* GetBelowPopupObjects() const { return belowPopupObjects.get(); }
    Object* GetAbovePopupObjects() const { return abovePopupObjects.get(); }
    Object* MaskedBackgroundGraphics() const { return maskedBackgroundGraphics.get(); }
    const Sprite& BackgroundImage() const { return backgroundImage; }

    static constexpr float PopupWidth = 0.8f, PopupHeight = 0.61f, SmallPopupWidth = 0.8f, SmallPopupHeight = 0.42f;
    static constexpr float LargePopupWidth = 1, LargePopupHeight = 0.891f, LargePopupCenter = 0.45f;
    static constexpr float MetaGamePopupWidth = 0.99f, MetaGamePopupHeight = 0.795f;

protected:
    std::string Translate(const std::string& key) const;

    Ref<GlobalContext> globalContext;

private:
    // The frame moves these to its title, below and above itself, and onto its background picture.
    Optional<Object> titleObjects, belowPopupObjects, abovePopupObjects, maskedBackgroundGraphics;
    Sprite backgroundImage;

    bool hasClosed = false;
    std::vector<Action> onClosedActions;
    Action updateTitleCallback;
};
