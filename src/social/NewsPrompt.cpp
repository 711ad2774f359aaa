#include "social/NewsPrompt.h"

#include "app/CoroutineRepository.h"
#include "app/GlobalContext.h"
#include "social/NewsPopup.h"
#include "ui/DialogQueue.h"
#include "ui/RootUI.h"

bool AddNews(GlobalContext& context, const Shared<EventInfo>& event) {
    auto& all = context.player->social->recentEvents;
    const bool isKnown = !event->notificationId.empty() &&
                         std::any_of(all.begin(), all.end(),
                                     [&](const EventInfo& old) { return old.notificationId == event->notificationId; });
    if (!isKnown) all.Add(event);
    return !isKnown;
}

static bool IsBusy(const GlobalContext& context) {
    const RootUI* rootUI = context.rootUI.get();
    const DialogQueue& queue = *context.dialogQueue;
    return !rootUI || !rootUI->GetMainDialog() || queue.hasQueuedPopups() || queue.isShowingPopups() ||
           rootUI->IsPopupOpen() || rootUI->IsDialogOpen("NewsPromptDialog");
}
// One after the other, since each waits for those that began before it; and not while popups are open or wait.
static Routine Prompt(Ref<GlobalContext> context, Shared<EventInfo> event) {
    co_await EndOfFrame{};
    while (IsBusy(*context)) co_await NextFrame{};
    context->rootUI->Open<NewsPromptDialog>(*event);
}

void PromptNews(GlobalContext& context, const EventInfo& event) {
    context.coroutineRepository->StartRoutine(Prompt(&context, event.Clone()));
}
