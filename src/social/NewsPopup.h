// What has happened to the player: attacks and raids, gifts, friends, the tribe. All of it in a list, or one entry that
// passes by on the main screen.
#pragma once

#include "engine/template/Fields.h"
#include "schema/friends.h"
#include "ui/UIDialog.h"
#include "ui/UIPopup.h"

class CustomButton;
class FacebookPlayerDisplay;
class Image;
class ListStates;
class Text;
class ToggleButtonGroup;

class NewsElement final : public Component {
    UI_COMPONENT(NewsElement, Component)
public:
    void ShowEventNews(GlobalContext& context, const EventInfo& event);
    void OfferRevenge(GlobalContext& context, const EventInfo& event, Action onUseWarrant);  // where it is possible

private:
    Ref<FacebookPlayerDisplay> facebookPlayerDisplay;
    Ref<Image> tribeIconImage, newsIconImage;
    Ref<Text> playerNameText, eventMessageText, timeText, revengeText;
    Ref<CustomButton> revengeButton;
};

enum class NewsPopupTab { All, AttackAndRaid };

class NewsPopup final : public UIPopup {
    UI_COMPONENT(NewsPopup, UIPopup)
public:
    void Init(NewsPopupTab defaultTab = NewsPopupTab::All);

    float width() const override { return LargePopupWidth; }
    float height() const override { return LargePopupHeight; }
    float verticalPopupCenter() const override { return LargePopupCenter; }
    std::string GetPopupID() const override { return "NewsPopup"; }
    std::string GetTitleText() const override { return Translate("NewsPopup_Title"); }

private:
    void Fill(ListStates& list, Object& rows, const std::vector<Shared<EventInfo>>& news);

    Ref<ToggleButtonGroup> toggleButtonGroup;
    Ref<ListStates> allNews, attackRaidNews;
    Ref<Object> newsElementParent, attackRaidElementParent;
    Template<NewsElement> rowTemplate;
};

// Comes in at the top and goes by itself.
class NewsPromptDialog final : public GameUIDialog {
    UI_COMPONENT(NewsPromptDialog, GameUIDialog)
public:
    std::string GetDialogID() const override { return "NewsPromptDialog"; }
    void InitDependencies(GlobalContext& context) override { globalContext = &context; }
    void Init(const EventInfo& event) { newsElement->ShowEventNews(*globalContext, event); }

private:
    Ref<NewsElement> newsElement;

    Ref<GlobalContext> globalContext;
};
