// Popups that want to appear on their own: rewards, offers, news. They come one after the other, and none of them takes
// the place of a popup that is open.
//
//     globalContext->dialogQueue->AddPopupToQueue({this, [this](Action whenClosed) {
//         auto* popup = globalContext->rootUI->Open<NewsPopup>(NewsPopup::Options{});
//         if (popup) popup->AddCloseAction(whenClosed);
//     }});
//
// The next one comes once `whenClosed` was called, or nobody is left who could do that: the popup was replaced or
// destroyed, or never opened.
#pragma once

#include <deque>
#include <map>
#include <string>

#include "engine/core/Callback.h"
#include "engine/core/Routine.h"
#include "schema/config_types.h"

class GlobalContext;

using OpenPopupAction = Callback<Action>;

class DialogQueue : public Tracked, public RoutineOwner {
public:
    explicit DialogQueue(GlobalContext& context) : globalContext(context) {}

    Event<bool> onDialogShown;  // true: one starts now; false: there is nothing to start

    void AddPopupToQueue(OpenPopupAction openPopupAction);
    virtual bool hasQueuedPopups() const { return !popupQueue.empty(); }
    bool isShowingPopups() const { return showingPopups; }  // one of them is open
    bool queueEnabled() const { return shouldShowPopups; }  // not until the login has finished
    void SetQueueEnabled(bool enabled);
    // For what comes by itself to the main screen and does not wait here, such as a lesson: nothing goes on there, and
    // popups go first.
    bool MayOthersBegin() const;
    bool MayCoverPage() const;  // as an event's prize does: nor has the player an item of the board in their hand

protected:
    using PopupQueue = std::deque<OpenPopupAction>;

    virtual PopupQueue& NextQueue() { return popupQueue; }
    virtual bool AwaitsPage() const { return false; }
    void ShowPopupInPopupQueue();

    GlobalContext& globalContext;
    PopupQueue popupQueue;

private:
    void OnPopupClosed();
    bool IsPopupInTheWay() const;
    Routine ShowWhenFree();

    bool shouldShowPopups = false, showingPopups = false;
    RoutineHandle waiting;
};

// Popups that only invite the player, and can be found behind their buttons, too. They take turns in this order.
enum class Invitation { Event = 1, Offer, Account };

// Also has popups that wait until the main screen shows their page. Those for any page go first.
class MultiPageDialogQueue final : public DialogQueue {
public:
    explicit MultiPageDialogQueue(GlobalContext& context);

    // With `None` it comes on whichever page is seen next: for gains that could be spent before the player has heard of
    // them. Reels that turn are watched to their end first.
    void AddPopupToQueueForPage(OpenPopupAction openPopupAction, MainDialogPageType pageType);
    // On the merge board, once nothing else waits, one of all invitations opens and the others are dropped: nobody
    // reads the third. It is the one whose turn comes after that of the last that has opened, also at an earlier login.
    void Invite(Invitation kind, OpenPopupAction openPopupAction);
    void DropInvitations() { invitations.clear(); }  // the player has had enough to look at
    void SetPage(MainDialogPageType pageType);
    void Clear() { DropInvitations(); }  // a new login invites anew; what has happened is still told
    bool hasQueuedPopups() const override;

private:
    PopupQueue& NextQueue() override;
    bool AwaitsPage() const override;
    bool IsPageBusy() const;
    bool HasPopupsFor(MainDialogPageType page) const;
    void OpenInvitation(Action whenClosed);
    void DropThoseOfAnother(const std::string& newPlayerId);

    std::string playerId;  // for whom the popups are queued
    std::map<MainDialogPageType, PopupQueue> pageQueues;
    std::map<Invitation, OpenPopupAction> invitations;
    PopupQueue invited;  // opens one of them
    MainDialogPageType currentPage = MainDialogPageType::None;
};
