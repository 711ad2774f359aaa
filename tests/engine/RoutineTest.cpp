#include "engine/core/Routine.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

namespace {

void Frame(double seconds = 0.1) {
    Routines::BeginFrame(seconds);
    Routines::RunFrame();
    Routines::RunEndOfFrame();
}

int alive = 0;  // locals of routines that are not destroyed yet
struct Local {
    Local() { ++alive; }
    Local(const Local&) { ++alive; }
    ~Local() { --alive; }
};

class RoutineTest : public testing::Test {
protected:
    RoutineTest() {
        alive = 0;
        mistakes.clear();
        Routines::onError = [](const RoutinePlace&, const char* what) { mistakes.push_back(what); };
    }
    ~RoutineTest() override { Routines::onError = before; }

    static std::vector<std::string> mistakes;
    RoutineOwner owner;

private:
    void (*before)(const RoutinePlace&, const char*) = Routines::onError;
};
std::vector<std::string> RoutineTest::mistakes;

enum class On { NextFrame, Seconds, EndOfFrame, Condition, Other, Part, Answer };
constexpr On kAll[] = {On::NextFrame, On::Seconds, On::EndOfFrame, On::Condition, On::Other, On::Part, On::Answer};

Routine Forever(Local) {
    while (true) co_await NextFrame{};
}

Routine WaitOn(On what, RoutineHandle other, Answer<int> answer, int* passed) {
    const Local local;
    switch (what) {
        case On::NextFrame:
            co_await NextFrame{};
            break;
        case On::Seconds:
            co_await Wait{0.2};
            break;
        case On::EndOfFrame:
            co_await EndOfFrame{};
            break;
        case On::Condition:
            co_await Until([] { return false; });
            break;
        case On::Other:
            co_await other;
            break;
        case On::Part:
            co_await Forever(local);
            break;
        case On::Answer:
            co_await answer;
            break;
    }
    ++*passed;
}

// However a routine is stopped, whatever it waits for: it is never resumed, and its locals go at once, each one time.
TEST_F(RoutineTest, StoppedOnesGoAtOnceWhateverTheyWaitFor) {
    enum End { ByHandle, WithAllOfTheOwner, WithTheOwner };
    for (const End end : {ByHandle, WithAllOfTheOwner, WithTheOwner}) {
        for (const On what : kAll) {
            SCOPED_TRACE(testing::Message() << "end " << end << ", wait " << static_cast<int>(what));
            int passed = 0;
            Answer<int> answer;
            const RoutineHandle other = owner.StartRoutine(Forever(Local()));
            const int others = alive;
            {
                RoutineOwner screen;
                const RoutineHandle waiting = screen.StartRoutine(WaitOn(what, other, answer, &passed));
                ASSERT_TRUE(waiting.Running());
                ASSERT_GT(alive, others);
                if (end == ByHandle) waiting.Stop();
                if (end == WithAllOfTheOwner) screen.StopAllRoutines();
                if (end != WithTheOwner) {
                    EXPECT_FALSE(waiting.Running());
                    EXPECT_EQ(alive, others);
                }
            }
            EXPECT_EQ(alive, others);
            answer(1);
            other.Stop();
            for (int i = 0; i < 4; ++i) Frame();
            EXPECT_EQ(passed, 0);
            EXPECT_EQ(alive, 0);
        }
    }
}

Routine Note(std::vector<std::string>* notes, double seconds) {
    notes->push_back("begins");
    co_await Wait{seconds};
    notes->push_back("waited");
    co_await EndOfFrame{};
    notes->push_back("laid out");
}

TEST_F(RoutineTest, RunAtOnceToTheFirstWaitAndGoOnInTheirFrame) {
    std::vector<std::string> notes;
    const RoutineHandle routine = owner.StartRoutine(Note(&notes, 0.25));
    EXPECT_EQ(notes.size(), 1u);
    Frame();
    Frame();
    EXPECT_EQ(notes.size(), 1u);
    Routines::BeginFrame(0.1);
    Routines::RunFrame();
    EXPECT_EQ(notes.back(), "waited");
    Routines::RunEndOfFrame();
    EXPECT_EQ(notes.back(), "laid out");
    EXPECT_FALSE(routine.Running());
}

Routine StopItself(RoutineOwner* owner, std::vector<std::string>* notes) {
    const Local local;
    co_await NextFrame{};
    owner->StopAllRoutines();  // as a handler does that closes the screen
    notes->push_back("goes on to its next wait");
    co_await NextFrame{};
    notes->push_back("never");
}

TEST_F(RoutineTest, OneThatStopsItselfEndsAtItsNextWait) {
    std::vector<std::string> notes;
    const RoutineHandle routine = owner.StartRoutine(StopItself(&owner, &notes));
    Frame();
    Frame();
    EXPECT_EQ(notes, std::vector<std::string>{"goes on to its next wait"});
    EXPECT_FALSE(routine.Running());
    EXPECT_EQ(alive, 0);
}

Routine StopOther(const RoutineHandle* other) {
    co_await NextFrame{};
    other->Stop();
}

TEST_F(RoutineTest, OneThatIsStoppedInItsOwnFrameDoesNotRun) {
    int passed = 0;
    RoutineHandle later;
    owner.StartRoutine(StopOther(&later));
    later = owner.StartRoutine(WaitOn(On::NextFrame, {}, {}, &passed));
    Frame();
    EXPECT_EQ(passed, 0);
    EXPECT_EQ(alive, 0);
}

Routine Fail(Local) {
    co_await NextFrame{};
    throw std::runtime_error("broken");
}
Routine Whole(std::vector<std::string>* notes) {
    const bool reachedItsEnd = co_await Fail(Local());
    notes->push_back(reachedItsEnd ? "as if nothing had happened" : "knows");
}

TEST_F(RoutineTest, AnExceptionEndsItsPartAndTheWholeHearsOfIt) {
    std::vector<std::string> notes;
    owner.StartRoutine(Whole(&notes));
    Frame();
    Frame();
    EXPECT_EQ(notes, std::vector<std::string>{"knows"});
    EXPECT_EQ(mistakes, std::vector<std::string>{"broken"});
    EXPECT_EQ(alive, 0);
}

}  // namespace
