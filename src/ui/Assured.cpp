#include "ui/Assured.h"

#include "engine/device/Threads.h"

namespace {

struct Promise {
    explicit Promise(Action action) : action(std::move(action)) {}
    Promise(const Promise&) = delete;
    // Now things are being destroyed: no time to open the next popup.
    ~Promise() {
        if (action) MainThread::Post([action = std::move(action)] { action(); });
    }
    void Keep() { std::exchange(action, Action())(); }

    Action action;
};

}  // namespace

Action Assured(Action action) {
    return Unowned([promise = std::make_shared<Promise>(std::move(action))] { promise->Keep(); });
}
