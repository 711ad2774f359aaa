#include "engine/core/Assured.h"

#include "engine/device/Threads.h"

struct Promise::Owed {
    explicit Owed(Action action) : action(std::move(action)) {}
    Owed(const Owed&) = delete;
    // The action waits for the next frame: it may open a popup, which must not happen while things are being destroyed.
    ~Owed() {
        if (action) MainThread::Post([action = std::move(action)] { action(); });
    }

    Action action;
};

Promise::Promise(Action action) : owed(std::make_shared<Owed>(std::move(action))) {}

void Promise::Keep() const {
    if (owed) std::exchange(owed->action, Action())();
}
void Promise::CallOff() const {
    if (owed) owed->action = {};
}

Action Assured(Action action) {
    return Unowned([promise = Promise(std::move(action))] { promise.Keep(); });
}

Action AssuredAnswer(const Answer<bool>& answer) {
    return Assured(Unowned([answer] { answer(true); }));
}
