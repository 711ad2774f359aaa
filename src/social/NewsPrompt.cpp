#include "social/NewsPrompt.h"

#include "app/GlobalContext.h"
#include "app/SmallStores.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

bool AddNews(GlobalContext& context, const Shared<EventInfo>& event) {
    auto& all = context.player->social->recentEvents;
    const bool isKnown = !event->notificationId.empty() &&
                         std::any_of(all.begin(), all.end(),
                                     [&](const EventInfo& old) { return old.notificationId == event->notificationId; });
    if (!isKnown) all.Add(event);
    return !isKnown;
}

static Routine Prompt(Ref<GlobalContext> context, Shared<EventInfo> event) {
    co_await EndOfFrame{};
    while (!context->rootUI || !context->rootUI->GetMainDialog()) co_await NextFrame{};
    context->rootUI->GetMainDialog()->AddPromptNews(*event);
}

void PromptNews(GlobalContext& context, const EventInfo& event) {
    context.coroutineRepository->StartRoutine(Prompt(&context, event.Clone()));
}
