// Work that would cost a frame goes to another thread; its result comes back between two frames.
//
//     Background::Run([text] { return Parse(text); }, Callback<Rules>(this, [this](Rules rules) { Use(rules); }));
//
//     Answer<Rules> answer;                                             // the same in a routine
//     Background::Run([text] { return Parse(text); }, answer);
//     Rules& rules = co_await answer;                                   // throws what the work has thrown
//
// The work takes plain values with it and touches nothing of the scene. A callback whose owner is gone is skipped, and
// so is one whose work has failed: the log says so.
#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <type_traits>
#include <utility>
#include <vector>

namespace MainThread {
void Post(std::function<void()> work);            // from any thread
std::vector<std::function<void()>> TakePosted();  // App runs them at the start of each frame, in order
}  // namespace MainThread

namespace Background {

// Made and destroyed on the main thread, so that callbacks and references never meet another one.
struct Job {
    virtual ~Job() = default;
    virtual void Do() = 0;        // on the other thread; throws nothing
    virtual void HandOver() = 0;  // on the main thread
};
enum class Queue { Work, Disk };                                // work that waits for the disk delays no other work
void Add(std::shared_ptr<Job> job, Queue queue = Queue::Work);  // one after the other, in the order of adding
// Waits until all of it is done; the results still come between two frames. Called by such work itself it returns at
// once: what was added before is done, and what comes after must not be waited for.
void Finish(Queue queue);
void Finish();  // both
void LogFailure(const std::exception_ptr& failure);

template <class Work, class Done>
void Run(Work work, Done done, Queue queue = Queue::Work) {
    struct Both final : Job {
        Both(Work&& w, Done&& d) : work(std::move(w)), done(std::move(d)) {}
        void Do() override {
            try {
                result.emplace(work());
            } catch (...) {
                failure = std::current_exception();
            }
        }
        void HandOver() override {
            if (result) {
                done(std::move(*result));
            } else if constexpr (requires { done.Fail(failure); }) {
                done.Fail(failure);
            } else {
                LogFailure(failure);
            }
        }
        Work work;
        Done done;
        std::optional<std::invoke_result_t<Work&>> result;
        std::exception_ptr failure;
    };
    Add(std::make_shared<Both>(std::move(work), std::move(done)), queue);
}

}  // namespace Background
