#include "Bench.h"

#include <algorithm>
#include <cstdio>
#include <map>
#include <vector>

namespace {
std::multimap<std::string, std::function<void()>>& Groups() {  // one may have parts in several files
    static std::multimap<std::string, std::function<void()>> groups;
    return groups;
}
bool overLimit = false;
}  // namespace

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

double Median(int runs, const std::function<double()>& measure) {
    std::vector<double> values(static_cast<size_t>(runs));
    for (double& value : values) value = measure();
    std::nth_element(values.begin(), values.begin() + runs / 2, values.end());
    return values[static_cast<size_t>(runs / 2)];
}

int main(int argc, char** argv) {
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
        if (argc < 2 || name == argv[1]) run();
    }
    if (overLimit) std::fprintf(stderr, "over its limit\n");
    return overLimit;
}
