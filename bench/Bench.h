// ./dev bench [GROUP] prints one figure a line: NAME VALUE UNIT LIMIT. It fails where one is over its limit. With
// --busy times are the processor's, all threads together: others on the machine then hardly count.
#pragma once

#include <functional>
#include <string>

class BenchGroup {  // a static one registers itself
public:
    BenchGroup(std::string name, std::function<void()> run);
};

void Report(const std::string& name, double value, const std::string& unit, double limit = 0);  // 0: none

double NowMs();
double ScreenMs();  // as NowMs, but on a busy machine without what other threads load meanwhile
double ThreadMs();  // processor time of this thread alone: without drawing, and whatever else runs on the machine
template <class Work>
double Milliseconds(Work&& work) {
    const double start = NowMs();
    work();
    return NowMs() - start;
}
// How much longer `ours` takes than `theirs`, in time of this thread's own. They run in turns, and the fastest run of
// each counts: others on the machine can only make a run slower.
double Ratio(int runs, const std::function<void()>& ours, const std::function<void()>& theirs);
double Median(int runs, const std::function<double()>& measure);
