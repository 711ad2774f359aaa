#include "engine/core/Routine.h"

#include <exception>
#include <string>
#include <vector>

#include "engine/device/Log.h"

namespace {
struct Slot {
    RoutineState* state = nullptr;
    std::uint32_t generation = 1;
};
struct Scheduler {
    RoutineLink frameQueue, endOfFrameQueue;
    std::vector<Slot> slots{1};  // the first stays empty: default handles point there
    std::vector<std::uint32_t> freeSlots;
    double now = 0;
    std::uint64_t frame = 1;
};
Scheduler& scheduler() {
    static Scheduler& s = *new Scheduler;  // never destroyed: static objects may own routines
    return s;
}

struct Hold {  // keeps a routine, and those it is a part of, alive; destroys what was stopped while it ran
    RoutineState* state;
    explicit Hold(RoutineState& s) : state(&s) {
        for (auto* p = state; p; p = p->whole) ++p->busy;
    }
    ~Hold() {
        for (RoutineState *p = state, *next; p; p = next) {
            next = p->whole;
            if (--p->busy == 0 && p->stopped) p->frame.destroy();
        }
    }
};

void Forget(RoutineState& s) {  // from here on its handles read "not running"
    s.queued.Unlink();
    s.owned.Unlink();
    scheduler().slots[s.handle.slot] = {nullptr, s.handle.generation + 1};
    scheduler().freeSlots.push_back(s.handle.slot);
}

RoutineState* TakeFirst(RoutineLink& queue) {
    RoutineState* first = queue.next->state;  // null when the queue is empty: its head has no routine
    if (first) first->queued.Unlink();
    return first;
}

bool Resume(RoutineState& s) {  // the only place that resumes; true: it has reached its end
    const RoutineHandle self = s.handle;
    {
        Hold hold(s);
        s.frame.resume();
    }
    if (!self.Running()) return false;  // stopped on the way
    if (!s.frame.done()) return false;
    const bool reachedEnd = !s.failed;
    RoutineLink woken;
    woken.TakeAll(s.waiters);
    Forget(s);
    s.frame.destroy();
    while (RoutineState* waiter = TakeFirst(woken)) {
        waiter->partEnded = reachedEnd;
        Resume(*waiter);
    }
    return reachedEnd;
}

void Run(RoutineLink& queue) {
    RoutineLink batch;
    batch.TakeAll(queue);
    while (RoutineState* s = TakeFirst(batch)) {
        queue.Append(s->queued);
        if (s->wakeFrame > scheduler().frame || s->wakeTime > scheduler().now) continue;
        if (s->ready) {
            const RoutineHandle self = s->handle;
            bool ready = false;
            {
                Hold hold(*s);
                try {
                    ready = s->ready(s->readyData);
                } catch (...) {
                    s->Fail();
                    self.Stop();
                }
            }
            if (!ready || !self.Running()) continue;
        }
        s->queued.Unlink();
        Resume(*s);
    }
}
}  // namespace

void RoutineLink::Append(RoutineLink& item) {
    item.Unlink();
    item.prev = prev, item.next = this;
    prev->next = &item, prev = &item;
}

RoutineState::RoutineState() {
    Scheduler& s = scheduler();
    if (s.freeSlots.empty()) {
        s.freeSlots.push_back(static_cast<std::uint32_t>(s.slots.size()));
        s.slots.emplace_back();
    }
    handle = {s.freeSlots.back(), s.slots[s.freeSlots.back()].generation};
    s.freeSlots.pop_back();
    s.slots[handle.slot].state = this;
}
bool RoutineState::Sleep(double seconds, bool (*test)(void*), void* testData) {
    ready = test, readyData = testData;
    wakeTime = scheduler().now + seconds - 1e-6;  // 60 steps of 1/60 s must make one second
    wakeFrame = scheduler().frame + 1;
    scheduler().frameQueue.Append(queued);
    return true;
}
bool RoutineState::SleepToEndOfFrame() {
    ready = nullptr, wakeTime = 0, wakeFrame = 0;
    scheduler().endOfFrameQueue.Append(queued);
    return true;
}
void RoutineState::Fail() noexcept {
    failed = true;
    try {
        throw;
    } catch (const std::exception& e) {
        Routines::onError(place, e.what());
    } catch (...) {
        Routines::onError(place, "unknown exception");
    }
}

RoutineState* RoutineHandle::Find() const {
    const Slot& s = scheduler().slots[slot];
    return s.generation == generation ? s.state : nullptr;
}
void RoutineHandle::Stop() const {
    RoutineState* s = Find();
    if (!s) return;
    s->stopped = true;
    Forget(*s);
    while (RoutineState* waiter = TakeFirst(s->waiters)) {  // goes on next frame, not inside whatever stops this one
        waiter->partEnded = false;
        waiter->Sleep(0);
    }
    if (!s->busy) s->frame.destroy();
}
bool RoutineHandle::Suspend(RoutineState& self) const {
    RoutineState* s = Find();
    if (!s || s == &self) return false;
    s->waiters.Append(self.queued);
    return true;
}

bool Routine::Part::Suspend(RoutineState& self) const {
    RoutineState* s = part.Find();
    if (!s) return self.partEnded = false;
    s->whole = &self;
    if (!s->owner) {  // first time: it gets the same owner, and is stopped before the routine that it is a part of
        s->owner = self.owner;
        s->lasting = self.lasting;
        self.owned.Append(s->owned);
        self.partEnded = Resume(*s);
    }
    return part.Suspend(self);
}

RoutineHandle RoutineOwner::StartRoutine(Routine routine) {
    return Start(std::move(routine), false);
}
RoutineHandle RoutineOwner::StartLastingRoutine(Routine routine) {
    return Start(std::move(routine), true);
}
RoutineHandle RoutineOwner::Start(Routine routine, bool lasting) {
    RoutineState* s = routine.AsWait().part.Find();
    if (!s || !IsLiving()) return {};
    if (!lasting && !AcceptsRoutines()) {
        Routines::onError(s->place, "it was started on something hidden; StartLastingRoutine can do that");
        return {};
    }
    s->owner = this;
    s->lasting = lasting;
    routines.Append(s->owned);
    const RoutineHandle handle = routine.Release();
    Resume(*s);
    return handle;
}
void RoutineOwner::StopAllRoutines() {
    Stop(true);
}
void RoutineOwner::StopRoutinesOfHidden() {
    Stop(false);
}
void RoutineOwner::Stop(bool lastingToo) {
    RoutineLink ending;  // a list of its own: what the destructors of these routines start goes on
    for (RoutineLink *link = routines.next, *next; link != &routines; link = next) {
        next = link->next;
        if (lastingToo || !link->state->lasting) ending.Append(*link);
    }
    while (ending.next != &ending) ending.next->state->handle.Stop();
}

namespace Routines {
void (*onError)(const RoutinePlace&, const char*) = [](const RoutinePlace& place, const char* what) {
    Log::WriteFailure(std::string(place.file) + ":" + std::to_string(place.line) + ": routine " + place.function +
                      " ended: " + what);
};
void BeginFrame(double gameSeconds) {
    scheduler().now += gameSeconds, ++scheduler().frame;
}
void RunFrame() {
    Run(scheduler().frameQueue);
}
void RunEndOfFrame() {
    Run(scheduler().endOfFrameQueue);
}
double Now() {
    return scheduler().now;
}
void ForEach(void (*visit)(const RoutinePlace&)) {
    for (const Slot& slot : scheduler().slots)
        if (slot.state) visit(slot.state->place);
}
}  // namespace Routines
