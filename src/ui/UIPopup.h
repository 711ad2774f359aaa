// Popups: smaller pieces of UI, shown inside a frame that brings title, close button and darkened background. Derive,
// name the template in `static constexpr const char* kTemplate`, and open it by RootUI, which hands what the opener
// gives it to the popup's Init. The template's first line describes the frame:
//
//     WarrantPopup+popupBody title=@Warrant_PopupTitle size=standard frame=PopupDialog_WideTitle closesOnClickBehind=no
//
// A title that depends on something is set in Init.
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
#include "ui/ContextUser.h"

struct PopupSize {  // parts of the frame's popup area
    static constexpr const char* kWants = "standard, small, large, event or width,height[,center] from 0 to 1";
    float width = 1, height = 1;
    float center = -1;  // from below; negative: the frame's own
};
bool ParseValue(PopupSize& value, std::string_view text);

class UIPopup : public Component, public ContextUser {
    UI_COMPONENT(UIPopup, Component)
public:
    void InitDependencies(GlobalContext& context) override;
    void Init() {}  // takes what the opener hands over; declare another one where there is something
    virtual void OnBackgroundClicked() {}
    virtual void OnBehindPopupClicked();
    virtual void Close();  // runs the close actions; the first of them closes the frame
    virtual bool CanBeClosed() const { return true; }
    virtual std::string GetTitleText() const { return title; }  // without one the frame shows no ribbon
    virtual std::string GetPopupID() const { return TypeName(); }

    // What the template says of the popup's frame. RootUI also asks the template itself, before the popup exists.
    virtual PopupSize Size() const { return size; }
    virtual std::string popupDialogPrefabPath() const { return frame; }
    virtual bool HasCloseButton() const { return hasCloseButton; }
    virtual bool CloseOnClickBehindPopup() const { return closesOnClickBehind; }
    virtual bool AppearsAfterFrame() const { return appearsAfterFrame; }

    void AddCloseAction(Action onClosed);  // runs at once when the popup was closed before, as an Init may do
    void RemoveCloseAction(const Action& action);

    void SetUpdateTitleCallback(Action callback) { updateTitleCallback = std::move(callback); }
    void UpdateTitle() { updateTitleCallback(); }  // when the title has changed; after Init it comes by itself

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
    std::string title;

private:
    std::string frame = "PopupDialog";
    PopupSize size;
    bool hasCloseButton = true, closesOnClickBehind = true;
    bool appearsAfterFrame = false;  // large ones: the frame moves first

    // The frame moves these to its title, below and above itself, and onto its background picture.
    Optional<Object> titleObjects, belowPopupObjects, abovePopupObjects, maskedBackgroundGraphics;
    Sprite backgroundImage;

    bool hasClosed = false;
    std::vector<Action> onClosedActions;
    Action updateTitleCallback;
};
