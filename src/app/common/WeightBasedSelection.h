// Draws one of several items, each as often as its weight says.
//
//     common::WeightBasedSelection<std::string> prizes(generator);  // a common::PRNG, which must outlive it
//     prizes.AddItem(3, "coins");
//     prizes.AddItem(1, "gem");                                     // every fourth time
//     Give(prizes.Select());
#pragma once

#include <stdexcept>
#include <vector>

namespace common {

class PRNG {
public:
    virtual ~PRNG() = default;
    virtual void Seed(int seed) = 0;
    virtual int GetRandom() = 0;
    virtual int GetInRange(int min, int max) = 0;  // from min up to, but not including, max
};

template <class T>
class WeightBasedSelection {
public:
    explicit WeightBasedSelection(PRNG& randomGenerator) : randomGenerator(randomGenerator) {}

    void AddItem(int weight, T item) {
        items.push_back({weight, std::move(item)});
        totalWeight += weight;
    }
    int TotalWeight() const { return totalWeight; }

    const T& Select() const {
        const int drawn = randomGenerator.GetInRange(0, totalWeight);
        int sum = 0;
        for (const WeightedItem& one : items) {
            sum += one.weight;
            if (drawn < sum) return one.item;
        }
        throw std::runtime_error("Cannot find any element suitable in the weighted selection!");
    }

private:
    struct WeightedItem {
        int weight;
        T item;
    };
    PRNG& randomGenerator;
    std::vector<WeightedItem> items;
    int totalWeight = 0;
};

}  // namespace common
