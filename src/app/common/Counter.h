// Counts up to a threshold.
#pragma once

namespace common {

class Counter {
public:
    explicit Counter(int threshold) : threshold(threshold) {}

    void Increase() { ++count; }
    void SetCount(int number) { count = number; }
    int GetCount() const { return count; }
    bool Peek() const { return count >= threshold; }
    bool ResetAtThreshold() {  // true: it was reached, and counting begins again
        const bool isReached = Peek();
        if (isReached) count = 0;
        return isReached;
    }

private:
    const int threshold;
    int count = 0;
};

}  // namespace common
