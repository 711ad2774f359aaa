#include "ui/DialogQueue.h"

#include "app/GlobalContext.h"
#include "app/LocalPlayerDataStore.h"
#include "engine/core/Assured.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Pointer.h"
#include "schema/player.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

void DialogQueue::AddPopupToQueue(OpenPopupAction openPopupAction) {
    popupQueue.push_back(std::move(openPopupAction));
    ShowPopupInPopupQueue();
}

void DialogQueue::SetQueueEnabled(bool enabled) {
    shouldShowPopups = enabled;
    if (enabled) ShowPopupInPopupQueue();
}

void DialogQueue::ShowPopupInPopupQueue() {
    PopupQueue& queue = NextQueue();
    const bool canShow = !queue.empty() && !showingPopups && shouldShowPopups;
    if (!canShow || IsPopupInTheWay()) {
        if (canShow && !waiting.Running()) waiting = StartRoutine(ShowWhenFree());
        return onDialogShown(false);
    }
    waiting.Stop();
    showingPopups = true;
    const OpenPopupAction openPopup = std::move(queue.front());
    queue.pop_front();
    onDialogShown(true);
    RunGuarded("opening a queued popup", nullptr,
               [&] { openPopup(Assured(Action::To<&DialogQueue::OnPopupClosed>(this))); });
}

// Whoever has closed it may open another one that follows from it, which then comes before the queued ones.
void DialogQueue::OnPopupClosed() {
    waiting.Stop();
    waiting = StartRoutine(ShowWhenFree());
}

Routine DialogQueue::ShowWhenFree() {
    const auto isPopupOpen = [this] { return globalContext.rootUI && globalContext.rootUI->IsPopupOpen(); };
    do {
        co_await NextFrame{};
    } while (isPopupOpen());
    // Reels that turn by themselves go on until somebody taps.
    if (showingPopups && IsPopupInTheWay()) onDialogShown(false);
    while (IsPopupInTheWay()) co_await NextFrame{};
    showingPopups = false;
    waiting = {};
    ShowPopupInPopupQueue();
}

bool DialogQueue::IsPopupInTheWay() const {
    if (!globalContext.rootUI) return false;
    const auto isOpen = [this](const char* dialog) { return globalContext.rootUI->IsDialogOpen(dialog); };
    const bool isListening = isOpen("SimpleDialog") || isOpen("TutorialMessageDialog");
    const bool isFighting = isOpen("AttackDialog") || isOpen("RaidDialog");
    // What belongs to a page waits until the page is seen: nobody wants it in the middle of an event's game. News that
    // pass by are read first.
    const bool isPageCovered = popupQueue.empty() && globalContext.rootUI->GetMainDialog() &&
                               (!globalContext.rootUI->IsMainDialogTop() || isOpen("NewsPromptDialog"));
    const MainDialog* main = globalContext.rootUI->GetMainDialog();
    const bool isPageWatched = main && main->GetCurrentPage() && main->GetCurrentPage()->IsWatched();
    const bool areRewardsShown = isOpen("RewardDialog");  // amounts may fly past, too
    return globalContext.rootUI->IsLessonShown() || isListening || isFighting || isPageCovered || isPageWatched ||
           areRewardsShown || AwaitsPage() || globalContext.rootUI->IsPopupOpen() ||
           PointerInput::IsDown();  // who drags something drops it first
}

MultiPageDialogQueue::MultiPageDialogQueue(GlobalContext& context) : DialogQueue(context) {
    context.onRecordReplaced.Add(
        {this, [this, &context](bool) { DropThoseOfAnother(context.player->playerId.str()); }});
}
void MultiPageDialogQueue::DropThoseOfAnother(const std::string& newPlayerId) {
    const std::string before = std::exchange(playerId, newPlayerId);
    if (before.empty() || before == newPlayerId) return;
    popupQueue.clear();
    pageQueues.clear();
}

void MultiPageDialogQueue::AddPopupToQueueForPage(OpenPopupAction openPopupAction, MainDialogPageType pageType) {
    pageQueues[pageType].push_back(std::move(openPopupAction));
    ShowPopupInPopupQueue();
}

void MultiPageDialogQueue::Invite(Invitation kind, OpenPopupAction openPopupAction) {
    invitations.insert_or_assign(kind, std::move(openPopupAction));  // of a kind the latest
    ShowPopupInPopupQueue();
}

void MultiPageDialogQueue::SetPage(MainDialogPageType pageType) {
    currentPage = pageType;
    ShowPopupInPopupQueue();
}

DialogQueue::PopupQueue& MultiPageDialogQueue::NextQueue() {
    if (!popupQueue.empty()) return popupQueue;
    PopupQueue &ofAnyPage = pageQueues[MainDialogPageType::None], &ofPage = pageQueues[currentPage];
    if (!ofAnyPage.empty() && (ofPage.empty() || !IsPageBusy())) return ofAnyPage;
    const bool isInvitedNow = currentPage == MainDialogPageType::Merge && queueEnabled() && !isShowingPopups();
    if (!ofPage.empty() || !isInvitedNow || invitations.empty()) return ofPage;
    invited = {OpenPopupAction::To<&MultiPageDialogQueue::OpenInvitation>(this)};
    return invited;
}

// Which one is decided in the moment in which it opens: until then others come, and a login drops them all.
void MultiPageDialogQueue::OpenInvitation(Action whenClosed) {
    int32_t& last = globalContext.localPlayerDataStore->localData->lastInvitation;
    auto next = invitations.upper_bound(Invitation{last});
    if (next == invitations.end()) next = invitations.begin();
    last = static_cast<int32_t>(next->first);
    globalContext.localPlayerDataStore->SaveFile();
    const OpenPopupAction open = std::move(next->second);
    invitations.clear();
    open(std::move(whenClosed));
}

// Until it has done what it is in the middle of, which may end with a popup of its own: that one does not wait.
bool MultiPageDialogQueue::AwaitsPage() const {
    const auto has = [this](MainDialogPageType page) {
        const auto found = pageQueues.find(page);
        return found != pageQueues.end() && !found->second.empty();
    };
    return popupQueue.empty() && has(MainDialogPageType::None) && !has(currentPage) && IsPageBusy();
}
bool MultiPageDialogQueue::IsPageBusy() const {
    const MainDialog* main = globalContext.rootUI ? globalContext.rootUI->GetMainDialog() : nullptr;
    const MainDialogPage* page = main ? main->GetCurrentPage() : nullptr;
    return page && !page->CanChangePage();
}
