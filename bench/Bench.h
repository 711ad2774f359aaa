// ./dev bench [GROUP] prints one figure a line: NAME VALUE UNIT LIMIT. It fails where one is over its limit.
#pragma once

#include <chrono>
#include <functional>
#include <string>

class BenchGroup {  // a static one registers itself
public:
    BenchGroup(std::string name, std::function<void()> run);
};

void Report(const std::string& name, double value, const std::string& unit, double limit = 0);  // 0: none

template <class Work>
double Milliseconds(Work&& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}
double Median(int runs, const std::function<double()>& measure);
