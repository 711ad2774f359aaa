#include "events/base/PendingStart.h"

#include "net/AskServer.h"

static Routine WaitFor(std::shared_ptr<BackEndServiceCommand> command, Action whenOver) {
    co_await UntilOver(command);
    whenOver();
}

bool PendingStart::IsAwaited(GlobalContext& context, Action whenOver) const {
    const auto command = asked.lock();
    if (!command || command->IsOver()) return false;
    context.coroutineRepository->StartRoutine(WaitFor(command, std::move(whenOver)));
    return true;
}
