#include "events/base/PendingStart.h"

#include "app/GlobalContext.h"
#include "net/BackEndServiceCommand.h"

static Routine WaitFor(std::weak_ptr<BackEndServiceCommand> asked, Action whenOver) {
    constexpr double kPatienceSeconds = 20, kStepSeconds = 0.1;
    for (double waited = 0; waited < kPatienceSeconds; waited += kStepSeconds) {
        const auto command = asked.lock();
        if (!command || command->IsOver()) break;
        co_await Wait{kStepSeconds};
    }
    whenOver();
}

bool PendingStart::IsAwaited(GlobalContext& context, Action whenOver) const {
    const auto command = asked.lock();
    if (!command || command->IsOver()) return false;
    context.coroutineRepository->StartRoutine(WaitFor(asked, std::move(whenOver)));
    return true;
}
