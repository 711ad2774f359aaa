#pragma once
// Routines: work that spans frames, written as C++20 coroutines. Main thread only.
//
//     Routine RewardDialog::ShowCards(std::vector<Ref<Card>> cards) {  // parameters by value
//         for (auto& card : cards) { if (card) card->Appear(); co_await Wait{0.2}; }
//     }
//     showing = StartRoutine(ShowCards(cards));  // a RoutineHandle; runs at once up to the first wait
//
// A routine ends with its owner: a component, or the shared runner. Stopped in the middle, it is never resumed: its
// locals are destroyed and no callback runs. Stopped by something that it called itself, it goes on to its next wait.
//
// Hiding a component ends its routines too, and none starts while it is hidden: that is an error in the log. What must
// go on all the same, such as waiting for an answer, is started by StartLastingRoutine; it ends when the component
// goes.
#include <coroutine>
#include <cstdint>
#include <exception>
#include <limits>
#include <memory>
#include <optional>
#include <string_view>
#include <type_traits>
#include <utility>

#include "engine/core/Fresh.h"

struct RoutineState;
class RoutineOwner;

struct RoutinePlace {  // clang 14 has no std::source_location
    const char *file = "", *function = "";
    int line = 0;
    static constexpr RoutinePlace Here(const char* file = __builtin_FILE(), const char* function = __builtin_FUNCTION(),
                                       int line = __builtin_LINE()) {
        return {file, function, line};
    }
};

// Names a routine; may be copied and kept for ever. Empty, ended and stopped ones read as not running.
struct RoutineHandle {
    std::uint32_t slot = 0, generation = 0;
    RoutineHandle() = default;
    RoutineHandle(std::uint32_t slot, std::uint32_t generation) : slot(slot), generation(generation) {}
    RoutineHandle(const RoutineHandle& other) {
        if (!copyingElement) *this = other;  // a copied screen must not stop the routine of the other one
    }
    RoutineHandle& operator=(const RoutineHandle&) = default;
    bool Running() const { return Find() != nullptr; }
    void Stop() const;
    bool Suspend(RoutineState& self) const;  // co_await handle: until it is over, however it ended
    RoutineState* Find() const;
};

struct RoutineLink {  // node or head of a ring: queues that need no memory of their own
    RoutineState* state = nullptr;
    RoutineLink *prev = this, *next = this;
    explicit RoutineLink(RoutineState* s = nullptr) : state(s) {}
    RoutineLink(const RoutineLink&) = delete;
    ~RoutineLink() { Unlink(); }
    void Unlink() { prev->next = next, next->prev = prev, prev = next = this; }
    void Append(RoutineLink& item);
    void TakeAll(RoutineLink& from) {
        while (from.next != &from) Append(*from.next);
    }
};

struct RoutineState {  // head of every coroutine frame
    RoutineState();
    bool Sleep(double seconds, bool (*test)(void*) = nullptr, void* testData = nullptr);  // true: suspended
    bool SleepToEndOfFrame();
    void Fail() noexcept;  // logs the current exception

    std::coroutine_handle<> frame;
    RoutineHandle handle;
    RoutineOwner* owner = nullptr;
    RoutineState* whole = nullptr;  // the routine that waits for this part of itself
    RoutineLink queued{this}, owned{this}, waiters;
    bool (*ready)(void*) = nullptr;
    void* readyData = nullptr;
    double wakeTime = 0;
    std::uint64_t wakeFrame = 0;
    RoutinePlace place;  // of the latest wait
    int busy = 0;        // above 0: it, or a part of it, is on the stack and must not be destroyed
    bool stopped = false, failed = false, partEnded = false, lasting = false;
};

template <class W>
struct RoutineAwaiter {
    W wait;
    RoutineState* self;
    bool await_ready() const noexcept { return false; }
    bool await_suspend(std::coroutine_handle<>) { return self->stopped || wait.Suspend(*self) || self->stopped; }
    decltype(auto) await_resume() {
        if constexpr (requires { wait.Result(*self); }) return wait.Result(*self);
    }
};

template <class R>
struct RoutinePromise : RoutineState {
    R get_return_object(RoutinePlace at = RoutinePlace::Here()) {
        frame = std::coroutine_handle<RoutinePromise>::from_promise(*this), place = at;
        return R(handle);
    }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() noexcept {}
    void unhandled_exception() noexcept { Fail(); }
    template <class W>
    auto await_transform(W&& wait, RoutinePlace at = RoutinePlace::Here()) {
        place = at;
        if constexpr (requires { std::forward<W>(wait).AsWait(); }) {
            return RoutineAwaiter<decltype(std::forward<W>(wait).AsWait())>{std::forward<W>(wait).AsWait(), this};
        } else {
            static_assert(std::is_trivially_destructible_v<std::remove_cvref_t<W>>,
                          "g++ 12 may destroy such a capture twice: name the lambda, then Until(std::ref(name))");
            return RoutineAwaiter<std::remove_cvref_t<W>>{wait, this};
        }
    }
};

// What a coroutine function returns: work not yet begun. Give it to StartRoutine, or co_await it inside another
// routine, which it then is a part of. That co_await says whether it reached its end (false: an exception, already
// logged, or stopped).
class [[nodiscard]] Routine {
public:
    using promise_type = RoutinePromise<Routine>;
    explicit Routine(RoutineHandle h) : handle(h) {}
    Routine(Routine&& other) noexcept : handle(other.Release()) {}
    ~Routine() { handle.Stop(); }
    RoutineHandle Release() { return std::exchange(handle, {}); }

    struct Part {
        RoutineHandle part;
        bool Suspend(RoutineState& self) const;
        bool Result(RoutineState& self) const { return self.partEnded; }
    };
    Part AsWait() { return {handle}; }

private:
    RoutineHandle handle;
};

// Refused at compile time: parameters that can name a temporary, which is gone after the first wait, and lambdas (their
// captures die the same way; the lambda itself is the first, const, parameter). T& compiles: use it only for what
// outlives the routine.
template <class T>
constexpr bool routineParameterIsSafe =
    !std::is_rvalue_reference_v<T> && !std::is_const_v<std::remove_reference_t<T>> &&
    !std::is_same_v<T, std::string_view>;
template <class... Args>
struct std::coroutine_traits<Routine, Args...> {
    static_assert((routineParameterIsSafe<Args> && ...), "routine: parameters by value; no lambda, no const member");
    using promise_type = Routine::promise_type;
};

// Base of Component and of the shared runner. The engine stops a component's routines when it is hidden, and all of
// them when it is destroyed; the destructor is only the last net, as the derived class is gone by then.
class RoutineOwner {
public:
    RoutineOwner() = default;
    RoutineOwner(const RoutineOwner&) {}  // copying a template copies no routines
    RoutineOwner& operator=(const RoutineOwner&) { return *this; }
    virtual ~RoutineOwner() { dying = true, StopAllRoutines(); }
    RoutineHandle StartRoutine(Routine routine);
    RoutineHandle StartLastingRoutine(Routine routine);  // also while a component is hidden
    void StopAllRoutines();
    virtual bool AcceptsRoutines() const { return true; }  // a component: active in the hierarchy

protected:
    virtual bool IsLiving() const { return !dying; }  // false: nothing is started or called on it any more
    void StopRoutinesOfHidden();

private:
    RoutineHandle Start(Routine routine, bool lasting);
    void Stop(bool lastingToo);

    RoutineLink routines;
    bool dying = false;
};

namespace Routines {                  // for the engine's frame loop, and for tests
void BeginFrame(double gameSeconds);  // first thing in a frame: only here does the clock of the waits move
void RunFrame();                      // after the frame steps
void RunEndOfFrame();                 // after layout, before drawing
double Now();
extern void (*onError)(const RoutinePlace& place, const char* what);  // writes to the log
void ForEach(void (*visit)(const RoutinePlace& place));               // every routine there is: the wait it stands at
}  // namespace Routines

struct Wait {  // seconds of game time, at least one frame
    double seconds;
    bool Suspend(RoutineState& self) const { return self.Sleep(seconds); }
};
struct NextFrame {
    bool Suspend(RoutineState& self) const { return self.Sleep(0); }
};
struct EndOfFrame {
    bool Suspend(RoutineState& self) const { return self.SleepToEndOfFrame(); }
};

template <class Test>
struct UntilWait {
    Test test;
    double every, end;
    RoutineState* self = nullptr;
    bool holds = false;
    bool Suspend(RoutineState& s) { return self = &s, end += Routines::Now(), !Poll(this); }
    static bool Poll(void* data) {
        auto& w = *static_cast<UntilWait*>(data);
        return (w.holds = w.test()) || Routines::Now() + 1e-6 >= w.end || !w.self->Sleep(w.every, Poll, data);
    }
    bool Result(RoutineState&) const { return holds; }
};
// Tests at once, then every frame or every so many seconds. False: the time ran out first.
template <class Test>
UntilWait<Test> Until(Test test, double every = 0, double timeout = std::numeric_limits<double>::infinity()) {
    return {std::move(test), every, timeout};
}

// Something that comes from outside: give a copy to the request as its callback, then  Reply& reply = co_await answer;
// Its failure is thrown there: a routine that does not catch it ends, and the log says why.
template <class T>
class Answer {
public:
    static constexpr bool kNeedsNoOwner = true;

    void operator()(T value) const {
        if (!Arrival::Here(shared.get())) shared->value = std::move(value);
    }
    void Fail(std::exception_ptr why) const {
        if (!Arrival::Here(shared.get())) shared->failure = std::move(why);
    }

    struct State {
        std::optional<T> value;
        std::exception_ptr failure;
    };
    struct Arrival {
        State* state;
        static bool Here(void* data) {
            const State& state = *static_cast<State*>(data);
            return state.value || state.failure;
        }
        bool Suspend(RoutineState& self) const { return !Here(state) && self.Sleep(0, Here, state); }
        T& Result(RoutineState&) const {
            if (state->failure) std::rethrow_exception(state->failure);
            return *state->value;
        }
    };
    Arrival AsWait() & { return {shared.get()}; }

private:
    std::shared_ptr<State> shared = std::make_shared<State>();
};
