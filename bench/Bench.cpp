#include "Bench.h"

#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <ctime>
#include <map>
#include <stdexcept>
#include <vector>

namespace {
std::multimap<std::string, std::function<void()>>& Groups() {  // one may have parts in several files
    static std::multimap<std::string, std::function<void()>> groups;
    return groups;
}
bool overLimit = false;
clockid_t watch = CLOCK_MONOTONIC;

double Read(clockid_t clock) {
    timespec time{};
    clock_gettime(clock, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}
}  // namespace

static double ChildrenMs() {  // processor time of programs that were run
    rusage used{};
    getrusage(RUSAGE_CHILDREN, &used);
    const auto ms = [](const timeval& time) {
        return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_usec) / 1e3;
    };
    return ms(used.ru_utime) + ms(used.ru_stime);
}

double NowMs() {
    return Read(watch) + (watch == CLOCK_MONOTONIC ? 0 : ChildrenMs());
}

double ScreenMs() {
    return watch == CLOCK_MONOTONIC ? NowMs() : ThreadMs();
}

double ThreadMs() {
    return Read(CLOCK_THREAD_CPUTIME_ID);
}

BenchGroup::BenchGroup(std::string name, std::function<void()> run) {
    Groups().emplace(std::move(name), std::move(run));
}

void Report(const std::string& name, double value, const std::string& unit, double limit) {
    std::printf("%s %.3g %s", name.c_str(), value, unit.c_str());
    if (limit > 0) std::printf(" %.3g", limit);
    std::printf("\n");
    std::fflush(stdout);
    overLimit = overLimit || (limit > 0 && value > limit);
}

double Ratio(int runs, const std::function<void()>& ours, const std::function<void()>& theirs) {
    const auto run = [&](const std::function<void()>& work, double& fastest) {
        for (int again = 0; again < 2; ++again) {  // the first one tidies up the memory that the other has left
            const double start = ThreadMs();
            work();
            fastest = std::min(fastest, ThreadMs() - start);
        }
    };
    double our = 1e9, their = 1e9;
    for (int i = 0; i < runs; ++i) run(ours, our), run(theirs, their);
    return our / their;
}

double Median(int runs, const std::function<double()>& measure) {
    std::vector<double> values(static_cast<size_t>(runs));
    for (double& value : values) value = measure();
    std::nth_element(values.begin(), values.begin() + runs / 2, values.end());
    return values[static_cast<size_t>(runs / 2)];
}

// In a process of its own: after large blocks were freed the allocator gives no more memory back to the system, which
// changes both times and sizes of what comes next.
static bool HoldsAlone(const std::function<void()>& run) {
    const pid_t process = fork();
    if (process < 0) throw std::runtime_error("no process for a group");
    if (process == 0) {
        run();
        std::fflush(stdout);
        _exit(overLimit);
    }
    int status = 0;
    waitpid(process, &status, 0);
    return status == 0;
}

int main(int argc, char** argv) {
    if (argc > 1 && argv[1] == std::string("--busy")) {
        watch = CLOCK_PROCESS_CPUTIME_ID;
        --argc, ++argv;
    }
    if (argc > 1 && !Groups().count(argv[1])) {
        std::fprintf(stderr, "the groups are:");
        std::string last;
        for (const auto& [name, run] : Groups()) {
            if (name != last) std::fprintf(stderr, " %s", name.c_str());
            last = name;
        }
        std::fprintf(stderr, "\n");
        return 2;
    }
    for (const auto& [name, run] : Groups()) {
        if (argc < 2) {
            overLimit = !HoldsAlone(run) || overLimit;
        } else if (name == argv[1]) {
            run();
        }
    }
    if (overLimit) std::fprintf(stderr, "over its limit\n");
    return overLimit;
}
