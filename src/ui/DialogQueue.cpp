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

// Closing a popup may open another one that follows from it, which then comes before the queued ones.
void DialogQueue::OnPopupClosed() {
    waiting.Stop();
    waiting = StartRoutine(ShowWhenFree());
}

Routine DialogQueue::ShowWhenFree() {
    const auto isPopupOpen = [this] { return globalContext.rootUI && globalContext.rootUI->IsPopupOpen(); };
    do {
        co_await NextFrame{};
    } while (isPopupOpen());
    // Lets the main screen take taps again: prizes still fly, or reels that turn by themselves are in the way until
    // somebody taps.
    if (showingPopups) onDialogShown(false);
    while (IsPopupInTheWay()) co_await NextFrame{};
    showingPopups = false;
    waiting = {};
    ShowPopupInPopupQueue();
}

bool DialogQueue::IsPopupInTheWay() const {
    const RootUI* rootUI = globalContext.rootUI.get();
    if (!rootUI) return false;
    const MainDialog* main = rootUI->GetMainDialog();
    const MainDialogPage* page = main ? main->GetCurrentPage() : nullptr;
    const auto isOpen = [rootUI](const char* dialog) { return rootUI->IsDialogOpen(dialog); };
    // Popups of a page wait until they can be seen there, and until news that pass by are read. The others also come
    // over an event's game, which may be over by then, but not over what is told, fought or won.
    const bool isCovered =
        popupQueue.empty()
            ? main && (!rootUI->IsMainDialogTop() || isOpen("NewsPromptDialog"))
            : std::ranges::any_of(std::array{"SimpleDialog", "TutorialMessageDialog", "AttackDialog", "RaidDialog",
                                             "AttackRaidCrateTransition", "ChestDialog", "MetaGameRewardDialog"},
                                  isOpen);
    return isCovered || !rootUI->IsPlayerFree() || (page && page->IsWatched()) || AwaitsPage() ||
           PointerInput::IsDown();  // the player is dragging something, and drops it first
}
bool DialogQueue::MayOthersBegin() const {
    const RootUI* rootUI = globalContext.rootUI.get();
    const MainDialog* main = rootUI ? rootUI->GetMainDialog() : nullptr;
    const MainDialogPage* page = main ? main->GetCurrentPage() : nullptr;
    return shouldShowPopups && !showingPopups && popupQueue.empty() && page && page->CanChangePage() &&
           !main->isChangingPage() && rootUI->IsMainDialogTop() && rootUI->IsPlayerFree();
}
bool DialogQueue::MayCoverPage() const {
    if (!MayOthersBegin()) return false;
    return !PointerInput::IsDown() ||
           globalContext.rootUI->GetMainDialog()->CurrentPageType() != MainDialogPageType::Merge;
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
    invitations.insert_or_assign(kind, std::move(openPopupAction));  // replaces an earlier one of its kind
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

// The invitation is chosen only when it opens: until then others may come, and a login drops them all.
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

// Popups for any page wait while the current page is in the middle of something. A popup for this very page does not:
// it may be how that ends.
bool MultiPageDialogQueue::AwaitsPage() const {
    return popupQueue.empty() && HasPopupsFor(MainDialogPageType::None) && !HasPopupsFor(currentPage) && IsPageBusy();
}
bool MultiPageDialogQueue::HasPopupsFor(MainDialogPageType page) const {
    const auto found = pageQueues.find(page);
    return found != pageQueues.end() && !found->second.empty();
}
// Invitations are left out: they can wait.
bool MultiPageDialogQueue::hasQueuedPopups() const {
    return DialogQueue::hasQueuedPopups() || HasPopupsFor(MainDialogPageType::None) || HasPopupsFor(currentPage);
}
bool MultiPageDialogQueue::IsPageBusy() const {
    const MainDialog* main = globalContext.rootUI ? globalContext.rootUI->GetMainDialog() : nullptr;
    const MainDialogPage* page = main ? main->GetCurrentPage() : nullptr;
    return page && !page->CanChangePage();
}
