// Popups: smaller pieces of UI, shown inside a frame that brings title, close button and darkened background. Derive,
// override what differs, name the template in `static constexpr const char* kTemplate`, and open it by RootUI, which
// hands what the opener gives it to the popup's Init.
//
// Whatever must happen once the popup has gone, however that came, is a close action made by Assured
// (engine/core/Assured.h).
#pragma once

#include <string>

#include "app/GlobalContext.h"
#include "config/GameConfigConstants.h"
#include "engine/core/Callback.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/Component.h"
#include "engine/template/Fields.h"

struct PopupSize {  // parts of the frame's popup area
    float width = 1, height = 1;
    float center = -1;  // from below; negative: the frame's own
};

class UIPopup : public Component {
    UI_COMPONENT(UIPopup, Component)
public:
    virtual PopupSize Size() const { return {}; }  // asked of the template too, before the popup exists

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

    static constexpr PopupSize kStandard{GameConfigConstants::PopupWidth, GameConfigConstants::PopupHeight};
    static constexpr PopupSize kSmall{GameConfigConstants::SmallPopupWidth, GameConfigConstants::SmallPopupHeight};
    static constexpr PopupSize kOfEvents{GameConfigConstants::MetaGamePopupWidth,
                                         GameConfigConstants::MetaGamePopupHeight};
    static constexpr PopupSize kLarge{GameConfigConstants::LargePopupWidth, GameConfigConstants::LargePopupHeight,
                                      GameConfigConstants::LargePopupCenter};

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
