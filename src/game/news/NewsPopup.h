// What has happened to the player: attacks and raids, gifts, friends, the tribe. All of it in a list, or one entry that
// passes by on the main screen.
#pragma once

#include "engine/template/Fields.h"
#include "schema/friends.h"
#include "ui/UIDialog.h"
#include "ui/UIPopup.h"

class CountBadge;
class CurrencyDisplay;
class FacebookPlayerDisplay;
class ListStates;
class MailboxElement;
class ToggleButtonGroup;

class NewsElement final : public Component {
    UI_COMPONENT(NewsElement, Component)
public:
    void ShowEventNews(GlobalContext& context, const EventInfo& event);
    void ShowNewJoinedPlayer(GlobalContext& context, const PlayerLandInfoTO& player);        // from the social network
    void OfferRevenge(GlobalContext& context, const EventInfo& event, Action onUseWarrant);  // where it is possible

private:
    void ShowPlayer(GlobalContext& context, const PlayerLandInfoTO& player);
    void ShowTime(const GlobalContext& context, int64_t time);

    Ref<FacebookPlayerDisplay> facebookPlayerDisplay;
    Ref<Image> tribeIconImage, newsIconImage;
    Ref<Text> playerNameText, eventMessageText, timeText, revengeText;
    Ref<CustomButton> revengeButton;
};

enum class NewsPopupTab { All, AttackAndRaid, Mailbox };

class NewsPopup final : public UIPopup {
    UI_COMPONENT(NewsPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/News/NewsPopup";

    struct Options {
        bool revengeWarrantOnly = false;  // only fights that can be paid back
        NewsPopupTab defaultTab = NewsPopupTab::All;
    };
    void Init(Options options);
    void Init(NewsPopupTab defaultTab) { Init(Options{.defaultTab = defaultTab}); }
    bool ShowsNews() const;  // or the letters
    static void ShowWhatIsNew(GlobalContext& context);
    static int CountNewsSince(int64_t time, const GlobalContext& context);

protected:
    void OnFrame(float seconds) override;

private:
    void ShowNews();
    void ShowFights();
    void ShowMails();
    void AddRow(Object& rows, const EventInfo& event);
    size_t MostRows() const;
    void RefreshMailNotification();

    Ref<ToggleButtonGroup> toggleButtonGroup;
    Ref<ListStates> allNews, attackRaidNews, mails;
    Ref<Object> newsElementParent, attackRaidElementParent, mailboxMailElementParent;
    Ref<CountBadge> notificationObject;
    Ref<CurrencyDisplay> warrantCurrencyDisplay;
    Template<NewsElement> rowTemplate;
    Template<MailboxElement> mailTemplate;

    bool onlyRevenge = false;
    int64_t latestShown = 0;  // time of the latest event on the list
};

// Comes in at the top and goes by itself.
class NewsPromptDialog final : public GameUIDialog {
    UI_COMPONENT(NewsPromptDialog, GameUIDialog)
public:
    static constexpr const char* kTemplate = "UI/News/NewsPromptDialog";

    void Init(const EventInfo& event) { newsElement->ShowEventNews(*globalContext, event); }
    static void ShowInTurn(GlobalContext& context, const EventInfo& event, bool evenAfterAnother);  // PromptNews.h

protected:
    void OnFrame(float) override;  // goes when a lesson needs its place

private:
    Ref<NewsElement> newsElement;
};
